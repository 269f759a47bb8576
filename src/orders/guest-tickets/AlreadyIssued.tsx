/*
 * Warns about guests in a list who already hold tickets for the event, by comparing them with all
 * guest tickets issued so far.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { IssuedBefore } from "@/tickets/IssuedBefore";
import { allIssuedGuestTicketsQuery, guestOf } from "./guest-ticket-service";

interface AlreadyIssuedProps<Each> {
  eventId: string;
  guests: Each[];
  onRemove?: (guests: Each[]) => void;
}

/**
 * Takes any guest that `guestOf` can read, plus a ticket type. Until the issued tickets have
 * loaded, the list of holders is empty and nobody is reported.
 */
export function AlreadyIssued<Each extends Parameters<typeof guestOf>[0] & { ticketTypeID: string }>({
  eventId,
  guests,
  onRemove,
}: AlreadyIssuedProps<Each>) {
  const { t } = useTranslation("events", { keyPrefix: "guestTickets" });
  return (
    <IssuedBefore
      recipients={guests}
      holderOf={(guest) => ({ ...guestOf(guest), type: guest.ticketTypeID })}
      holders={useQuery(allIssuedGuestTicketsQuery(eventId)).data ?? []}
      text={(count) => t("alreadyIssued", { count })}
      onRemove={onRemove}
    />
  );
}
