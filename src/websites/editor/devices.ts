import { Monitor, Smartphone, Tablet } from "lucide-react";

/** The screens for which the canvas shows a page, by the widest that it gets. */
export const DEVICES = {
  desktop: { maxWidth: undefined, Icon: Monitor },
  tablet: { maxWidth: 768, Icon: Tablet },
  phone: { maxWidth: 390, Icon: Smartphone },
} as const;
export type Device = keyof typeof DEVICES;
