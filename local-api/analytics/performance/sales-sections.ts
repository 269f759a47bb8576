// The performance sections that are sums over orders. Amounts leave as decimals in the report's currency.
import { alternativeViews } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { sum } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import {
  chargedOf,
  convert,
  depositPercentOf,
  grossOf,
  isLive,
  itemsOf,
  netOf,
  paidLeftOf,
  refundedOf,
  toDecimal,
  venueTimeOf,
} from "../../sales/figures.ts";
import type { Item, Order } from "../../sales/records.ts";
import { addOnGroups, addOns, isCancelled, ticketTypes } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";

/**
 * What each section works from. The caller has already narrowed the orders to those the reader may
 * see, so sections add their own conditions but don't check rights.
 */
export interface Report {
  world: World;
  event: EventRow;
  orders: Order[];
  /**
   * Orders may be in other currencies; their amounts are converted to this one before lines are
   * added up.
   */
  currency: string;
  /** The amounts that are told: "net" leaves out all that holds the booking fee. */
  money: "none" | "net" | "gross";
  /**
   * Empties the time of each line. Groupings by day then fall together into one group per
   * remaining key, and the dates in the answer are empty.
   */
  withoutDays?: boolean;
}

/** An order's live items of one type and price. Its amounts are minor units of the report's currency. */
interface Line {
  order: Order;
  /**
   * The first item of the group. Only its type and price are sure to hold for the others.
   */
  item: Item;
  time: string;
  quantity: number;
  /**
   * The price of one item before discount, unlike the amounts below, which are sums over the
   * quantity.
   */
  cost: number;
  net: number;
  gross: number;
  /**
   * The fee part is taken off each item, and the result stops at 0. With 1100 charged and 1000
   * net, a payment of 300 counts as 200, a full payment as 1000 and one of 50 as 0.
   */
  paid: number;
  /**
   * What is charged less what is paid and not returned: 800 for 1100 charged and 300 paid. A
   * cancelled event owes nothing more, so it is 0 there.
   */
  owed: number;
  depositPercent?: number;
  discount: number;
  refunded: number;
}

/**
 * Groups by several key parts at once and keeps groups in the order they first appear. Rows with
 * an undefined part stay in. The return type says that a group has at least one row, which is why
 * callers read the first one without a check.
 */
function groupsOf<Row>(rows: Row[], keyOf: (row: Row) => unknown[]): [Row, ...Row[]][] {
  const groups = new Map<string, [Row, ...Row[]]>();
  for (const row of rows) {
    // The line break keeps parts apart: without it, "1" with "23" and "12" with "3" would be the
    // same key. Undefined and empty text do give the same key.
    const key = keyOf(row).join("\n");
    // push returns the new length, which is at least 1, so the condition holds only when the key
    // has no group yet.
    if (!groups.get(key)?.push(row)) groups.set(key, [row]);
  }
  return [...groups.values()];
}

/**
 * The base of most sections: each order's live items are split by type and price, and each group
 * becomes one line. Items that isLive turns down leave no trace here, so sections about refunds or
 * resale have to read the tickets themselves.
 */
function linesIn({ event, orders, currency, withoutDays }: Report, kind: "tickets" | "addOns" = "tickets") {
  return orders.flatMap((order) =>
    groupsOf(order[kind].filter(isLive), ({ typeId, price }) => [typeId, price]).map((items): Line => {
      // Adds up in the order's currency and converts the sum once, not item by item.
      const total = (of: (item: Item) => number) => convert(sum(items, of), order.currency, currency);
      const net = total(netOf);
      return {
        order,
        item: items[0],
        time: withoutDays ? "" : venueTimeOf(event, order.placedAt),
        quantity: items.length,
        cost: convert(items[0].price, order.currency, currency),
        net,
        gross: total(grossOf),
        // Without the booking fee where the organiser pays it, as in the net.
        paid: total((item) => Math.max(0, paidLeftOf(order, item) - chargedOf(item) + netOf(item))),
        owed: isCancelled(event) ? 0 : total((item) => chargedOf(item) - paidLeftOf(order, item)),
        depositPercent: depositPercentOf(order, items[0]),
        discount: total(({ discount }) => discount),
        refunded: total(({ refunded }) => refunded),
      };
    }),
  );
}

