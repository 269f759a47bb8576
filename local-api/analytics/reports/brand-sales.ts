/*
 * Answers a brand's sales summary, its repeat buyers and its sales curves. Each route first calls
 * readQuestion, which checks the user's rights and the analytics switch and gathers the events in
 * scope, the currency, the period and a `money` function that hides amounts from those who may not
 * see them. The summary is built from one row per event, each in that event's own currency, with
 * totals converted to the currency of the report. Rows mix two spans: orders within the period,
 * and all orders ever placed.
 */
import type { Context } from "hono";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { brandFor, may } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import {
  canConvert,
  convertIfKnown,
  grossOf,
  itemsOf,
  mainCurrencyOf,
  netOf,
  refundedOf,
  ticketCountOf,
} from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import { toApiDay } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { eventsInScope } from "../event-scope.ts";
import { needSalesAnalytics } from "../report-answers.ts";
import { capacityOf, curveOf, dayOf, daysBetween, eventsOfBrand, firstDayOf } from "./event-figures.ts";
import { firstOrdersByBuyer, moneyOf, netIn, statusOf, tally } from "./event-figures.ts";

/** A longer report goes by months. */
const MOST_DAYS = 400;

function readQuestion(c: Context) {
  const world: World = c.var.world;
  const brand = brandFor(c, "brand.sales");
  needSalesAnalytics(world, brand.id);
  // Without a currency in the query, the report converts to the brand's own.
  const { period = "all", status, currency = brand.currency } = c.req.query();
  const to = toApiDay(world.now());
  const from = firstDayOf(world, period);
  // Revenue is a right of its own. A user without it still gets the report, with null for each
  // amount that goes through `money`.
  const seesMoney = may(world, userOf(c, world), "brand.revenue", brand.id);
  return {
    world,
    brand,
    currency,
    seesMoney,
    money: moneyOf(currency, seesMoney),
    period: { key: period, from, to },
    events: eventsInScope(c, brand.id).filter((event) => !status || statusOf(world, event) === status),
    // Days are compared as text, which follows time because they are written year first. A null
    // `from` keeps every order.
    ordersOf: (event: EventRow) =>
      salesOf(world, event.id).orders.filter(({ placedAt }) => !from || dayOf(event, placedAt) >= from),
  };
}
type Question = ReturnType<typeof readQuestion>;

/**
 * Each order is converted from its own currency before adding, because the orders of one brand can
 * be in several.
 */
const sumIn = (orders: Order[], currency: string, amountOf: (order: Order) => number) =>
  sum(orders, (order) => convertIfKnown(amountOf(order), order.currency, currency));
const grossOfOrder = (order: Order) => sum(itemsOf(order), grossOf);
/**
 * Gives one decimal place: 1 of 3 is 333.3 per thousand, rounded to 333, so 33.3. A whole of 0
 * gives null instead of a division by zero.
 */
const percentOf = (part: number, whole: number) => (whole ? Math.round((1000 * part) / whole) / 10 : null);

/**
 * The rest parameter keeps the report's `currency` and `money` apart from the event's own, which
 * are declared under the same names below. Only net_revenue_converted uses the report's, which
 * makes it the figure to compare between rows.
 */
function rowOf({ world, ordersOf, seesMoney, ...report }: Question, event: EventRow) {
  // `orders` follows the period and feeds the tally and gross revenue. `all` ignores it and feeds
  // the all-time, seven-day and last-sale figures. Its last entry is taken as the latest sale, so
  // the ledger must list orders by time.
  const [orders, all] = [ordersOf(event), salesOf(world, event.id).orders];
  const currency = mainCurrencyOf(event);
  const money = moneyOf(currency, seesMoney);
  const [sold, capacity] = [sum(all, ticketCountOf), capacityOf(world, event)];
  // Seven times 24 hours back from this moment, not seven venue days.
  const weekAgo = world.now().getTime() - 7 * DAY;
  return {
    event_id: Number(event.id),
    name: event.displayName,
    start_date: event.startDate,
    end_date: event.endDate,
    venue: event.venue?.displayName ?? null,
    city: event.venue?.city ?? null,
    status: statusOf(world, event),
    currency,
    ...tally(orders, currency, money),
    gross_revenue: money(sumIn(orders, currency, grossOfOrder)),
    net_revenue_converted: tally(orders, report.currency, report.money).net_revenue,
    tickets_all_time: sold,
    tickets_7d: sum(all, (order) => (order.placedAt > weekAgo ? ticketCountOf(order) : 0)),
    capacity,
    sold_pct: percentOf(sold, capacity),
    last_sale_at: all.length ? new Date(all.at(-1)!.placedAt).toISOString() : null,
  };
}

