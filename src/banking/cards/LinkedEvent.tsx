import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { BankingEvent } from "../events/banking-event";
import { vaultPaymentsKeys } from "../banking-keys";
import { bankingListQuery } from "../requests/banking-reads";

export const useEventLookup = (brandId: string) =>
  useQuery(
    bankingListQuery({
      key: vaultPaymentsKeys.eventLookup(brandId, "cards"),
      path: "events",
      of: BankingEvent,
      params: { filter: "all", limit: 100 },
    }),
  );

/** The name of the event that a card or its payment is linked to. */
export function LinkedEvent({ brandId, eventId }: { brandId: string; eventId: string }) {
  const { t } = useTranslation("vaultPayments");
  const lookup = useEventLookup(brandId);
  const listed = lookup.data?.find((event) => event.eventId === eventId);
  const unlisted = useEvent(lookup.isPending || listed ? null : eventId).data;
  return listed?.name || unlisted?.displayName || t("cards.linkedEventUnnamed");
}
