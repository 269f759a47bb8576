import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import type { EventId } from "../inventory-queries";

/** Whether buyers can't take so many tickets at once. Tables don't count for the event's limit. */
export const isAboveOrderLimit = (quantity: number | null | undefined, limit: number | null | undefined): boolean =>
  !!limit && !!quantity && quantity > limit;

export function useOrderLimitHint(eventId: EventId) {
  const { t } = useTranslation("events");
  const limit = useEvent(eventId).data?.maxTicketsPerOrder;
  return (quantity: number | null) =>
    isAboveOrderLimit(quantity, limit) && t("tickets.aboveOrderLimit", { count: limit });
}
