import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { tableTypesQuery, ticketTypesQuery } from "@/tickets/inventory-queries";

interface PriceStaysProps {
  eventId: string;
  /** The tickets' types so far, and the new one. */
  from: string[];
  to: string;
}

/** Says that no money moves, where tickets get a type of another price. */
export function PriceStays({ eventId, from, to }: PriceStaysProps) {
  const { t } = useTranslation("orders");
  const [tickets, tables] = [useQuery(ticketTypesQuery(eventId)), useQuery(tableTypesQuery(eventId))];
  const prices = new Map([tickets, tables].flatMap(({ data = [] }) => data.map(({ id, cost }) => [id, cost] as const)));
  const price = prices.get(to);
  const isOther = price !== undefined && from.some((id) => (prices.get(id) ?? price) !== price);
  return isOther && <p className="tw:text-sm tw:text-ink-soft">{t("modal.ticketBulkUpdate.priceStays")}</p>;
}
