import { browserStorage } from "@/kit/browser/stored";

const MARK = "ksr_has_typeface";

export const noteTypeface = (): void => void browserStorage.write(MARK, "1");

/** The typeface is too large for a first visit's sign-in. A browser that has shown the dashboard has it already. */
export function showKnownTypeface(): void {
  if (browserStorage.read(MARK)) import("@fontsource-variable/inter/wght.css").catch(() => {});
}