const dayOf = ({ time }: Line) => time.slice(0, 10);
const countOf = (lines: Line[]) => sum(lines, ({ quantity }) => quantity);
const typeOf = ({ world }: Report, { item }: Line) => ticketTypes(world).find(item.typeId);

/**
 * Each amount passes through here, which is what keeps hidden amounts hidden. "gross" tells all,
 * "net" tells those not marked as gross, and "none" tells nothing. A withheld amount is undefined,
 * so its member disappears from the JSON. A new section that calls toDecimal directly would get
 * round the rule.
 */
const amountOf = ({ money, currency }: Report, amount: number, isGross = false) =>
  money === "gross" || (money === "net" && !isGross) ? toDecimal(amount, currency) : undefined;

/**
 * Only the gross field is marked as gross, so the others are also told to a reader with "net".
 */
const moneyOf = (report: Report, lines: Line[], field: "net" | "gross" | "paid" | "discount" | "refunded") =>
  amountOf(
    report,
    sum(lines, (line) => line[field]),
    field === "gross",
  );

const pendingOf = (report: Report, lines: Line[]) =>
  amountOf(
    report,
    sum(lines, ({ owed }) => owed),
  );

/** What one item costs its buyer, the fee included. */
const priceOf = (report: Report, { item, order }: Line) =>
  amountOf(report, convert(item.price - item.discount + item.fee, order.currency, report.currency), true);

/**
 * The set compares order objects, so an order with three lines counts as one order. The lines must
 * keep pointing to the same object for this to hold.
 */
const figuresOf = (report: Report, lines: Line[]) => ({
  orders: new Set(lines.map(({ order }) => order)).size,
  quantity: countOf(lines),
  revenue: moneyOf(report, lines, "net"),
  grossRevenue: moneyOf(report, lines, "gross"),
});

/**
 * Any truthy answer keeps the order, so callers can pass a field such as a promo code as the
 * condition. Orders are filtered before lines are built.
 */
const linesWhere = (report: Report, holds: (order: Order) => unknown) =>
  linesIn({ ...report, orders: report.orders.filter(holds) });

/** The lines of one promoter or view, for the table below its row. */
const soldTypesOf = (report: Report, lines: Line[]) =>
  groupsOf(lines, ({ item }) => [item.typeId]).map((group) => ({
    ticketTypeName: typeOf(report, group[0])?.displayName,
    groupName: typeOf(report, group[0])?.slotGroupName,
    freeQuantity: countOf(group.filter(({ cost }) => !cost)),
    ownOrderQuantity: countOf(group.filter(({ order }) => order.customerId === order.promoterId)),
    ...figuresOf(report, group),
  }));

/**
 * One row per line: orders of the same day aren't merged, as they are in releaseBreakdown.
 */
export const sales = (report: Report) =>
  linesIn(report).map((line) => ({
    order_date: dayOf(line),
    order_datetime: line.time,
    quantity: line.quantity,
    income: moneyOf(report, [line], "net"),
    grossIncome: moneyOf(report, [line], "gross"),
    currency: report.currency,
    boxOfficePayment: Number(line.order.channel === "boxOffice"),
  }));

/**
 * Lines with the same type, price, day and deposit merge, so the first line can speak for these
 * fields. Two orders of one day with 2 and 3 tickets at the same price give a single row with
 * num_sales 5.
 */
