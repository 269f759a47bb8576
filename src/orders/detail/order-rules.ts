import { sumOf, type OrderAddOn } from "./order";

interface TicketCounts {
  orderTicketCount: number;
  eligibleTicketCount: number;
  saleInProgressTicketCount: number;
}

/** What a change of type leaves out, and whether anything is left to change. */
export function bulkUpdateNotice(counts: TicketCounts): { noticeKey?: string; count?: number; canSave: boolean } {
  const { orderTicketCount, eligibleTicketCount, saleInProgressTicketCount } = counts;
  if (orderTicketCount <= 0) return { canSave: true };
  const count = Math.max(0, orderTicketCount - eligibleTicketCount);
  const areOnSale = count > 0 && count === saleInProgressTicketCount;
  if (!eligibleTicketCount) return { noticeKey: areOnSale ? "saleInProgressAll" : "noEligibleTickets", canSave: false };
  if (!count) return { canSave: true };
  return { noticeKey: areOnSale ? "saleInProgressSkipped" : "someSkipped", count, canSave: true };
}

/** An order's add-ons by name and status, each group with its total in minor units. */
export function groupAddOns(addOns: OrderAddOn[], currency: string) {
  const groups = new Map<string, { name: string; status: string; members: OrderAddOn[] }>();
  for (const addOn of addOns) {
    const [name, status] = [addOn.groupName || addOn.name, addOn.status];
    const key = `${name}\n${status}`;
    groups.set(key, { name, status, members: [...(groups.get(key)?.members ?? []), addOn] });
  }
  return [...groups].map(([key, group]) => ({
    ...group,
    key,
    total: sumOf(
      group.members.map(({ price }) => price),
      currency,
    ),
  }));
}
