import type { Event } from "@/kernel/events/event";
import { useTimeSlots } from "./useTimeSlots";

/** Gives an event's dates for those who hold some of its ticket types: for them it begins with their first time slot. */
export function useVisits(event: Event) {
  const slots = useTimeSlots(event.id);
  return (typeIds: readonly string[]): Event => {
    const [first] = typeIds.flatMap((id) => slots?.get(id)?.slotStartDate || []).toSorted();
    return { ...event, startDate: first ?? event.startDate };
  };
}
