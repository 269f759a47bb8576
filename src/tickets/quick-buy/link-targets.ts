import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useEventAddonsQuery, useEventTicketsQuery } from "../inventory-queries";
import { ticketLabel } from "../slot-groups";
import { targetTypeOf, type QuickBuyLink } from "./quick-buy-link";

/** What can be bought of an event's add-ons: a group only through its variants. */
export function useAddOnOptions(eventId: string) {
  const addOns = useEventAddonsQuery(eventId);
  const options = (addOns.data ?? [])
    .filter(({ isGroup }) => !isGroup)
    .map(({ id, name, groupName }) => ({ value: id, label: groupName ? `${groupName}, ${name}` : name }));
  return { addOns, options };
}

/** What a link sells, in words. */
export function useTargetText(link: QuickBuyLink): string {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "target" });
  const format = useFormat();
  const { options } = useAddOnOptions(link.addOnId && link.eventId);
  const type = useEventTicketsQuery(link.optionMatrixId && link.eventId).data?.find(
    ({ id }) => id === link.optionMatrixId,
  );
  const name = options.find(({ value }) => value === link.addOnId)?.label ?? (type && ticketLabel(type, format));
  return name ?? t(targetTypeOf(link), { id: link.addOnId || link.optionMatrixId });
}
