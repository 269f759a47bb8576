import type { TFunction } from "i18next";
import { flag, list, parse, record, text, whereSent, type Infer } from "@/kernel/api/record";
import type { Event } from "@/kernel/events/event";
import { conditionsTest, keepConditions } from "@/kit/table/filter-conditions";
import { searchForPhone, searchWords } from "@/kit/values/typed-search";
import { fullName, type Order, type OrderListItem } from "../detail/order";
import { statusLabelOf } from "../detail/OrderStatusBadge";
import { paymentMethodLabel } from "../detail/payment-method";
import { unpadded, type OrderRow } from "./order-rows";

const has =
  (...statuses: string[]) =>
  (order: Order) =>
    statuses.includes(order.status);

/** The status tabs in their order, each with the orders that it shows. */
const TABS = new Map<string, (order: Order) => boolean>([
  ["paid", has("Paid", "For sale", "Sale in progress")],
  ["guest", (order) => order.compOrder],
  ["sold", has("Sold")],
  ["refunded", has("Refunded")],
  ["pending", has("Pending")],
  ["cancelled", has("Cancelled")],
  ["paymentPlan", has("Payment plan")],
  ["pendingOxxo", (order) => order.isOxxoPayment && order.status === "Pending For Oxxo"],
  ["needsVerification", has("Need Id Verification")],
]);

interface TabOptions {
  showSoldOrders: boolean;
  requireOrderApproval: boolean;
  ordersFullyLoaded: boolean;
}

/** The tabs that have an order. */
export function buildOrderStatusTabs(orders: OrderListItem[], options: TabOptions, t: TFunction) {
  const count = orders.filter(({ order }) => order.status === "Pending").length;
  const approval = options.ordersFullyLoaded ? "needsApprovalWithCount" : "needsApproval";
  const titleOf = (tab: string) =>
    t(`orders:table.tabs.${tab === "pending" && options.requireOrderApproval ? approval : tab}`, { count });
  return [...TABS]
    .filter(([tab, shows]) => (tab !== "sold" || options.showSoldOrders) && orders.some(({ order }) => shows(order)))
    .map(([status]) => ({ status, title: titleOf(status) }));
}

/**
 * Each filter with its label, and the values that an order has for it. `toExportFilters` must be able to say each in the
 * platform's words, or its exports are refused.
 */
const FILTERS = new Map<string, [label: string, valuesOf: (item: OrderListItem) => string[]]>([
  ["ticketType", ["ticketType", ({ tickets }) => tickets.map(({ ticketType }) => ticketType)]],
  ["addOn", ["addOn", ({ addOns }) => addOns.map(({ name }) => name)]],
  ["promotion", ["promotion", ({ order }) => [order.promotion]]],
  ["discountCode", ["discountCode", ({ order }) => [order.discountCode]]],
  ["referrers", ["referralLink", ({ order }) => [order.referrerFirstName && order.referrerId]]],
  ["statuses", ["statuses", ({ order }) => [order.status]]],
  ["paymentMethodDisplayType", ["paymentMethod", ({ order }) => [order.paymentMethodDisplayType]]],
  [
    "customerType",
    ["customerType", ({ order: { isReturningCustomer: is } }) => (is === null ? [] : [is ? "returning" : "new"])],
  ],
]);

export const OrderFilter = record({
  type: text,
  value: text,
  isNot: flag,
  isAnd: flag,
  ...whereSent({ isNested: flag }),
});
export type OrderFilter = Infer<typeof OrderFilter>;

/** The filters in an address; none where it is damaged. */
export function readFilters(json: string): OrderFilter[] {
  try {
    return parse(list(OrderFilter), JSON.parse(json));
  } catch {
    return [];
  }
}

/** Leaves out the conditions that are still being chosen. */
export const completeFilters = (filters: OrderFilter[]): OrderFilter[] =>
  keepConditions(filters, ({ type, value }) => FILTERS.has(type) && !!value);

