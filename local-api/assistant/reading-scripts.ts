// Answers that only read. Every figure is the ledger's.
import { html } from "hono/html";
import { groupBy } from "../../src/kit/values/group-by.ts";
import { nameOf } from "../names.ts";
import { may } from "../rights.ts";
import { customers } from "../sales/customers.ts";
import {
  mainCurrencyOf,
  priceOf,
  revenueOf,
  ticketCountOf,
  toMoneyText,
  totalsOf,
  venueTimeOf,
} from "../sales/figures.ts";
import { addOnsSoldOf, ordersOfBrand, salesOf, soldOf } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { addOns, addOnStockOf, isCancelled, stockOf, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow } from "../world.ts";
import { askFor, say, serverTool, type Repertoire, type Scene, type Steps } from "./assistant-scripts.ts";
import { aboutBrand, aboutEvent, eventsOf, isOver, linkTo, tableOf } from "./subjects.ts";

/**
 * Groups thousands the British way whatever the server's locale, so 12345 reads "12,345".
 */
const figure = (value: number): string => value.toLocaleString("en-GB");
const ordersOf = ({ world }: Scene, event: EventRow) => salesOf(world, event.id).orders;
const typesOf = ({ world }: Scene, event: EventRow) => ticketTypes(world).all(({ eventId }) => eventId === event.id);
/**
 * toSorted works on a copy, so the array that came from the ledger keeps its order. The latest
 * placedAt comes first, and a count above the length simply gives all the orders.
 */
const newest = (orders: Order[], count: number) => orders.toSorted((a, b) => b.placedAt - a.placedAt).slice(0, count);
/**
 * The first ten characters are the date part, so "2030-05-01T19:00" becomes "2030-05-01". The ||
 * also turns an empty date into the dash, which ?? would let through.
 */
const dayOf = ({ startDate }: EventRow): string => startDate?.slice(0, 10) || "—";

/** Each figure only for those whose role shows it. */
function salesFigures(scene: Scene, event: EventRow): [tickets: string, revenue: string] {
  // Both figures are in the event's main currency. The dash is more than a placeholder: summarise
  // compares with it to decide which lines to leave out, so the two must change together.
  const currency = mainCurrencyOf(event);
  const { tickets, revenue } = totalsOf(ordersOf(scene, event), currency);
  return [
    may(scene.world, scene.user, "event.salesCounts", event.id) ? figure(tickets) : "—",
    may(scene.world, scene.user, "event.revenue", event.id) ? toMoneyText(revenue, currency) : "—",
  ];
}

/**
 * The rows are worked out by the caller before this starts, so the tool step only shows a name and
 * a count and fetches nothing. The opening is said even when there are no rows, with a sentence in
 * place of a table.
 */
function* list(tool: string, opening: string, head: string[], rows: unknown[][]): Steps {
  yield* serverTool(tool, {}, () => ({ summary: `${rows.length} found` }));
  yield* say(rows.length ? `${opening}\n\n${tableOf(head, rows)}` : `${opening}\n\nI found none.`);
}

/**
 * Hands back the steps of list without running them, so a caller has to return them or pass them
 * on with yield*. Each order links to its own page under its event, and its total is in the
 * order's own currency, not the event's.
 */
const listOrders = (opening: string, orders: Order[]) =>
  list(
    "list_orders",
    opening,
    ["Order", "Buyer", "Tickets", "Total"],
    orders.map((order) => [
      `[${order.id}](/event/${order.eventId}/orders/all/${order.id})`,
      nameOf(order.billing),
      ticketCountOf(order),
      toMoneyText(revenueOf(order), order.currency),
    ]),
  );

/**
 * The right to see figures is tested event by event, so one table can hold numbers in one row and
 * dashes in the next.
 */
