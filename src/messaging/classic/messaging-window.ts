import { hasPassed, isDayUnknown, type Dated } from "@/kernel/events/event-time";

export const MESSAGING_WINDOW_DAYS = 120;

/** Why an event's people can no longer be written to, but by the platform's staff. */
export function closedWindowOf(event: Omit<Dated, "startDate">, now = Date.now()) {
  const { endDate, timezone } = event;
  if (!endDate) return "noEndDate";
  if (isDayUnknown(event)) return undefined;
  return hasPassed(endDate, timezone, now - MESSAGING_WINDOW_DAYS * 86_400_000) ? "windowClosed" : undefined;
}
