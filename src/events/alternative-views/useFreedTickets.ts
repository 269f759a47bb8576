import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useEventTicketsQuery } from "@/tickets/inventory-queries";
import { fullTypeName } from "@/tickets/slot-groups";
import type { TicketType } from "@/tickets/ticket-type";
import { isOffPage, useAlternativeViews } from "../alternative-view-service";

/**
 * Names the tickets that the event's page sells once a view is gone, but for those that the view keeps.
 * Undefined until that is known, and empty where there are none.
 */
export function useFreedTickets(eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const format = useFormat();
  const types = useEventTicketsQuery(eventId).data;
  const views = useAlternativeViews(eventId).data;
  return (viewId: string | null, kept: string[] = []): string | undefined => {
    if (!types || !views) return undefined;
    const others = views.filter((view) => view.viewId !== viewId);
    const isFreed = ({ id }: TicketType) => !kept.includes(id) && isOffPage(id, views) && !isOffPage(id, others);
    // Some hidden types show later, or do so by now.
    const staysHidden = ({ flagHidden, hidingOption }: TicketType) =>
      flagHidden && (hidingOption ?? "always_hidden") === "always_hidden";
    const freed = types.filter((type) => isFreed(type) && type.active && !staysHidden(type));
    return freed.length ? t("freedTickets", { names: format.and([...new Set(freed.map(fullTypeName))]) }) : "";
  };
}