const listEvents = (scene: Scene, opening: string, events: EventRow[]) =>
  list(
    "list_events",
    opening,
    ["Event", "Date", "Sold", "Revenue"],
    events.map((event) => [linkTo(event), dayOf(event), ...salesFigures(scene, event)]),
  );

/**
 * Asks for the search words first and only then filters the orders it was given. It serves both an
 * event and a brand: the caller picks the orders and the owner's name or link for the heading.
 */
function* findOrders(owner: string, orders: Order[]): Steps {
  const sought = (yield* askFor(
    "Who or what should I search for?",
    "A name, an email address or an order number.",
  )).toLowerCase();
  // Every text includes the empty string, so going on without words would match all the orders.
  if (!sought) return yield* say("Tell me when you have a name or a number.");
  // Number, buyer's name and email are joined into one lower-case text, so any part of them
  // matches: "120" finds order 1204 as well as order 120.
  const found = orders.filter(({ id, billing }) =>
    `${id} ${nameOf(billing)} ${billing.email}`.toLowerCase().includes(sought),
  );
  // The heading counts all the matches while the table stops at the ten newest: 37 matches give
  // "37" above ten rows.
  yield* listOrders(`Orders of ${owner} that match: **${found.length}**`, newest(found, 10));
}

/**
 * Needs only the right to view the event, so the figures are held back one by one inside instead
 * of refusing the whole answer.
 */
function* summarise(scene: Scene, event: EventRow): Steps {
  const [tickets, revenue] = salesFigures(scene, event);
  // Counts tickets, not orders: an order of three tickets with two checked in adds two.
  const admitted = ordersOf(scene, event).flatMap((order) =>
    order.tickets.filter(({ status }) => status === "checked in"),
  );
  yield* serverTool("get_event_summary", { event_id: Number(event.id) }, () => ({ summary: event.displayName }));
  // A cancellation overrides whatever status the event row still carries.
  const status = isCancelled(event) ? "cancelled" : event.status;
  const lines = [`Date: ${dayOf(event)}`, `Venue: ${event.venue?.displayName || "—"}`, `Status: ${status}`];
  // The number checked in would give away sales too, so it hangs on the same right as the ticket
  // count.
  if (tickets !== "—") lines.push(`Tickets sold in all: **${tickets}**`, `Checked in: **${figure(admitted.length)}**`);
  if (revenue !== "—") lines.push(`Revenue in all: **${revenue}**`);
  // Cancelled is tested before over, so a cancelled event in the past is still called cancelled.
  const state = isCancelled(event) ? "cancelled" : isOver(scene, event) ? "over" : "still to come";
  yield* say(`${linkTo(event)} is ${state}.\n\n- ${lines.join("\n- ")}`);
}

function* drawSales(scene: Scene, event: EventRow): Steps {
  // Days are those of the venue's clock, so a sale near midnight lands on the date it had there.
  // The date text puts the year first, which lets a plain text comparison sort by time. A day
  // without orders gets no entry and so no bar.
  const data = groupBy(ordersOf(scene, event), ({ placedAt }) => venueTimeOf(event, placedAt).slice(0, 10))
    .map(([date, orders]) => ({ date, tickets: totalsOf(orders, "GBP").tickets }))
    .toSorted((one, other) => one.date.localeCompare(other.date));
  if (!data.length) return yield* say(`${linkTo(event)} has sold nothing yet.`);
  // The key names here and in the series must equal the field names of each data entry, date and
  // tickets.
  const axes = { x_axis: { key: "date", label: "Day", format: "date" }, y_axis: { format: "number" } };
  const series = [{ key: "tickets", name: "Tickets" }];
  const chart = { type: "bar", title: "Tickets sold by day", subtitle: event.displayName, ...axes, series, data };
  // The first figure is the ticket count. It can't be a dash here, because the script is only
  // reached through aboutEvent with the right event.salesCounts.
  const summary = `${salesFigures(scene, event)[0]} tickets in all`;
  yield* serverTool("render_chart", { title: chart.title }, () => ({ summary, chart }));
  yield* say(`Here is how ${linkTo(event)} has sold.`);
}

