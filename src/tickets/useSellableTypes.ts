import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { tableTypesQuery, useEventTicketsQuery } from "./inventory-queries";
import { ticketLabel } from "./slot-groups";

/** An event's ticket types, time slots and tables, and the name of one that a record refers to. */
export function useSellableTypes(eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const format = useFormat();
  const { data: tables = [], isPending } = useQuery(tableTypesQuery(eventId));
  // Without the filter some types are left out; with it the tables come too.
  const { data: all = [], isSuccess } = useEventTicketsQuery(eventId, { filter: "all" });
  const tickets = isPending ? [] : all.filter(({ id }) => !tables.some((table) => table.id === id));
  const byId = new Map([...tickets, ...tables].map((type) => [type.id, type]));

  /** The record may have a name `sent` with it. */
  function nameOf(typeId: string, sent?: string): string {
    const type = byId.get(typeId);
    if (type?.slotGroupName) return ticketLabel(type, format);
    return sent || type?.displayName || (typeId && isSuccess && !isPending && !type ? t("removedType") : "—");
  }
  return { tickets, tables, nameOf };
}
