/*
 * Turns listed orders into rows for a CSV and into tabbed text for the clipboard, and flattens the
 * list's filters for the tickets export. Both tables go through the same row builder and ticket
 * count, but they differ on money. The CSV passes on the order's total, while the copied text
 * works out in minor units what was paid and what is still owed, and turns that into decimals
 * last.
 */
import type { TFunction } from "i18next";
import { minorToDecimal } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { toFigureCell, toTabbedText } from "@/kit/table/copied-text";
import { alternativesOf } from "@/kit/table/filter-conditions";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import type { AddOn } from "@/tickets/add-on";
import type { TicketType } from "@/tickets/ticket-type";
import type { OrderFilter } from "../list/order-filters";
import {
  customerEmailOf,
  fullName,
  isAwaitingPayment,
  isVoid,
  refundableTotal,
  sumOf,
  type OrderListItem,
} from "../detail/order";
import { statusLabelOf } from "../detail/OrderStatusBadge";

/** Each column by the key of its heading. */
type Columns = Record<string, (item: OrderListItem) => string | number>;

/**
 * Headings come from the keys and cells from the values of one object, so the order in which
 * `columns` is written is the order of both. Without items, the heading row remains.
 */
const toLines = (items: OrderListItem[], columns: Columns, t: TFunction) => [
  Object.keys(columns).map((key) => t(`orders:table.csvHeaders.${key}`)),
  ...items.map((item) => Object.values(columns).map((cellOf) => cellOf(item))),
];

/**
 * Void tickets don't count, so valid, refunded and checked in give 2. The gift's quantity counts
 * only while the order has no tickets at all: if all its tickets are void, the result is 0.
 */
const ticketCountOf = ({ tickets, gift, order }: OrderListItem) =>
  tickets.length ? tickets.filter((ticket) => !isVoid(ticket)).length : ((gift ?? order.gift)?.ticketQuantity ?? 0);

export const buildOrdersCsv = (items: OrderListItem[], t: TFunction, format: Format, timeZone?: string) =>
  toLines(
    items,
    {
      orderId: ({ order }) => order.id,
      date: ({ order }) => format.moment(order.orderDateTime, { fallback: "", timeZone }),
      status: ({ order }) => order.status,
      firstName: ({ order }) => order.billingFirstName,
      lastName: ({ order }) => order.billingLastName,
      email: ({ order }) => order.billingEmail,
      numberOfTickets: ticketCountOf,
      paymentMethodType: ({ order }) => order.paymentMethodDisplayType,
      currency: ({ order }) => order.currency,
      // A total of null or an empty one becomes a zero with the currency's digits, "0" for JPY and
      // "0.00" for GBP. The text "0.00" is truthy and passes as it is.
      netRevenue: ({ order }) => order.totalCost || (0).toFixed(currencyFractionDigits(order.currency)),
      soldByPromoter: ({ order }) => fullName(order.promoterFirstName, order.promoterLastName),
      promoterEmail: ({ order }) => order.promoterEmail,
      referredByCustomer: ({ order }) => fullName(order.referrerFirstName, order.referrerLastName),
      referrerEmail: ({ order }) => order.referrerEmail,
    },
    t,
  );

/** What its buyer has paid so far, in minor units, as the revenue that it makes, with its tax, which is none. */
function paidOf(item: OrderListItem): number {
  const { order, charges } = item;
  // A deposit goes before the total; a deposit of 0 falls through to it. An order that awaits
  // payment adds nothing here, as its total is not paid yet.
  const revenue = order.currentDeposit || (isAwaitingPayment(order) ? "" : order.totalCost);
  // One that was called off may never have been paid.
  const paidCharges = isVoid(order) ? [] : charges.flatMap(({ id }) => id || []);
  // Charges come on top of the revenue: 20.00 and a tax of 1230.00 give 1250.00 for a paid order.
  // Charges without an id were dropped above.
  return sumOf([revenue], order.currency) + refundableTotal(item, paidCharges);
}

/** What its buyer still has to pay, in minor units; of an unpaid order its tax too. */
function owedOf({ order, charges }: OrderListItem): number {
  // An amount that the order itself gives as pending is taken alone, without adding the charges.
  if (order.pendingToPay) return sumOf([order.pendingToPay], order.currency);
  // For an unpaid order of 20.00 with a tax of 1230.00 this gives 1250.00; for one that is paid
  // the list is empty and the sum 0.
  const amounts = isAwaitingPayment(order) ? [order.totalCost, ...charges.map(({ amount }) => amount)] : [];
  return sumOf(amounts, order.currency);
}

export function buildOrdersCopyText(items: OrderListItem[], t: TFunction, format: Format, timeZone?: string): string {
  // Takes minor units, so 123450 in GBP becomes 1234.50, while JPY gets no decimals.
  const money = (minor: number, currency: string) => toFigureCell(minorToDecimal(minor, currency));
  const columns: Columns = {
    orderId: ({ order }) => order.id,
    date: ({ order }) => format.moment(order.orderDateTime, { fallback: "", timeZone }),
    status: ({ order }) => statusLabelOf(order.status, t),
    name: ({ order }) => fullName(order.billingFirstName, order.billingLastName),
    email: ({ order }) => customerEmailOf(order),
    numberOfTickets: ticketCountOf,
    paymentMethodType: ({ order }) => order.paymentMethodDisplayType,
    currency: ({ order }) => order.currency,
    currentDeposit: (item) => money(paidOf(item), item.order.currency),
    pendingToPay(item) {
      const owed = owedOf(item);
      // Nothing owed stays the plain number 0, so the cell reads "0" and not "0.00".
      return owed && money(owed, item.order.currency);
    },
  };
  return toTabbedText(toLines(items, columns, t));
}

/**
 * What the filters are looked up in. A referrer's name can be found only if one of these orders
 * carries that referrer.
 */
interface Named {
  tickets: Pick<TicketType, "id" | "displayName">[];
  addOns: Pick<AddOn, "id" | "name" | "isGroup">[];
  orders: OrderListItem[];
}

/**
 * Flattens the alternatives into one list in which `isAnd` marks the borders: it is false just for
 * the first filter of each alternative after the first. So (A and B) or C becomes A true, B true,
 * C false.
 */
const withoutNesting = (filters: OrderFilter[]): OrderFilter[] =>
  alternativesOf(filters).flatMap((all, place) =>
    all.map(({ type, value, isNot }, at) => ({ type, value, isNot, isAnd: at > 0 || place === 0 })),
  );

/** The filters as the tickets export takes them: flat, with the id of what each names, and a referrer by first name. */
export const toExportFilters = (filters: OrderFilter[], { tickets, addOns, orders }: Named) =>
  withoutNesting(filters).map((filter) => {
    const { type, value } = filter;
    // Ticket types and add-ons are filtered by name, so the first of that name gives the id, and
    // null stands for no match. Groups of add-ons are passed over, even if they share the name.
    if (type === "ticketType")
      return { ...filter, itemId: tickets.find((one) => one.displayName === value)?.id ?? null };
    if (type === "addOn")
      return { ...filter, itemId: addOns.find((one) => !one.isGroup && one.name === value)?.id ?? null };
    if (type !== "referrers") return filter;
    // Here the filter's value is already the id. It moves to `itemId`, and the first name takes
    // its place, or an empty text if no order has this referrer.
    const referred = orders.find(({ order }) => order.referrerId === value);
    return { ...filter, value: referred?.order.referrerFirstName ?? "", itemId: value };
  });