/**
 * Only days or months with orders get a point, so a reader of the series must fill the gaps.
 */
function seriesOf({ events, ordersOf, currency, money, period }: Question) {
  const dated = events.flatMap((event) =>
    ordersOf(event).map((order) => ({ order, day: dayOf(event, order.placedAt) })),
  );
  // Starting from today means that without any orders the span is 0 days and the list of points is
  // simply empty.
  const first = dated.reduce((least, { day }) => (day < least ? day : least), period.to);
  // A span of exactly 400 days still goes by days; 401 goes by months.
  const bucket = daysBetween(first, period.to) > MOST_DAYS ? "month" : "day";
  // A month is keyed by its first day, so 2024-05-17 becomes 2024-05-01 and every point keeps a
  // full date.
  const groups = groupBy(dated, ({ day }) => (bucket === "month" ? `${day.slice(0, 7)}-01` : day));
  const points = [...groups.keys()].toSorted().map((date) => {
    const orders = groups.get(date)!.map(({ order }) => order);
    return { date, ...tally(orders, currency, money) };
  });
  return { bucket, points };
}

/**
 * Totals, currencies and series cover all events in scope. Search, sorting and paging touch only
 * the table of events.
 */
function summaryOf(question: Question, query: Record<string, string>) {
  const { world, events, ordersOf, currency, money, seesMoney, period } = question;
  const orders = events.flatMap(ordersOf);
  const rows = events.map((event) => rowOf(question, event));
  const counts = tally(orders, currency, money);
  const [sold, capacity] = [sum(rows, (row) => row.tickets_all_time), sum(rows, (row) => row.capacity)];
  const byCurrency = groupBy(orders, (order) => order.currency);

  const { sort = "start_date", order = "desc" } = query;
  // Rows show net revenue in different currencies, so sorting by it uses the converted figure. A
  // key that no row has compares as NaN, which leaves the order unchanged.
  const key = (sort === "net_revenue" ? "net_revenue_converted" : sort) as keyof (typeof rows)[number];
  const found = searchIn(rows, query, ({ name, venue, city }) => [name, venue, city]).toSorted(
    ({ [key]: a }, { [key]: b }) => {
      // Null ranks below any text: null against "Berlin" gives 0 - 1 = -1, and "Berlin" against
      // null compares with an empty text and ranks higher. Nulls therefore come first when rising
      // and last when falling.
      const rising =
        typeof a === "string" ? a.localeCompare(String(b ?? "")) : Number(a) - (typeof b === "string" ? 1 : Number(b));
      return order === "asc" ? rising : -rising;
    },
  );
  const { rows: shown, page, perPage, total } = pageOf(found, query, 25);
  const forTickets = sumIn(orders, currency, ({ tickets }) => sum(tickets, netOf));
  // The average price divides by tickets in convertible currencies only, so that others don't
  // swell the divisor. With none, the `&&` below yields 0 instead of dividing by it.
  const ticketsInRevenue = sum(orders, (order) => (canConvert(order.currency, currency) ? ticketCountOf(order) : 0));
  return {
    period,
    currency,
    currencies: [...byCurrency.keys()],
    rates_as_of: period.to,
    unconverted: [...byCurrency.keys()].filter((code) => !canConvert(code, currency)),
    computed_at: world.now().toISOString(),
    totals: {
      ...counts,
      events: rows.length,
      events_with_sales: rows.filter(({ tickets }) => tickets).length,
      events_on_sale: events.filter((one) => one.status === "published" && statusOf(world, one) === "upcoming").length,
      tickets_all_time: sold,
      gross_revenue: money(sumIn(orders, currency, grossOfOrder)),
      refunds: money(sumIn(orders, currency, refundedOf)),
      avg_ticket_price: money(ticketsInRevenue && forTickets / ticketsInRevenue),
      capacity,
      sold_pct: percentOf(sold, capacity),
    },
    revenue_by_currency: [...byCurrency].map(([code, some]) => ({
      currency: code,
      ...tally(some, code, moneyOf(code, seesMoney)),
    })),
    series: seriesOf(question),
    events: { rows: shown, pagination: { page, per_page: perPage, total, pages: Math.ceil(total / perPage) } },
  };
}