function* drawEventsByBrand(scene: Scene): Steps {
  const events = eventsOf(scene);
  // Goes through all the brands but counts only events that eventsOf lets the user see. On a
  // brand's page that list is already narrowed, so the other brands come to 0.
  const data = scene.world.brands.all().map(({ id, displayName }) => ({
    name: displayName,
    value: events.filter(({ ownerId }) => ownerId === id).length,
  }));
  // A zero is falsy, so brands without a visible event drop out, and with them the names of brands
  // in which the user sees nothing.
  const chart = { type: "donut", title: "Events by brand", data: data.filter(({ value }) => value) };
  yield* serverTool("render_chart", { title: chart.title }, () => ({ summary: chart.title, chart }));
  yield* say("Here is how your events are spread.");
}

function* writeReport(scene: Scene): Steps {
  // The html template escapes plain strings and keeps nested templates as markup, so an event name
  // with a "<" in it shows as text inside its cell.
  const rows = eventsOf(scene).map(
    (event) =>
      html`<tr>
        ${[event.displayName, dayOf(event), ...salesFigures(scene, event)].map((cell) => html`<td>${cell}</td>`)}
      </tr>`,
  );
  // The styles travel inside the page, so the report needs no other stylesheet.
  const page = html`<style>
      body {
        font: 14px system-ui;
      }
      table {
        width: 100%;
      }
      th,
      td {
        padding: 6px;
        text-align: left;
      }
    </style>
    <h1>Sales report</h1>
    <table>
      <tr>
        <th>Event</th>
        <th>Date</th>
        <th>Sold</th>
        <th>Revenue</th>
      </tr>
      ${rows}
    </table>`;
  // String() takes the plain text out of the template's result. The variable's name doubles as the
  // field name in the tool's result below, so renaming it changes what the client receives.
  const html_artifact = { title: "Sales report", html: String(page) };
  yield* serverTool("render_html", { title: html_artifact.title }, () => ({
    summary: `${rows.length} events`,
    html_artifact,
  }));
  yield* say("Your report is ready.");
}

function* checkReadiness(scene: Scene, event: EventRow): Steps {
  // The keys are the labels shown in the table, in this order. A cancelled event fails the first
  // check just as a draft does.
  const checks = {
    "Details saved": !event.flagDraft && !event.flagCancelled,
    "A ticket type": typesOf(scene, event).length > 0,
    "A venue": !!event.venue?.displayName,
    "An image": !!event.imageURL,
  };
  const rows = Object.entries(checks).map(([name, isMet]) => [name, isMet ? "Yes" : "**Missing**"]);
  // Looks the check up by its label, so a new wording has to be changed in both places. Only this
  // check sways the verdict; the other three are shown for information.
  const verdict = checks["Details saved"] ? "can be published" : "can't be published yet";
  // An event that is published already says so, whatever the checks found.
  const opening = `${linkTo(event)} ${event.status === "published" ? "is published already" : verdict}.`;
  yield* list("get_event", opening, ["Check", "Done"], rows);
}

function* listTicketTypes(scene: Scene, event: EventRow): Steps {
  const currency = mainCurrencyOf(event);
  // Each row joins three sources: the price in the main currency, the ledger's count of sales and
  // the inventory's stock.
  const rows = typesOf(scene, event).map((type) => [
    type.displayName,
    toMoneyText(priceOf(type, currency), currency),
    figure(soldOf(scene.world, type)),
    figure(stockOf(scene.world, type)),
  ]);
  yield* list(
    "list_ticket_types",
    `The ticket types of ${linkTo(event, "tickets")}:`,
    ["Ticket type", "Price", "Sold", "Left"],
    rows,
  );
}

