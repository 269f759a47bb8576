import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { tableTypesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import type { Promotion } from "../promotion-service";

/** An event's ticket types, time slots and tables, and the name that a discount's row goes by. */
export function useSellableTypes(eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const format = useFormat();
  const { data: tables = [], isPending } = useQuery(tableTypesQuery(eventId));
  // Without the filter some types are left out; with it the tables come too.
  const { data: all = [], isSuccess } = useEventTicketsQuery(eventId, { filter: "all" });
  const tickets = isPending ? [] : all.filter(({ id }) => !tables.some((table) => table.id === id));
  const byId = new Map([...tickets, ...tables].map((type) => [type.id, type]));

  function nameOf(ticketTypeID: string, promotion?: Promotion): string {
    const type = byId.get(ticketTypeID);
    if (type?.slotGroupName) return ticketLabel(type, format);
    const sent = promotion?.items.find((item) => item.ticketTypeID === ticketTypeID)?.ticketName;
    return sent || type?.displayName || (isSuccess && !isPending && !type ? t("removedType") : "—");
  }
  return { tickets, tables, nameOf };
}
