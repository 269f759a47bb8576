/*
 * Puts a link's target into words by looking up its add-on or ticket type among the event's
 * inventory. Where neither lookup finds a name, a translated phrase for the kind of target, with
 * its id, stands in.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { addOnOptionsOf } from "../add-on";
import { useEventAddonsQuery, useEventTicketsQuery } from "../inventory-queries";
import { ticketLabel } from "../slot-groups";
import { targetTypeOf, type QuickBuyLink } from "./quick-buy-link";

/** What a link sells, in words. */
export function useTargetText(link: QuickBuyLink): string {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "target" });
  const format = useFormat();
  // An empty `addOnId` makes the argument empty too, so the event id is passed just for links with
  // an add-on.
  const addOns = addOnOptionsOf(useEventAddonsQuery(link.addOnId && link.eventId).data);
  const type = useEventTicketsQuery(link.optionMatrixId && link.eventId).data?.find(
    ({ id }) => id === link.optionMatrixId,
  );
  const name = addOns.find(({ value }) => value === link.addOnId)?.label ?? (type && ticketLabel(type, format));
  return name ?? t(targetTypeOf(link), { id: link.addOnId || link.optionMatrixId });
}
