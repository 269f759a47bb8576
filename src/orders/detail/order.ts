// Amounts are decimal texts in the order's currency, as the API writes them.
import { dictionary, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { decimalToMinor } from "@/kernel/format/minor-units";

export const OrderTicket = record({
  id: text,
  /** Its key for updates. */
  ticketHash: text,
  /** The name of its type. */
  ticketType: text,
  ticketTypeID: text,
  ticketTypeId: text,
  cost: text,
  /** So far, without the fee. A server may not say. */
  paid: text,
  refunded: text,
  /** Lower case: "valid", "checked in", "for sale", "cancelled", "refunded"… */
  status: text,
  firstName: text,
  lastName: text,
  email: text,
  phone: text,
  plx_barcode: text,
  seatName: text,
  /** The day's map, where an event has several. */
  seatMapName: text,
  tags: list(text),
  notes: text,
});
export type OrderTicket = Infer<typeof OrderTicket>;

export const OrderAddOn = record({
  id: text,
  name: text,
  groupName: text,
  status: text,
  price: text,
  paid: text,
  refunded: text,
  resoldFromOrderId: text,
  resellerName: text,
  resellerSurname: text,
});
export type OrderAddOn = Infer<typeof OrderAddOn>;

const Gift = optional(record({ ticketQuantity: number }));

export const Order = record({
  id,
  /** "Paid", "For sale", "Sale in progress", "Sold", "Refunded", "Pending", "Payment plan", "Cancelled", "Pending For Oxxo" or "Need Id Verification". */
  status: text,
  orderDateTime: moment,
  billingFirstName: text,
  billingLastName: text,
  billingEmail: text,
  accountEmail: text,
  customerId: text,
  isReturningCustomer: optional(flag),
  eventsAttended: optional(number),
  profileImageUrl: text,
  /** The net revenue. */
  totalCost: text,
  /** What the buyer has paid in all, booking fee included. A server may not say. */
  amountPaid: text,
  currency: text,
  paymentMethodDisplayType: text,
  compOrder: flag,
  isOxxoPayment: flag,
  disputeStatus: text,
  isDisputed: flag,
  searchOrderNotes: list(text),
  discountCode: text,
  promotion: text,
  referrerId: text,
  referrerFirstName: text,
  referrerLastName: text,
  referrerEmail: text,
  promoterFirstName: text,
  promoterLastName: text,
  promoterEmail: text,
  currentDeposit: text,
  pendingToPay: text,
  guestCount: number,
  gift: Gift,
  disableResale: flag,
  /** Only an order that takes an authorisation code to refund has one. */
  refundOrderHash: text,
  /** When the hold on the buyer's card ends, of an order that awaits a decision. */
  holdExpiresAt: moment,
});
export type Order = Infer<typeof Order>;

/** What was bought beside tickets and add-ons: a room, tax, a donation, postage. */
const OrderCharge = record({
  /** Only one that can be refunded has an id. */
  id: text,
  name: text,
  amount: text,
  refunded: text,
});

export const OrderListItem = record({
  order: Order,
  tickets: list(OrderTicket),
  addOns: list(OrderAddOn),
  charges: list(OrderCharge),
  gift: Gift,
});
export type OrderListItem = Infer<typeof OrderListItem>;

const OrderNote = record({ id, note: text, createdBy: text, createdAt: moment });
export type OrderNote = Infer<typeof OrderNote>;

/** The other side of a resale or a gift. */
const Party = optional(record({ name: text, email: text, orderId: text, customerId: text }));

const TableAttendees = record({
  tableName: text,
  tableTypeID: text,
  attendees: list(record({ id: text, firstName: text, lastName: text, email: text, phone: text })),
});
export type TableAttendees = Infer<typeof TableAttendees>;

/** What the buyer answered to the event's custom fields. */
const Answers = list(record({ name: text, value: text }));

/** An order with all that only its panel shows. */
export const OrderDetail = record({
  ...OrderListItem.fields,
  /** Null where the server sends only `searchOrderNotes`. */
  notes: optional(list(OrderNote)),
  tableAttendees: list(TableAttendees),
  refunds: list(record({ id, amount: text, createdAt: moment, reason: text, createdBy: text })),
  dataCapture: Answers,
  /** By `ticketHash`. */
  ticketDataCapture: dictionary(Answers),
  phone: text,
  location: text,
  boughtFrom: Party,
  soldTo: Party,
  giftedFrom: Party,
  giftedTo: Party,
  traffic: record({
    trafficSource: text,
    referrerUrl: text,
    utmSource: text,
    utmMedium: text,
    utmCampaign: text,
    utmTerm: text,
    utmContent: text,
  }),
  device: record({ deviceType: text, browser: text, operatingSystem: text }),
});
export type OrderDetail = Infer<typeof OrderDetail>;

/** Those of which only the texts are known have no id, and can't be changed. */
export const notesOf = ({ notes, order }: OrderDetail): OrderNote[] =>
  notes ?? order.searchOrderNotes.map((note) => ({ id: "", note, createdBy: "", createdAt: "" }));

export const fullName = (first: string, last: string): string => `${first} ${last}`.trim();

export const customerEmailOf = (order: Order): string => order.accountEmail.trim() || order.billingEmail;

/** Where its tickets belong: with whoever all of them were handed to or whose address was corrected, else the buyer. */
export function ticketsEmailOf({ order, tickets }: OrderListItem): string {
  const emails = tickets.filter((ticket) => !isVoid(ticket)).map(({ email }) => email.trim());
  const [holder, ...others] = new Set(emails);
  return holder && !others.length && holder !== order.billingEmail.trim() ? holder : customerEmailOf(order);
}

export const isDisputed = (order: Order): boolean =>
  order.disputeStatus ? order.disputeStatus !== "won" : order.isDisputed;

export const typeIdOf = (ticket: OrderTicket): string => ticket.ticketTypeID || ticket.ticketTypeId;

export const statusOf = (item: { status: string }) => item.status.trim().toLowerCase();

/** Nothing has been taken for it yet: its buyer still has to pay, or the organiser to approve it. */
export const isAwaitingPayment = ({ status }: Order): boolean => /^(Pending|Need)/.test(status);

/** Its buyer may have the invoice, and pay it. */
export const awaitsInvoice = (order: Order): boolean =>
  isAwaitingPayment(order) && order.paymentMethodDisplayType === "Invoice";

/** A ticket or add-on that was called off or paid back. */
export const isVoid = (item: { status: string }): boolean => ["cancelled", "refunded"].includes(statusOf(item));

/** An add-on that joined a paid order and waits for its own payment. */
const isUnpaid = ({ status, currentDeposit }: Order, addOn: OrderAddOn): boolean =>
  status === "Paid" && !currentDeposit && ["pending", "reserved"].includes(statusOf(addOn));

/** A cancelled order doesn't say any more whether it, or which add-ons, were never paid for. It did `before`. */
export const withUnpaid = (now: OrderListItem, before?: OrderListItem): OrderListItem => ({
  ...now,
  order:
    before && !now.order.amountPaid && isAwaitingPayment(before.order) ? { ...now.order, amountPaid: "0" } : now.order,
  addOns: now.addOns.map((one, place) => {
    const known = before?.addOns[place];
    return !one.paid && known?.id === one.id && isUnpaid(before!.order, known) ? { ...one, paid: "0" } : one;
  }),
});

/**
 * An order's tickets, add-ons and charges whose money can be returned, each with what is `left` of its price in minor
 * units. They include what was cancelled without a refund, since that keeps its buyer's money. Only sums of them are
 * rounded, so that no penny of a deposit is lost between them.
 */
export function refundablesOf({ order, tickets, addOns, charges }: OrderListItem) {
  const minor = (amount: string) => sumOf([amount], order.currency);
  if (order.amountPaid ? !minor(order.amountPaid) : isAwaitingPayment(order)) return [];
  const isOpen = (one: { status: string }) =>
    order.status === "Cancelled" ? statusOf(one) === "cancelled" : !isVoid(one) && statusOf(one) !== "sold";
  const priced = [
    ...tickets.map((one) => ({ one, price: one.cost, refunded: one.refunded })),
    ...addOns.map((one) => ({ one, price: isUnpaid(order, one) ? "" : one.price, refunded: one.refunded })),
  ];
  // Of a table or a payment plan, only what has been paid so far goes back, for what was called off too. Where the server
  // doesn't say how much that is of each, all have the same share.
  const paidFor = priced.filter(({ one }) => !["refunded", "sold"].includes(statusOf(one)));
  const totalOf = (name: "price" | "refunded") =>
    sumOf(
      paidFor.map((each) => each[name]),
      order.currency,
    );
  const paid = minor(order.currentDeposit) + totalOf("refunded");
  const paidShare = order.currentDeposit && totalOf("price") ? Math.min(1, paid / totalOf("price")) : 1;
  const items = priced
    .filter(({ one }) => isOpen(one))
    .map(({ one, price, refunded }) => {
      const paid = one.paid ? minor(one.paid) : paidShare * minor(price);
      return { one, left: Math.max(0, paid - minor(refunded)) };
    });
  const others = charges
    .map((one) => ({ one, left: minor(one.amount) - minor(one.refunded) }))
    .filter(({ one, left }) => one.id && left > 0);
  return [...items, ...others];
}

/** What can go back in all, or of those with these ids. */
export const refundableTotal = (item: OrderListItem, ids?: string[]): number =>
  Math.round(refundablesOf(item).reduce((sum, { one, left }) => sum + (!ids || ids.includes(one.id) ? left : 0), 0));

/** A ticket that lets its holder in. */
export const isGood = (ticket: OrderTicket): boolean => ["valid", "checked in"].includes(statusOf(ticket));

/** How many of its tickets have let somebody in. A cancelled order doesn't say any more. */
export const checkedInCountOf = ({ tickets }: Pick<OrderListItem, "tickets">): number =>
  tickets.filter((ticket) => statusOf(ticket) === "checked in").length;

/**
 * What whoever changes all of an order goes by: what each ticket is for, whose it is, and whether it was used. A column
 * that a list leaves out is undefined.
 */
export const ticketsAsSeen = ({ tickets }: Pick<OrderListItem, "tickets">) =>
  [
    tickets.map(typeIdOf),
    tickets.map(statusOf),
    tickets.map(({ firstName, lastName }) => fullName(firstName, lastName)),
    tickets.map(({ email }) => email),
    tickets.map(({ seatName }) => seatName),
  ].map((column) => (column.some(Boolean) ? column : undefined));

/** Amounts added up in minor units; what is no amount counts as nothing. */
export const sumOf = (amounts: string[], currency: string): number =>
  amounts.reduce((sum, amount) => sum + (decimalToMinor(amount, currency) ?? 0), 0);

/** Whether the buyer has paid more than the order's parts come to. */
export function hasBookingFee({ order, tickets, addOns, charges }: OrderListItem): boolean {
  const parts = [
    ...tickets.map(({ paid, cost }) => paid || cost),
    ...addOns.map((one) => one.paid || (isUnpaid(order, one) ? "" : one.price)),
    ...charges.map(({ id, amount }) => (id ? amount : "")),
  ];
  return !order.amountPaid || sumOf([order.amountPaid], order.currency) > sumOf(parts, order.currency);
}
