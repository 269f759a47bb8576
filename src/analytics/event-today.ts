import { tzOffset } from "@date-fns/tz";

/** The day that it is at the event, as midnight on the viewer's clock. */
export function todayIn(timeZone?: string): Date {
  const now = new Date();
  const there = new Date(now.getTime() + tzOffset(timeZone || undefined, now) * 60_000);
  return Number.isNaN(there.getTime())
    ? now
    : new Date(there.getUTCFullYear(), there.getUTCMonth(), there.getUTCDate());
}