export const releaseBreakdown = (report: Report) =>
  groupsOf(linesIn(report), (line) => [line.item.typeId, line.cost, dayOf(line), line.depositPercent]).map((lines) => ({
    option_matrix_record_id: lines[0].item.typeId,
    release_type: typeOf(report, lines[0])?.displayName,
    slotGroupId: typeOf(report, lines[0])?.slotGroupId,
    slotGroupName: typeOf(report, lines[0])?.slotGroupName,
    orderDate: dayOf(lines[0]),
    cost: amountOf(report, lines[0].cost),
    num_sales: countOf(lines),
    income: moneyOf(report, lines, "net"),
    grossIncome: moneyOf(report, lines, "gross"),
    depositPercent: lines[0].depositPercent,
    currentDeposit: moneyOf(report, lines, "paid"),
    pendingToPay: pendingOf(report, lines),
  }));

export const addOnBreakdown = (report: Report) =>
  groupsOf(linesIn(report, "addOns"), (line) => [line.item.typeId, line.cost, dayOf(line)]).map((lines) => {
    // An add-on that isn't found leaves the name undefined and the group null, while its sales
    // still count.
    const addOn = addOns(report.world).find(lines[0].item.typeId);
    return {
      name: addOn?.name,
      group: addOnGroups(report.world).find(addOn?.addOnGroupId ?? undefined)?.name ?? null,
      orderDate: dayOf(lines[0]),
      cost: amountOf(report, lines[0].cost),
      price: priceOf(report, lines[0]),
      num_sales: countOf(lines),
      refunded_amount: moneyOf(report, lines, "refunded"),
      netRevenue: moneyOf(report, lines, "net"),
      income: moneyOf(report, lines, "net"),
      grossRevenue: moneyOf(report, lines, "gross"),
      currency: report.currency,
    };
  });

export function boxOfficeSales(report: Report) {
  const sold = linesWhere(report, ({ channel }) => channel === "boxOffice");
  const users = groupsOf(sold, ({ order }) => [order.userId]).map((lines) => {
    const seller = report.world.users.find(lines[0].order.userId);
    // The three patterns below split the lines without overlap. "Cash" and "Card reader" must
    // match in full, and each other method falls under card, even one that merely starts with
    // "Cash".
    const paidBy = (method: RegExp) => lines.filter(({ order }) => method.test(order.paymentMethod));
    const takings = {
      cash: moneyOf(report, paidBy(/^Cash$/), "net"),
      card: moneyOf(report, paidBy(/^(?!Cash$|Card reader$)/), "net"),
      cardReader: moneyOf(report, paidBy(/^Card reader$/), "net"),
    };
    // Sellers are keyed by user id, and the name is simply missing for a user who isn't found.
    return [lines[0].order.userId, { name: seller && nameOf(seller), ...takings, ...figuresOf(report, lines) }];
  });
  return { users: Object.fromEntries(users) };
}

/** What buyers paid besides their tickets and has not gone back; or, as long as the tickets are good, resale fees. */
export function charges(report: Report, type: string) {
  const { orders, currency } = report;
  // For the type "charge" the part still paid is kept. For other types the whole amount is kept
  // while the order has a live item, and otherwise 0, which the filter then removes.
  const charged = orders.flatMap((order) => {
    const isGood = itemsOf(order).some(isLive);
    return order.charges
      .filter((charge) => charge.type === type)
      .map((charge) => ({
        ...charge,
        kept: type === "charge" ? paidLeftOf(order, charge) : Number(isGood) * charge.amount,
      }))
      .filter(({ kept }) => kept > 0)
      .map(({ name, kept }) => ({ name, amount: convert(kept, order.currency, currency) }));
  });
  // Name and amount form the key, so net_amount is that of one charge and not the sum: three
  // charges of 150 give quantity 3 beside the amount for 150.
  return groupsOf(charged, ({ name, amount }) => [name, amount]).map((group) => ({
    short_description: group[0].name,
    quantity: group.length,
    net_amount: amountOf(report, group[0].amount),
  }));
}