function* listAddOns({ world }: Scene, event: EventRow): Steps {
  // The ?? puts "No limit" only where the stock is null or undefined; a stock of 0 stays 0 and
  // reads as sold out.
  const rows = addOns(world)
    .all(({ eventId }) => eventId === event.id)
    .map((row) => [
      row.name,
      toMoneyText(row.faceValue, mainCurrencyOf(event)),
      addOnsSoldOf(world, row),
      addOnStockOf(world, row) ?? "No limit",
    ]);
  yield* list("list_add_ons", `The add-ons of ${linkTo(event, "tickets")}:`, ["Add-on", "Price", "Sold", "Left"], rows);
}

/**
 * The scene goes unused but keeps the signature that aboutEvent calls. Refunds count as on unless
 * the flag is exactly false, so an unset flag reads "On"; likewise any fee type but "absorbed"
 * means that buyers pay.
 */
const listSettings = (_: Scene, event: EventRow) =>
  list(
    "get_event",
    `The settings of ${linkTo(event, "settings")}:`,
    ["Setting", "Value"],
    [
      ["Currency", mainCurrencyOf(event)],
      ["Time zone", event.timezone],
      ["Booking fee", event.bookingFeeType === "absorbed" ? "You pay it" : "Buyers pay it"],
      ["Refunds", event.flagRefunds === false ? "Off" : "On"],
    ],
  );

/**
 * No generator itself: the counting runs when it is called, and asAllowed calls it only after the
 * right has been checked.
 */
function summariseOrders(scene: Scene, event: EventRow): Steps {
  const orders = ordersOf(scene, event);
  // Each group is a status with its orders, of which only the length is taken.
  const rows = groupBy(orders, ({ status }) => status).map(([status, { length }]) => [status, figure(length)]);
  return list(
    "list_orders",
    `${linkTo(event, "orders")} has **${figure(orders.length)}** orders.`,
    ["Status", "Orders"],
    rows,
  );
}

function listCities(scene: Scene, event: EventRow): Steps {
  // A ticket count of 0 is falsy, so orders without tickets are left out.
  const valid = ordersOf(scene, event).filter(ticketCountOf);
  // Counts orders, not people: a buyer with three orders adds three to the city. A missing
  // customer, place or city falls under "Unknown", which competes for the five rows like any city.
  const rows = groupBy(valid, ({ customerId }) => customers(scene.world).find(customerId)?.place?.city ?? "Unknown")
    .map(([city, orders]) => [city, orders.length] as [string, number])
    .toSorted(([, one], [, other]) => other - one);
  return list(
    "get_event_geography",
    `Where the buyers of ${linkTo(event)} live:`,
    ["City", "Orders"],
    rows.slice(0, 5),
  );
}

const listTopCustomers = aboutBrand("brand.customers", ({ world }, { id, displayName, currency }) => {
  // Sorting and cutting to five work on the numeric revenue, and only then is it turned into text;
  // as text, 900 would rank above 1,000. A customer's name comes from the first order in the
  // group, which exists because a group is only formed by an order.
  const rows = groupBy(ordersOfBrand(world, id), ({ customerId }) => customerId)
    .map(([, orders]) => ({ name: nameOf(orders[0]!.billing), ...totalsOf(orders, currency) }))
    .toSorted((one, other) => other.revenue - one.revenue)
    .slice(0, 5)
    .map(({ name, tickets, revenue }) => [name, tickets, toMoneyText(revenue, currency)]);
  return list(
    "list_customers",
    `These [customers](/brand/${id}/customers) of ${displayName} have spent the most:`,
    ["Customer", "Tickets", "Spent"],
    rows,
  );
});

