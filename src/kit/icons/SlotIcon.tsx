import { isValidElement, type ReactNode } from "react";
import { FontIcon } from "./FontIcon";
import { Icon, type IconName } from "./Icon";
import { isIconName } from "./icon-drawings";

/** The icons behind the class names of the older icon font. */
const byFontClass: Record<string, IconName> = {
  "angle-down": "caret-down",
  "angle-up": "caret-up",
  "bar-chart": "statistics",
  bullseye: "target",
  calendar: "calendar-2",
  "circle-o-notch": "spinner",
  "clock-o": "clock-2",
  close: "cross",
  cog: "settings",
  globe: "geographics",
  "info-circle": "info",
  "map-marker": "location-pin",
  "paper-plane": "send",
  "paper-plane-o": "send",
  pencil: "edit",
  "pencil-square": "edit",
  robot: "intelligence",
  search: "input-search",
  "share-square": "export",
  sync: "refresh",
  times: "cross",
  "toggle-on": "toggle",
  "trash-o": "trash",
  undo: "refund",
  user: "person",
};

/** What an icon slot takes: a name of the icon set, a class of the older icon font ("fa-key"), or an element. */
export type IconSlot = IconName | `fa-${string}` | `fa fa-${string}` | ReactNode;

/** The icon's name in the set, from its own name or from classes of the older icon font. */
export function iconNameOf(slot: string): IconName | undefined {
  for (const word of slot.split(" ")) {
    const name = word.replace(/^fa-/, "");
    const known = byFontClass[name] ?? name;
    if (isIconName(known)) return known;
  }
  return undefined;
}

export function SlotIcon({ icon, size = 18, className }: { icon: IconSlot; size?: number; className?: string }) {
  if (isValidElement(icon) || typeof icon !== "string") return icon;
  const name = iconNameOf(icon);
  if (name) return <Icon name={name} size={size} className={className} />;
  return icon.includes("fa-") ? <FontIcon icon={icon} size={size - 2} className={className} /> : null;
}
