/*
 * Turns the open event into the plain values that travel pages need, with fallbacks for missing
 * dates, venue and currency.
 */
import { lastDayOf } from "@/kernel/events/event-time";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import type { Position } from "./hotels";

/** What the travel pages take from the open event. */
export function useTravelEvent() {
  const event = usePlannedEvent();
  const { startDate: start = "", endDate: end = "" } = event;
  const { latitude, longitude } = event.venue ?? {};
  // Both coordinates must be numbers, or there is no position. Testing the type and not the truth
  // lets a latitude of 0 count.
  const venue: Position | null =
    typeof latitude === "number" && typeof longitude === "number" ? { latitude, longitude } : null;
  return {
    eventId: event.id,
    eventName: event.displayName,
    currency: event.currency?.currency || "USD",
    start,
    end,
    startDay: start.slice(0, 10),
    endDay: lastDayOf(start, end),
    venue,
  };
}
export type TravelEvent = ReturnType<typeof useTravelEvent>;
