/*
 * Answers one route with the ticket figures of a tour, as one row per ticket type or as one row
 * per day. The route first narrows the tour's events to those whose sales the user may see, and
 * both tables are built from that list alone. Money in the daily table needs a further right.
 * Ticket rows are searched and sorted before they are cut into pages, so the order holds across
 * pages.
 */
import { userOf, type Api } from "../api.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { may, tourFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { feeOf, grossOf, itemsOf, mainCurrencyOf, revenueOf } from "../sales/figures.ts";
import { ticketCountOf, toDecimal, venueTimeOf } from "../sales/figures.ts";
import { salesOf, soldOf } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { slotStartOf, soldNameOf, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Amounts become decimal numbers in the event's main currency, and the price is the face value
 * plus its fee. With 30 sold of 120, `percentageSold` is 25. An inventory of 0 or null is passed
 * on as it is, which avoids dividing by it.
 */
const ticketTypeRows = (world: World, event: EventRow, currency = mainCurrencyOf(event)) =>
  ticketTypes(world)
    .all(({ eventId }) => eventId === event.id)
    .map((type) => ({
      eventName: event.displayName,
      eventDate: slotStartOf(type) ?? event.startDate,
      venue: event.venue?.displayName ?? null,
      ticketName: soldNameOf(type),
      currency,
      ticketFaceValue: Number(toDecimal(type.faceValue, currency)),
      ticketPrice: Number(toDecimal(type.faceValue + feeOf(event, type.faceValue), currency)),
      ticketsSold: soldOf(world, type),
      maxInventory: type.maxInventory,
      percentageSold: type.maxInventory && (100 * soldOf(world, type)) / type.maxInventory,
    }));

/** One row a day, and a currency where money shows. Without a time zone an order's day is its venue's. */
function dailyRows(world: World, events: EventRow[], timezone: string | undefined, showsMoney: boolean) {
  const days = new Map<string, Order[]>();
  for (const event of events) {
    // An empty time zone counts as none, hence `||` and not `??`.
    const place = { ...event, timezone: timezone || event.timezone };
    for (const order of salesOf(world, event.id).orders) {
      // The key is the day, a space and the currency. Without money the currency part is empty, so
      // orders in different currencies fall into the same row.
      const key = `${venueTimeOf(place, order.placedAt).slice(0, 10)} ${showsMoney ? order.currency : ""}`;
      // `set` returns the map, so the `get` after it hands back the new list, ready for its first
      // order.
      (days.get(key) ?? days.set(key, []).get(key)!).push(order);
    }
  }
  // Sorts as text, by day first and then by currency.
  return [...days.keys()].toSorted().map((key) => {
    const [orderDate, currency = ""] = key.split(" ");
    const orders = days.get(key)!;
    const money = (amountOf: (order: Order) => number) =>
      showsMoney ? toDecimal(sum(orders, amountOf), currency) : null;
    return {
      orderDate,
      currency,
      group_num_sales: sum(orders, ticketCountOf),
      revenue: money(revenueOf),
      grossRevenue: money((order) => sum(itemsOf(order), grossOf)),
    };
  });
}

export function addTourPerformanceRoutes({ app, world }: Api): void {
  app.get("/api/tours/:id/tickets/performance", (c) => {
    const { eventIds } = tourFor(c, "tour.performance");
    const user = userOf(c, world);
    const query = c.req.query();
    const events = world.events.all(({ id }) => eventIds.includes(id) && may(world, user, "event.allSales", id));
    if (query.section === "daily_sales") {
      // A single event whose revenue is closed to the user hides the money of the whole table,
      // since a partial sum would look like the total.
      const showsMoney = events.every(({ id }) => may(world, user, "event.revenue", id));
      return c.json(paged.meta(pageOf(dailyRows(world, events, query["filters[timezone]"], showsMoney), query)));
    }
    const all = events.flatMap((event) => ticketTypeRows(world, event));
    const rows = searchIn(all, { search: query["filters[search]"] }, (row) => [row.eventName, row.ticketName]);
    // The key isn't checked against the columns. An unknown one compares empty texts, which leaves
    // the order as it was.
    const key = (query.sort || "eventDate") as keyof (typeof rows)[number];
    const sign = query.order === "desc" ? -1 : 1;
    // Numbers are subtracted and the rest is compared as text. A null counts as empty text and so
    // comes first when ascending.
    const compare = (a: unknown, b: unknown) =>
      typeof a === "number" ? a - Number(b) : `${(a ?? "") as string}`.localeCompare((b ?? "") as string);
    return c.json(
      paged.meta(
        pageOf(
          rows.toSorted((a, b) => sign * compare(a[key], b[key])),
          query,
        ),
      ),
    );
  });
}
