import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useNow } from "@/kit/status/useNow";
import { statusOf, type TypeStatus } from "./page/type-rules";
import type { TicketType } from "./ticket-type";

export function TypeStatusBadge({ status }: { status: TypeStatus }) {
  const { t } = useTranslation("events");
  return <StatusBadge status={status} text={t(`eventTickets.status.${status}`)} />;
}

/** Follows the hours between which a type is on sale, on a page that stays open. */
export const SaleStatus = ({ of, event, types }: { of: TicketType; event: Event; types?: readonly TicketType[] }) => (
  <TypeStatusBadge status={statusOf(of, event, { now: useNow(60_000), types })} />
);
