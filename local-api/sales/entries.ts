// How entries are made, for the seed and the writes alike. Nothing here checks stock or rights.
import type { EventRow } from "../world.ts";
import { personOf } from "./customers.ts";
import {
  feesOf,
  isByEventPass,
  isItem,
  isLive,
  itemsOf,
  mainCurrencyOf,
  paidLeftOf,
  partsOf,
  returnableOf,
  type Part,
} from "./figures.ts";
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
  { charges = [], ...details }: Partial<OrderDetails & Pick<Order, "billing">> & Pick<Order, "placedAt">,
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
  for (const charge of charges) enterCharge(order, charge);
  orders.push(order);
  return order;
}

export function enterCharge(order: Order, charge: OrderDetails["charges"][number]): void {
  order.charges.push({ ...charge, id: `${order.id}-C${order.charges.length + 1}`, refunded: 0 });
}

export function enterItems(event: EventRow, order: Order, kind: "tickets" | "addOns", line: PricedLine): void {
  const { quantity, discount = 0, ...given } = line;
  // What is paid at the box office goes into the organisers' till, and the platform has no fee of it.
  const hasFee = line.fee === undefined && order.channel !== "boxOffice";
  for (let made = 0; made < quantity; made++)
    order[kind].push({
      id: `${order.id}-${order.tickets.length + order.addOns.length + 1}`,
      orderId: order.id,
      status: ITEM_STATUS[order.status],
      discount,
      ...feesOf(event, hasFee ? line.price - discount : 0),
      refunded: 0,
      holder: order.giftTo ?? order.billing,
      ...given,
    });
}

function endItem(order: Order, item: Item, status: ItemStatus): void {
  if (status === "cancelled" && (item.status === "pending" || isByEventPass(order))) item.isUnpaid = true;
  item.status = status;
}

/** The order's live items follow its status; who is inside stays so while the order is good. */
export function enterStatus(order: Order, status: OrderStatus): void {
  order.status = status;
  for (const item of itemsOf(order).filter(isLive))
    endItem(order, item, item.checkIn && ITEM_STATUS[status] === "valid" ? "checked in" : ITEM_STATUS[status]);
}

/** Takes items out of an order; with the last of them the order itself ends, as refunded only if no money is left. */
export function enterEnd(order: Order, items: Item[], status: "Refunded" | "Cancelled"): void {
  for (const item of items) endItem(order, item, ITEM_STATUS[status]);
  if (itemsOf(order).some(isLive)) return;
  order.status = returnableOf(order, partsOf(order)) > 0 ? "Cancelled" : status;
  order.isCalledOff ||= status === "Cancelled";
}

/** Pays back all that was paid for these, which ends the items; or a smaller amount or a deposit, and they stay good. */
export function enterRefund(
  order: Order,
  parts: Part[],
  details: Pick<Refund, "at" | "userId" | "reason"> & { amount?: number },
  isDeposit = false,
): Refund {
  const whole = returnableOf(order, parts);
  const amount = details.amount ?? whole;
  // Each bears its share of it, and no penny is lost between them.
  let [reached, spread] = [0, 0];
  for (const part of parts) {
    reached += paidLeftOf(order, part);
    const upToHere = whole ? Math.round((amount * reached) / whole) : 0;
    part.refunded += upToHere - spread;
    spread = upToHere;
  }
  if (amount === whole && !isDeposit) enterEnd(order, parts.filter(isItem), "Refunded");
  const id = `${order.id}-R${order.refunds.length + 1}`;
  const refund = { ...details, id, amount, itemIds: parts.map((part) => part.id) };
  order.refunds.push(refund);
  return refund;
}
