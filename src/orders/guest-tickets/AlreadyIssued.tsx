import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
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

const keyOf = (name: string, email: string) => `${name.trim()} ${email.trim()}`.toLowerCase();

/** Says who of those about to get guest tickets has some from an earlier list or a colleague. */
export function AlreadyIssued<Each extends Guest>({ eventId, guests, onRemove }: AlreadyIssuedProps<Each>) {
  const { t } = useTranslation("events", { keyPrefix: "guestTickets" });
  const issued = useQuery(allIssuedGuestTicketsQuery(eventId)).data ?? [];
  const known = new Set(issued.map(({ name, email }) => keyOf(name, email)));
  const again = guests.filter((guest) => known.has(keyOf(`${guest.first_name} ${guest.last_name}`, guest.email)));
  if (!again.length) return null;
  return (
    <Callout iconName="warning">
      {t("alreadyIssued", { count: again.length })}
      {onRemove && (
        <Button variant="tertiary" size="sm" onClick={() => onRemove(again)}>
          {t("removeFromList")}
        </Button>
      )}
    </Callout>
  );
}
