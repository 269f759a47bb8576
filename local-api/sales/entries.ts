// How entries are made, for the seed and the writes alike. Nothing here checks stock or rights.
import { sum } from "../rows.ts";
import type { EventRow } from "../world.ts";
import { personOf } from "./customers.ts";
import { feeOf, isLive, itemsOf, mainCurrencyOf, returnableOf } from "./figures.ts";
import type { CustomerRow, Item, ItemStatus, Order, OrderDetails, OrderStatus, Refund } from "./records.ts";

/** Some of one type or add-on; what else is given goes onto each of its items. */
export interface Line extends Partial<Omit<Item, "id" | "orderId" | "status" | "refunded" | "checkIn">> {
  typeId: string;
  quantity: number;
}

export type PricedLine = Line & { price: number };

/** An order's id is its event's and its place in the event's ledger, so it is found without a search. */
export const ORDER_DIGITS = 6;

const ITEM_STATUS: Record<OrderStatus, ItemStatus> = {
  Paid: "valid",
  "Payment plan": "valid",
  "For sale": "for sale",
  "Sale in progress": "for sale",
  Pending: "pending",
  "Pending For Oxxo": "pending",
  "Need Id Verification": "pending",
  Sold: "sold",
  Refunded: "refunded",
  Cancelled: "cancelled",
};

export function enterOrder(
  orders: Order[],
  event: EventRow,
  customer: CustomerRow,
  details: Partial<OrderDetails & Pick<Order, "billing">> & Pick<Order, "placedAt">,
): Order {
  const order: Order = {
    id: event.id + String(orders.length + 1).padStart(ORDER_DIGITS, "0"),
    eventId: event.id,
    customerId: customer.id,
    billing: personOf(customer),
    status: "Paid",
    currency: mainCurrencyOf(event),
    channel: "online",
    paymentMethod: "Card",
    optIn: false,
    smsOptIn: false,
    charges: [],
    notes: [],
    tickets: [],
    addOns: [],
    refunds: [],
    ...details,
  };
  orders.push(order);
  return order;
}

export function enterItems(event: EventRow, order: Order, kind: "tickets" | "addOns", line: PricedLine): void {
  const { quantity, discount = 0, ...given } = line;
  for (let made = 0; made < quantity; made++)
    order[kind].push({
      id: `${order.id}-${order.tickets.length + order.addOns.length + 1}`,
      orderId: order.id,
      status: ITEM_STATUS[order.status],
      discount,
      fee: feeOf(event, line.price - discount),
      refunded: 0,
      holder: order.giftTo ?? order.billing,
      ...given,
    });
}

function endItem(item: Item, status: ItemStatus): void {
  if (item.status === "pending" && status === "cancelled") item.isUnpaid = true;
  item.status = status;
}

/** The order's live items follow its status; who is inside stays so while the order is good. */
export function enterStatus(order: Order, status: OrderStatus): void {
  order.status = status;
  for (const item of itemsOf(order).filter(isLive))
    endItem(item, item.checkIn && ITEM_STATUS[status] === "valid" ? "checked in" : ITEM_STATUS[status]);
}

/** Takes items out of an order; with the last of them the order itself ends, as refunded only if no money is left. */
export function enterEnd(order: Order, items: Item[], status: "Refunded" | "Cancelled"): void {
  for (const item of items) endItem(item, ITEM_STATUS[status]);
  const all = itemsOf(order);
  if (!all.some(isLive)) order.status = all.some((item) => returnableOf(item) > 0) ? "Cancelled" : status;
}

/** Pays back all that the items cost, which ends them; or a smaller amount, and they stay good. */
export function enterRefund(
  order: Order,
  items: Item[],
  details: Pick<Refund, "at" | "userId" | "reason"> & { amount?: number },
): Refund {
  const whole = sum(items, returnableOf);
  const amount = details.amount ?? whole;
  let left = amount;
  for (const item of items) {
    const share = Math.min(left, returnableOf(item));
    item.refunded += share;
    left -= share;
  }
  if (amount === whole) enterEnd(order, items, "Refunded");
  const id = `${order.id}-R${order.refunds.length + 1}`;
  // Of an order that is paid in parts, only the part paid so far goes back.
  const paidBack = amount === whole ? Math.round((whole * (order.depositPercent ?? 100)) / 100) : amount;
  const refund = { ...details, id, amount: paidBack, itemIds: items.map((item) => item.id) };
  order.refunds.push(refund);
  return refund;
}
