import type { Event } from "@/kernel/events/event";
import { useEventTicketsQuery } from "./inventory-queries";

/** Gives an event's dates for those who hold some of its ticket types: for them it begins with their first time slot. */
export function useVisits(event: Event) {
  const { data: types = [] } = useEventTicketsQuery(event.id);
  return (typeIds: readonly string[]): Event => {
    const slots = types.filter(({ id, slotGroupName }) => slotGroupName && typeIds.includes(id));
    const [first] = slots.flatMap(({ slotStartDate }) => slotStartDate || []).toSorted();
    return { ...event, startDate: first ?? event.startDate };
  };
}