const analyseBrand = aboutBrand("brand.sales", function* (scene, brand) {
  yield { event: "thinking", data: { text: "Each event's sales come first, then how they compare." } };
  yield { event: "async_dispatch", data: { mode: "sub_agents", count: 2 } };
  // eventsOf narrows to a brand only when the page names one. aboutBrand may have found this brand
  // by the page's event or by the user's rights, so the filter is needed here as well.
  const events = eventsOf(scene).filter(({ ownerId }) => ownerId === brand.id);
  const { tickets } = totalsOf(ordersOfBrand(scene.world, brand.id), brand.currency);
  // Sent before the table, and only once however many events are still to come.
  if (events.some((event) => !isOver(scene, event)))
    yield { event: "warning", data: { message: "Some events are still to come, so their figures will change." } };
  yield* listEvents(scene, `${brand.displayName} has sold **${figure(tickets)}** tickets.`, events);
});

function* adviseOnPrices(scene: Scene, event: EventRow): Steps {
  yield* listTicketTypes(scene, event);
  yield { event: "advisory", data: { level: "material", topic: "pricing" } };
  // Follows the table in the same answer, so the blank line at the start is needed for the heading
  // to be read as one.
  yield* say(
    "\n\n## My advice\nRaise a price only where little is left.\n\n## Before you do\nTell your buyers a few days ahead.",
  );
}

/**
 * The order decides: scriptFor takes the first pattern that matches, so narrow ones stand above
 * broad ones. "Show a sales chart" must meet its own entry before the one for any chart, and
 * "recent orders" must come before plain "orders". The pattern for a single recent order doesn't
 * catch the plural, since no word ends between "order" and "s".
 */
export const readingScripts: Repertoire = [
  [/\bbrand'?s? sales\b|\bsales of brand\b/i, analyseBrand],
  [/\bsales chart\b|\bchart of\b.*\bsales\b/i, aboutEvent("event.salesCounts", drawSales)],
  [/\b(geograph\w*|location|cities)\b/i, aboutEvent("event.audience", listCities)],
  [/\bchart\b/i, drawEventsByBrand],
  [/\breport\b/i, writeReport],
  [/\bready to publish\b/i, aboutEvent("event.view", checkReadiness, "ask")],
  [/\b(advice|advise|should I)\b/i, aboutEvent("event.salesCounts", adviseOnPrices)],
  [
    /\bfind an order\b/i,
    aboutEvent("event.orders", (scene, event) => findOrders(linkTo(event), ordersOf(scene, event))),
  ],
  [
    /\bfind a customer\b/i,
    aboutBrand("brand.customers", ({ world }, { id, displayName }) =>
      findOrders(displayName, ordersOfBrand(world, id)),
    ),
  ],
  [/\b(top|best) customers\b/i, listTopCustomers],
  [
    /\b(recent|latest|last) order\b/i,
    aboutBrand("brand.customers", ({ world }, { id, displayName }) =>
      listOrders(`The latest order of ${displayName}:`, newest(ordersOfBrand(world, id), 1)),
    ),
  ],
  [
    /\b(recent|latest) orders\b/i,
    aboutEvent("event.orders", (scene, event) =>
      listOrders(`The latest orders of ${linkTo(event)}:`, newest(ordersOf(scene, event), 5)),
    ),
  ],
  [/\borders\b/i, aboutEvent("event.orders", summariseOrders)],
  [/\bhow did\b|\b(recent|last) event\b/i, aboutEvent("event.view", summarise, "last")],
  [/\b(ticket types|prices|stock)\b/i, aboutEvent("event.salesCounts", listTicketTypes)],
  [/\b(analyse|stats)\b/i, analyseBrand],
  [/\badd-ons\b/i, aboutEvent("event.salesCounts", listAddOns)],
  [/\bsettings\b/i, aboutEvent("event.manage", listSettings)],
  [/\b(summari[sz]e|sold|selling|sales)\b/i, aboutEvent("event.view", summarise)],
  [
    /\b(coming up|upcoming)\b/i,
    (scene) =>
      listEvents(
        scene,
        "Coming up:",
        eventsOf(scene).filter((event) => !isOver(scene, event) && !isCancelled(event)),
      ),
  ],
];