/** The chosen ticket types, add-ons and promotions that no order has: filters go by the names, which may change. */
export function namesWithoutOrder(orders: OrderListItem[], chosen: readonly OrderFilter[]): string[] {
  const named = chosen.filter(({ type, value }) => ["ticketType", "addOn", "promotion"].includes(type) && value);
  const isGone = ({ type, value }: OrderFilter) => !orders.some((item) => FILTERS.get(type)![1](item).includes(value));
  return [...new Set(named.filter(isGone).map(({ value }) => value))];
}

/**
 * The filters on offer, with the values that occur and those that are chosen: a saved view may name a ticket type that
 * has another name by now. A referrer's value is their id.
 */
export function buildOrderFiltersConfig(
  orders: OrderListItem[],
  event: Pick<Event, "flagOrderPaymentMethodDisplay">,
  t: TFunction,
  chosen: readonly OrderFilter[] = [],
) {
  const referred = new Map(orders.map(({ order }) => [order.referrerId, order]));
  function optionOf(type: string, value: string) {
    const order = type === "referrers" && referred.get(value);
    if (order)
      return {
        value,
        label: fullName(order.referrerFirstName, order.referrerLastName),
        description: order.referrerEmail,
      };
    if (type === "customerType") return { value, label: t(`orders:customerType.${value}`) };
    if (type === "paymentMethodDisplayType") return { value, label: paymentMethodLabel(value, t) };
    return { value, label: type === "statuses" ? statusLabelOf(value, t) : value };
  }
  return [...FILTERS]
    .map(([type, [label, valuesOf]]) => {
      const own = chosen.filter((filter) => filter.type === type).map(({ value }) => value);
      const values = [...new Set([...orders.flatMap(valuesOf), ...own])].filter(Boolean);
      const options = (type === "referrers" ? values : values.sort()).map((value) => optionOf(type, value));
      return { type, label: t(`orders:filters.labels.${label}`), options };
    })
    .filter(({ type }) => type !== "paymentMethodDisplayType" || event.flagOrderPaymentMethodDisplay)
    .filter(({ type, options }) => type !== "customerType" || options.length);
}

/** Finds orders by what callers say of them: words in any order, or a phone number in any way of writing. */
function searchTest(search: string) {
  const words = searchWords(search);
  const hasPhone = searchForPhone(search);
  const isNumber = (word: string) => /^\d+$/.test(word);
  // A number alone is an order's or a ticket's, never the 2 in "2028", and a word alone may be a name: "June" or "Jan".
  const mayNameDay = words.some((word) => /\d/.test(word)) && !words.every(isNumber);
  // Nor is "7/1" the beginning of "7/15", while the year in "15/7/2028" may be half typed.
  const inDay = words.map((word) => {
    const end = /^(\d{4}[/.])?\d+([/.]\d+)?$/.test(word) ? " " : "";
    return [word, unpadded(word)].map((one) => ` ${one}${end}`);
  });
  const isOn = (day: string, searchText: string) =>
    words.every(
      (word, at) => inDay[at]!.some((one) => day.includes(one)) || (!isNumber(word) && searchText.includes(word)),
    );
  return ({ searchText, slotDays, raw }: OrderRow) =>
    words.every((word) => searchText.includes(word)) ||
    (mayNameDay && slotDays.some((day) => isOn(day, searchText))) ||
    raw.tickets.some(({ phone }) => hasPhone(phone));
}

export function applyOrderFilters(
  rows: readonly OrderRow[],
  by: { tab?: string; search?: string; filters?: OrderFilter[] },
) {
  const isOnTab = TABS.get(by.tab ?? "") ?? (() => true);
  const isFound = searchTest(by.search ?? "");
  const passes = conditionsTest(
    completeFilters(by.filters ?? []),
    ({ type, value }, item: OrderListItem) => !!FILTERS.get(type)?.[1](item).includes(value),
  );
  return rows.filter((row) => isOnTab(row.raw.order) && isFound(row) && passes(row.raw));
}
