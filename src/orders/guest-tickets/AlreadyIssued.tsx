import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { IssuedBefore } from "@/tickets/IssuedBefore";
import { allIssuedGuestTicketsQuery } from "./guest-ticket-service";

interface Guest {
  first_name: string;
  last_name: string;
  email: string;
}

interface AlreadyIssuedProps<Each extends Guest> {
  eventId: string;
  guests: Each[];
  onRemove?: (guests: Each[]) => void;
}

export function AlreadyIssued<Each extends Guest>({ eventId, guests, onRemove }: AlreadyIssuedProps<Each>) {
  const { t } = useTranslation("events", { keyPrefix: "guestTickets" });
  return (
    <IssuedBefore
      recipients={guests}
      holderOf={({ first_name, last_name, email }) => ({ name: `${first_name} ${last_name}`, email })}
      holders={useQuery(allIssuedGuestTicketsQuery(eventId)).data ?? []}
      text={(count) => t("alreadyIssued", { count })}
      onRemove={onRemove}
    />
  );
}
