import { detectPhonePlatform } from "@/kernel/device";

/** Where nothing hovers, a tap shows a seat's label, and the label's button takes the seat. */
export const isTouchMode = (): boolean =>
  !!detectPhonePlatform() || /Android|webOS|iPhone|iPad|iPod|BlackBerry|Windows Phone/i.test(navigator.userAgent);
