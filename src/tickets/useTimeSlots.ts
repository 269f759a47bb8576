import { useQuery } from "@tanstack/react-query";
import { ticketTypesQuery } from "./inventory-queries";
import { isTimeSlot, type TicketType } from "./ticket-type";

/** An event's time slots by their ids. */
export type TimeSlots = ReadonlyMap<string, TicketType>;

const slotsOf = (types: TicketType[]): TimeSlots => new Map(types.filter(isTimeSlot).map((slot) => [slot.id, slot]));

/** What sold tickets don't tell: which time slots they are for. Undefined while that isn't known. */
export const useTimeSlots = (eventId: string) => useQuery({ ...ticketTypesQuery(eventId), select: slotsOf }).data;
