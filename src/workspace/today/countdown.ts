import { differenceInCalendarDays } from "date-fns";
import type { Event } from "@/kernel/events/event";
import { hasPassed, isEventCancelled, type Dated } from "@/kernel/events/event-time";

/** How long is left until an event, in days at its venue: a text of `eventOps:header`, with its values. */
export function countdown(
  event: Dated & Pick<Event, "flagCancelled">,
  now = new Date(),
): [key: string, values?: { count: number }] {
  const { startDate, endDate, timezone } = event;
  if (isEventCancelled(event)) return ["cancelled"];
  if (!startDate) return ["noDate"];
  if (hasPassed(endDate || startDate, timezone, +now)) return ["over"];
  if (hasPassed(startDate, timezone, +now)) return ["onNow"];
  const today = now.toLocaleDateString("sv-SE", { timeZone: timezone || "UTC" });
  const count = differenceInCalendarDays(startDate.slice(0, 10), today);
  return count ? ["daysToGo", { count }] : ["today"];
}
