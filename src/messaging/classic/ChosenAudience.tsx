/*
 * Gathers the names of chosen tickets and add-ons, together with plain email addresses, into one
 * list below the label. Names come from the event's inventory, so an add-on is missing from the
 * list until its data has loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { useFormat } from "@/kernel/format/useFormat";
import { addOnOptionsOf } from "@/tickets/add-on";
import { addOnsQuery } from "@/tickets/inventory-queries";
import { useTicketNames } from "@/tickets/useTicketNames";

interface ChosenAudienceProps {
  eventId: string;
  label?: string;
  ticketIds?: string[];
  addOnIds?: string[];
  emails?: string[];
}

/** Whom a message is for, and by name what was chosen there: the last moment to notice a wrong choice. */
export function ChosenAudience({ eventId, label, ticketIds = [], addOnIds = [], emails = [] }: ChosenAudienceProps) {
  const format = useFormat();
  const ticketNames = useTicketNames(eventId, ticketIds);
  // Without chosen add-ons the query gets no event, and the names below need none of its data.
  const addOns = useQuery(addOnsQuery(addOnIds.length ? eventId : null));
  // Add-ons follow the order of the inventory, not that in which they were chosen.
  const names = [
    ...ticketNames,
    ...addOnOptionsOf(addOns.data).flatMap(({ value, label }) => (addOnIds.includes(value) ? label : [])),
    ...emails,
  ];
  return (
    <>
      <span className="tw:font-medium tw:text-ink">{label}</span>
      {names.length > 0 && <span className="tw:block tw:text-sm">{format.and(names)}</span>}
    </>
  );
}
