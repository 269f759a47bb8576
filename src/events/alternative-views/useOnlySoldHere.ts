import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useEventTicketsQuery } from "@/tickets/inventory-queries";
import { fullTypeName } from "@/tickets/slot-groups";
import type { TicketType } from "@/tickets/ticket-type";
import { useAlternativeViews } from "../alternative-view-service";
import { onlySoldBy } from "./alternative-view";

/**
 * Names the tickets that only one view sells, but for those that it keeps: without it the event's page sells them.
 * Undefined until that is known, and empty where there are none.
 */
export function useOnlySoldHere(eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const format = useFormat();
  const types = useEventTicketsQuery(eventId).data;
  const views = useAlternativeViews(eventId).data;
  return (viewId: string | null, kept: string[] = []): string | undefined => {
    if (!types || !views) return undefined;
    const ids = onlySoldBy(viewId, views).filter((id) => !kept.includes(id));
    // Some hidden types show later, or do so by now.
    const staysHidden = ({ flagHidden, hidingOption }: TicketType) =>
      flagHidden && (hidingOption ?? "always_hidden") === "always_hidden";
    const freed = types.filter((type) => ids.includes(type.id) && type.active && !staysHidden(type));
    return freed.length ? t("onlySoldHere", { names: format.and([...new Set(freed.map(fullTypeName))]) }) : "";
  };
}
