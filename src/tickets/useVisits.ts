import { useQuery } from "@tanstack/react-query";
import type { Event } from "@/kernel/events/event";
import { ticketTypesQuery } from "./inventory-queries";
import { isTimeSlot, type TicketType } from "./ticket-type";

/** By the id of its type: an order's tickets don't tell when they are for. */
export type SlotStarts = ReadonlyMap<string, string>;

const startsOf = (types: TicketType[]): SlotStarts =>
  new Map(types.filter(isTimeSlot).map(({ id, slotStartDate }) => [id, slotStartDate ?? ""]));

/** When an event's time slots begin; nothing while that isn't known. */
export const useSlotStarts = (eventId: string) => useQuery({ ...ticketTypesQuery(eventId), select: startsOf }).data;

/** Gives an event's dates for those who hold some of its ticket types: for them it begins with their first time slot. */
export function useVisits(event: Event) {
  const starts = useSlotStarts(event.id);
  return (typeIds: readonly string[]): Event => {
    const [first] = typeIds.flatMap((id) => starts?.get(id) || []).toSorted();
    return { ...event, startDate: first ?? event.startDate };
  };
}
