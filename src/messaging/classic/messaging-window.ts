import type { Event } from "@/kernel/events/event";
import { hasPassed } from "@/kernel/events/event-time";

export const MESSAGING_WINDOW_DAYS = 120;

/** Why an event's people can no longer be written to, but by the platform's staff. */
export function closedWindowOf({ endDate, timezone }: Pick<Event, "endDate" | "timezone">, now = Date.now()) {
  if (!endDate) return "noEndDate";
  return hasPassed(endDate, timezone, now - MESSAGING_WINDOW_DAYS * 86_400_000) ? "windowClosed" : undefined;
}