/** Somebody returns who had bought for another of the brand's events before. */
function repeatBuyersOf({ world, brand, events, ordersOf, currency, money, period }: Question) {
  // The history spans all of the brand's events and all time, so a first purchase outside the
  // chosen period or status still makes a buyer a returning one.
  const history = firstOrdersByBuyer(world, eventsOfBrand(world, brand.id));
  // Orders without tickets must go, since the history leaves them out and the lookups below assume
  // that each buyer is in it.
  const orders = events.flatMap(ordersOf).filter(ticketCountOf);
  // Compares with the event of the buyer's very first order. Someone who bought for A and then B
  // returns with the B order; a second order for A is no return.
  const isReturn = ({ customerId, eventId }: Order) => history.get(customerId)![0]!.eventId !== eventId;
  const buyersOf = (some: Order[]) => new Set(some.map(({ customerId }) => customerId));
  const eventCountOf = (buyer: string) => history.get(buyer)!.length;
  // A buyer with both kinds of order in scope counts as returning only, which is why new buyers
  // are found by subtraction.
  const [buyers, returning] = [buyersOf(orders), buyersOf(orders.filter(isReturn))];
  // The count depends on the buyer alone, so nobody lands in two groups. Six events fall under 4,
  // shown as "4+". Keys of one digit also sort rightly as text.
  const byCount = groupBy(orders, ({ customerId }) => Math.min(4, eventCountOf(customerId)));
  const byEvent = groupBy(orders, ({ eventId }) => eventId);
  return {
    period: period.key,
    currency,
    buyers: buyers.size,
    new_buyers: buyers.size - returning.size,
    returning_buyers: returning.size,
    events_counted: byEvent.size,
    repeat_rate: buyers.size ? returning.size / buyers.size : null,
    avg_events_per_buyer: buyers.size ? sum([...buyers], eventCountOf) / buyers.size : null,
    frequency: [...byCount.keys()].toSorted().map((count) => ({
      events: count < 4 ? String(count) : "4+",
      buyers: buyersOf(byCount.get(count)!).size,
      net_revenue: money(sum(byCount.get(count)!, (order) => netIn(order, currency))),
    })),
    top_returning_events: [...byEvent]
      .map(([id, some]) => ({
        event_id: Number(id),
        name: world.events.find(id)!.displayName,
        buyers: buyersOf(some).size,
        returning_buyers: buyersOf(some.filter(isReturn)).size,
      }))
      .filter((event) => event.returning_buyers)
      .toSorted((a, b) => b.returning_buyers - a.returning_buyers)
      .slice(0, 5),
  };
}

export function addBrandSalesRoutes({ app, world }: Api): void {
  const base = "/api/brands/:id/relationships";
  app.get(`${base}/sales-summary`, (c) =>
    c.json({ data: { sales_summary: summaryOf(readQuestion(c), c.req.query()) } }),
  );
  app.get(`${base}/repeat-buyers`, (c) => c.json({ data: { repeat_buyers: repeatBuyersOf(readQuestion(c)) } }));
  // curveOf reads the ledger itself, so the period in the query doesn't shorten these curves;
  // scope, status and currency do apply.
  app.get(`${base}/sales-curves`, (c) => {
    const { events, currency, money } = readQuestion(c);
    const curves = events.map((event) => ({
      event_id: Number(event.id),
      name: event.displayName,
      points: curveOf(world, event, currency, money),
    }));
    return c.json({ data: { sales_curves: { currency, curves } } });
  });
}
