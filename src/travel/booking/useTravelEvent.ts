import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import type { Position } from "./hotels";
import { lastDayOf } from "./search-state";

/** What the travel pages take from the open event. */
export function useTravelEvent() {
  const event = useOpenEvent();
  const { latitude, longitude } = event.venue ?? {};
  const venue: Position | null =
    typeof latitude === "number" && typeof longitude === "number" ? { latitude, longitude } : null;
  return {
    eventId: event.id,
    eventName: event.displayName,
    currency: event.currency?.currency || "USD",
    start: event.startDate ?? "",
    end: event.endDate ?? "",
    startDay: (event.startDate ?? "").slice(0, 10),
    endDay: lastDayOf(event.startDate, event.endDate),
    venue,
  };
}
export type TravelEvent = ReturnType<typeof useTravelEvent>;
