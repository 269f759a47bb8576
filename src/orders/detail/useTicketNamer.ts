import { useFormat } from "@/kernel/format/useFormat";
import { ticketLabel } from "@/tickets/slot-groups";
import { useTimeSlots } from "@/tickets/useTimeSlots";
import { typeIdOf, type OrderTicket } from "./order";

/** Names an event's sold tickets, those for a time slot with its group and its start. */
export function useTicketNamer(eventId: string) {
  const slots = useTimeSlots(eventId);
  const format = useFormat();
  return (ticket: OrderTicket): string => {
    const slot = slots?.get(typeIdOf(ticket));
    return slot ? ticketLabel(slot, format) : ticket.ticketType;
  };
}