export function refundTotals(report: Report) {
  const { orders, currency } = report;
  // Takes the tickets as they are, since linesIn would leave out those that isLive turns down.
  const tickets = orders.flatMap((order) => order.tickets);
  const refunded = (order: Order) => convert(refundedOf(order), order.currency, currency);
  // These names go straight into the answer, beside the names of the other sections. The count
  // takes in cancelled tickets too, while the amount is what refundedOf gives for whole orders.
  return {
    ticket_refunds_count: tickets.filter(({ status }) => status === "refunded" || status === "cancelled").length,
    ticket_refunds_amount: amountOf(report, sum(orders, refunded)),
  };
}

export function passwordSales(report: Report) {
  const sold = linesWhere(report, ({ accessPassword }) => accessPassword);
  // The price less the average discount: a cost of 2000 and a discount of 500 on 2 items give
  // 1750. The quantity can't be 0, as a line has at least one item.
  const costOf = ({ cost, discount, quantity }: Line) => cost - Math.round(discount / quantity);
  // The reduced cost is part of the key, so the same type and password give separate rows when the
  // discounts differ.
  return groupsOf(sold, (line) => [line.item.typeId, line.order.accessPassword, costOf(line)]).map((lines) => ({
    ticketType: typeOf(report, lines[0])?.displayName,
    password: lines[0].order.accessPassword,
    cost: amountOf(report, costOf(lines[0])),
    price: priceOf(report, lines[0]),
    numSales: countOf(lines),
    refunded_amount: moneyOf(report, lines, "refunded"),
  }));
}

export function promoCodeSales(report: Report) {
  const sold = linesWhere(report, ({ promoCode }) => promoCode);
  return groupsOf(sold, ({ order }) => [order.promoCode]).map((lines) => ({
    code: lines[0].order.promoCode,
    discount: moneyOf(report, lines, "discount"),
    currency: report.currency,
    ...figuresOf(report, lines),
  }));
}

export function paymentPlans(report: Report) {
  // Keeps the lines with a deposit percentage; undefined and 0 both drop out.
  const sold = linesIn(report).filter(({ depositPercent }) => depositPercent);
  // A row per day sets what has been paid beside what is still owed, both over the same lines.
  return groupsOf(sold, (line) => [dayOf(line)]).map((lines) => ({
    order_date: dayOf(lines[0]),
    quantity: countOf(lines),
    income: moneyOf(report, lines, "paid"),
    expected_income: pendingOf(report, lines),
  }));
}

export function resale(report: Report) {
  // Reads the tickets and not the lines, so the status alone decides, whatever isLive says. The
  // pattern must match the whole status.
  const offered = report.orders.flatMap(({ tickets }) =>
    tickets.filter(({ status }) => /^(for sale|sold)$/.test(status)),
  );
  return groupsOf(offered, ({ typeId }) => [typeId]).map((tickets) => ({
    ticketType: ticketTypes(report.world).find(tickets[0].typeId)?.displayName,
    listed: tickets.filter(({ status }) => status === "for sale").length,
    resold: tickets.filter(({ status }) => status === "sold").length,
  }));
}

export function promoterSales(report: Report) {
  // Orders without a promoter drop out here, so an undefined id can't become a key of the answer.
  const sold = linesWhere(report, ({ promoterId }) => promoterId);
  const promoters = groupsOf(sold, ({ order }) => [order.promoterId]).map((lines) => {
    const promoter = customers(report.world).find(lines[0].order.promoterId);
    const person = promoter && { name: nameOf(promoter), email: promoter.email };
    // The sales are split by ticket type within the promoter, and an unknown customer leaves out
    // just the name and email.
    return [lines[0].order.promoterId, { ...person, sales: soldTypesOf(report, lines) }];
  });
  return Object.fromEntries(promoters);
}

/**
 * Starts from the event's views and not from its orders, so a view that sold nothing is still
 * listed, with empty sales.
 */
export const viewSales = (report: Report) =>
  alternativeViews(report.world)
    .all(({ eventId }) => eventId === report.event.id)
    .map(({ id, displayName, referenceDescription }) => ({
      id,
      name: displayName,
      description: referenceDescription,
      sales: soldTypesOf(
        report,
        linesWhere(report, ({ viewId }) => viewId === id),
      ),
    }));
