import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { list, record } from "@/kernel/api/record";
import { useEvent } from "@/kernel/events/event-query";
import { BankingEvent } from "../events/banking-event";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingQuery } from "../requests/banking-reads";

/** The first of the brand's events. Any other is asked for by itself. */
const firstEventsQuery = (brandId: string) =>
  bankingQuery({
    key: vaultPaymentsKeys.eventLookup(brandId, "cards"),
    path: "events",
    of: record({ items: list(BankingEvent) }),
    params: { filter: "all", limit: 100 },
  });

/** The name of the event that a card or its payment is linked to. */
export function LinkedEvent({ brandId, eventId }: { brandId: string; eventId: string }) {
  const { t } = useTranslation("vaultPayments");
  const lookup = useQuery(firstEventsQuery(brandId));
  const listed = lookup.data?.items.find((event) => event.eventId === eventId);
  const unlisted = useEvent(lookup.isPending || listed ? null : eventId).data;
  return listed?.name || unlisted?.displayName || t("cards.linkedEventUnnamed");
}
