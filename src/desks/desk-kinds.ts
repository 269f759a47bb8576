import type { IconName } from "@/kit/icons/Icon";

/** The desks that an event has, in the order of their cards. */
export const DESKS: { kind: string; iconName: IconName; opensHere: boolean; isShared: boolean }[] = [
  { kind: "hand_out", iconName: "credentials", opensHere: true, isShared: true },
  { kind: "meal_point", iconName: "utensils", opensHere: true, isShared: true },
  { kind: "staff_gate", iconName: "security", opensHere: true, isShared: true },
  { kind: "registration", iconName: "tickets", opensHere: true, isShared: true },
  { kind: "kiosk", iconName: "devices", opensHere: false, isShared: true },
  { kind: "kit", iconName: "orders", opensHere: true, isShared: false },
  { kind: "arrivals", iconName: "tours", opensHere: true, isShared: false },
];

/** What a link can be made for; a session's door is shared from the session. */
export const LINK_KINDS = [
  "hand_out",
  "meal_point",
  "staff_gate",
  "registration",
  "kiosk",
  "kitchen",
  "calendar_feed",
  "backstage_screen",
];

/** Those that a display shows and nobody works at. */
export const SCREEN_KINDS = ["backstage_screen"];

/** The desks that guests come to, and only while the event lasts. */
export const isForGuests = (kind: string): boolean => ["registration", "kiosk"].includes(kind);

/** The links that are for one stage or for all. */
export const isOfStage = (kind: string): boolean => ["calendar_feed", "backstage_screen"].includes(kind);

/** The desks that can refuse somebody, and go past it with a reason. */
export const canRefuse = (kind: string): boolean => ["hand_out", "meal_point", "staff_gate"].includes(kind);
