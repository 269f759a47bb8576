/*
 * Turns a list of type ids that are about to be deleted into translated warning lines. The hook
 * loads the event's auctions, tickets, tables and add-ons up front, and the function it returns
 * only computes from what has arrived. Each list falls back to an empty one, so a line is missing,
 * not wrong, while its query is still loading.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { labelled } from "@/kit/values/labelled";
import { toAddOnEntries } from "./add-on";
import { auctionsQuery } from "./auctions/auction-service";
import { useEventAddonsQuery, useEventTablesQuery, useEventTicketsQuery, type EventId } from "./inventory-queries";

/**
 * What happens to others once some types are deleted, a line for each: whose held tickets go with them, which auctions
 * have nothing left to sell, and what only holders of these types could buy.
 */
export function useDeletionEffects(eventId: EventId) {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets" });
  const format = useFormat();
  const { user } = useFrameNavigation().viewer;
  const event = useEvent(eventId).data;
  // Auctions are requested only for a user with this right; for others the query stays idle.
  const enabled = may({ user, event }, "event.auctions");
  const { data: auctions = [] } = useQuery({ ...auctionsQuery(String(eventId)), enabled });
  const { data: tickets = [] } = useEventTicketsQuery(eventId);
  const { data: tables = [] } = useEventTablesQuery(eventId);
  const { data: addOns = [] } = useEventAddonsQuery(eventId);

  return (typeIds: readonly string[]): string[] => {
    // Keyed by description, so holds of one name add up across types: 10 held with 4 sold gives 6,
    // and another 3 unsold makes 9.
    const held = new Map<string, number>();
    for (const { id, ticketHolds = [] } of [...tickets, ...tables]) {
      if (!typeIds.includes(id)) continue;
      for (const { description, quantity, sales = 0 } of ticketHolds)
        if (quantity > sales) held.set(description, (held.get(description) ?? 0) + quantity - sales);
    }
    // One deleted type is enough to list an unfinished auction.
    const halted = auctions.filter(
      ({ completedAt, ticketTypeIds }) => !completedAt && ticketTypeIds.some((id) => typeIds.includes(id)),
    );
    // Here all needed types must go: an add-on needing A and B isn't freed by deleting A. The
    // length check matters because `every` is true for an empty list.
    const freed = toAddOnEntries(addOns).filter(
      ({ prerequisiteTicketTypeIds: needed }) => !!needed?.length && needed.every((id) => typeIds.includes(id)),
    );
    return [
      ...[...held].map(([name, count]) => labelled(name, t("details.held", { count }))),
      ...halted.map(({ name }) => t("haltsAuction", { name })),
      ...(freed.length ? [t("freesAddOns", { names: format.and(freed.map(({ name }) => name)) })] : []),
    ];
  };
}
