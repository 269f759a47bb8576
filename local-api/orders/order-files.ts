/*
 * Turns an event's orders into files: ticket PDFs, wrapped as base64 in JSON, a filtered CSV of
 * tickets, and lists that are handed to the export queue. Tables are arrays of cells with the
 * headings as their first row, so columns match by position alone. The filtered CSV and the
 * buyers' list both start with the cells of cellsOf, under HEADINGS. The routes check the right to
 * the event, collect rows or tickets from its sales, and leave the orders unchanged.
 */
import { readAttributes, Refusal } from "../answers.ts";
import { rsvpList } from "../analytics/sign-ups.ts";
import { userOf, type Api } from "../api.ts";
import { csvFile, sendFile } from "../files.ts";
import { queueExport } from "../kernel/export-tasks.ts";
import { eventFor } from "../rights.ts";
import { customers } from "../sales/customers.ts";
import { isGood, isLive, toDecimal, venueTimeOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Item, Order } from "../sales/records.ts";
import { addOns, fullAddOnNameOf, soldNameOf, ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { addOnNameOf, promotionNameOf, ticketNameOf, visitCountsOf } from "./order-forms.ts";
import { orderFor } from "./orders.ts";
import { drawTickets } from "./ticket-pdf.ts";

interface Filter {
  type: string;
  value: string;
  /**
   * Read for the "referrers" type alone, which compares ids; the others compare value.
   */
  itemId?: string | null;
  isNot?: boolean;
  /**
   * Only an explicit false starts a new alternative. A missing value joins the filter to the one
   * before.
   */
  isAnd?: boolean;
}

const HEADINGS = [
  "Order ID",
  "Ticket ID",
  "Date",
  "Type",
  "Status",
  "First Name",
  "Last Name",
  "Email",
  "Phone",
  "Currency",
  "Price",
  "Seat",
];

/**
 * The cells follow HEADINGS one for one, so a new column must be added at the same place in both.
 * The price is what remains after the discount.
 */
function cellsOf(event: EventRow, { id, placedAt, currency }: Order, item: Item, name: string): unknown[] {
  const { firstName, lastName, email, phone } = item.holder;
  const price = toDecimal(item.price - item.discount, currency);
  return [
    id,
    item.id,
    venueTimeOf(event, placedAt),
    name,
    item.status,
    firstName,
    lastName,
    email,
    phone,
    currency,
    price,
    item.seatName,
  ];
}

/**
 * Filters form groups: within a group all must hold, and one matching group is enough.
 */
function filteredTickets(world: World, event: EventRow, filters: Filter[]): unknown[][] {
  const visits = visitCountsOf(world, event, salesOf(world, event.id).orders);
  // Starting with one empty group makes an empty filter list match every ticket, since every() is
  // true for an empty array.
  const alternatives: Filter[][] = [[]];
  for (const [at, filter] of filters.entries()) {
    // A, B with isAnd true, and C with isAnd false become [[A, B], [C]], that is, A and B, or C.
    // The first filter's isAnd is ignored, as it would otherwise leave an empty group in front
    // that matches everything.
    if (at && filter.isAnd === false) alternatives.push([]);
    alternatives.at(-1)!.push(filter);
  }
  return salesOf(world, event.id).orders.flatMap((order) =>
    order.tickets.flatMap((ticket) => {
      // Each fact is a list, because an order can have several add-ons. Only ticketType belongs to
      // the ticket; the others belong to the order and so give the same answer for all its
      // tickets.
      const facts: Record<string, unknown[] | undefined> = {
        ticketType: [ticketTypes(world).find(ticket.typeId)?.displayName],
        addOn: order.addOns.map((item) => addOnNameOf(world, item)),
        promotion: [promotionNameOf(world, order)],
        discountCode: [order.promoCode],
        referrers: [order.referrerId],
        statuses: [order.status],
        paymentMethodDisplayType: [order.paymentMethod],
        customerType: [visits(order.customerId) > 1 ? "returning" : "new"],
      };
      const holds = ({ type, value, itemId, isNot }: Filter) => {
        if (!facts[type]) throw new Refusal(422, `Orders can't be filtered by "${type}"`);
        // Comparing with !!isNot turns the result round when it is set: a value that is found
        // gives true normally and false with isNot.
        return facts[type].includes(type === "referrers" ? itemId : value) !== !!isNot;
      };
      return alternatives.some((all) => all.every(holds))
        ? [cellsOf(event, order, ticket, ticketNameOf(world, ticket))]
        : [];
    }),
  );
}

interface ListRequest {
  list?: string;
  layout?: string;
  include_add_ons?: boolean;
}

/**
 * Has two layouts: one row per ticket or add-on, or, for "columns", one row per ticket with
 * answers and add-on counts beside it.
 */
function buyersList(world: World, event: EventRow, { layout, include_add_ons }: ListRequest): unknown[][] {
  const { orders } = salesOf(world, event.id);
  // Yields nothing unless add-ons were asked for, so the code below needs no further test of the
  // option.
  const addOnsOf = (order: Order) => (include_add_ons ? order.addOns.filter(isLive) : []);
  const nameOf = (item: Item) => fullAddOnNameOf(world, addOns(world).find(item.typeId));
  const rowOf = (order: Order, item: Item) =>
    cellsOf(event, order, item, order.tickets.includes(item) ? ticketNameOf(world, item) : nameOf(item));
  if (layout !== "columns") {
    const rows = orders.flatMap((order) =>
      [...order.tickets.filter(isLive), ...addOnsOf(order)].map((item) => rowOf(order, item)),
    );
    return [HEADINGS, ...rows];
  }
  const names = [...new Set(orders.flatMap(addOnsOf).map(nameOf))];
  // If order and ticket answer the same question, the ticket's answer wins.
  const answersOf = (order: Order, ticket: Item) => ({ ...order.answers, ...ticket.answers });
  // Collected over all orders first, so each row has the same columns even where a question went
  // unanswered.
  const questions = [
    ...new Set(orders.flatMap((order) => order.tickets.flatMap((ticket) => Object.keys(answersOf(order, ticket))))),
  ];
  const rows = orders.flatMap((order) => {
    const tickets = order.tickets.filter(isLive);
    // Who gave the ticket back may keep the T-shirt.
    const lines = tickets.length ? tickets : addOnsOf(order).slice(0, 1);
    return lines.map((ticket) => {
      // What belongs to no ticket counts with the order's first.
      const own = addOnsOf(order).filter(
        (item) => (lines.find(({ id }) => id === item.ticketId) ?? lines[0]) === ticket,
      );
      // Counts one add-on name per column: two items named "T-shirt" and none named "Poster" give
      // 2 and 0.
      const counts = names.map((name) => own.filter((item) => nameOf(item) === name).length);
      const answers = questions.map((question) => answersOf(order, ticket)[question]);
      // This order must match the headings returned at the end.
      return [...rowOf(order, ticket), ...answers, ticket.tags?.join(", "), ticket.note, ...counts];
    });
  });
  return [[...HEADINGS, ...questions, "Tags", "Notes", ...names], ...rows];
}

function waitingList(world: World, event: EventRow): unknown[][] {
  const rows = salesOf(world, event.id).waitingList.map(({ at, customerId, typeId, quantity }) => {
    // Relies on each entry's customer still being in the table; a missing one would make the whole
    // list fail.
    const { firstName, lastName, email } = customers(world).find(customerId)!;
    return [venueTimeOf(event, at), firstName, lastName, email, soldNameOf(ticketTypes(world).find(typeId)), quantity];
  });
  return [["Date", "First Name", "Last Name", "Email", "Type", "Quantity"], ...rows];
}

/** The rows of each list that an event exports, the headings first. */
const LISTS = new Map([
  ["tickets", buyersList],
  ["waiting_list", waitingList],
  ["rsvp", rsvpList],
]);

export function addOrderFileRoutes({ app, world }: Api): void {
  // Without tickets nothing is drawn, and the answer simply lacks both file fields.
  const printed = async (event: EventRow, tickets: Item[], ticketsFile: string) =>
    tickets.length
      ? { ticketsFile, ticketsData: Buffer.from(await drawTickets(world, event, tickets)).toString("base64") }
      : {};

  app.get("/api/event/:eventId/order/:orderId/download-pos-order", async (c) => {
    const { event, order } = orderFor(c, "event.orders");
    return c.json(await printed(event, order.tickets.filter(isGood), `order_${order.id}.pdf`));
  });

  app.get("/api/event/:eventId/ticket-type/:typeId/download-pos-tickets", async (c) => {
    const event = eventFor(c, "event.manage");
    const type = ticketTypeOf(world, event, c.req.param("typeId"));
    // A missing, zero or unreadable bulk_size becomes 50, which also keeps the division below from
    // dividing by zero.
    const [offset, size] = [Number(c.req.query("offset")) || 0, Number(c.req.query("bulk_size")) || 50];
    const all = salesOf(world, event.id).orders.flatMap(({ tickets }) =>
      tickets.filter((ticket) => ticket.typeId === type.id && isGood(ticket)),
    );
    const batch = all.slice(offset, offset + size);
    // With 120 tickets, an offset of 100 and a size of 50, the file is numbered 101-120, there are
    // 3 batches, and hasNextOffset is false because 150 is past the end.
    return c.json({
      ...(await printed(event, batch, `tickets_${type.id}_${offset + 1}-${offset + batch.length}.pdf`)),
      totalBatches: Math.ceil(all.length / size),
      hasNextOffset: offset + size < all.length,
      nextOffset: offset + size,
    });
  });

  app.get("/api/event/:eventId/tickets/export", (c) => {
    const event = eventFor(c, "event.manage");
    const rows = filteredTickets(world, event, JSON.parse(c.req.query("filters") ?? "[]") as Filter[]);
    return sendFile(c, csvFile(`tickets_${event.id}.csv`, [HEADINGS, ...rows]));
  });

  app.post("/api/event/:eventId/list-exports", async (c) => {
    const event = eventFor(c, "event.manage");
    const sent = await readAttributes<ListRequest>(c);
    const rowsOf = LISTS.get(sent.list ?? "");
    if (!rowsOf) throw new Refusal(400, "This event has no such list");
    // The file is built in full during the request, so the queued task carries the sales as they
    // were at that moment.
    const file = csvFile(`${sent.list}_${event.id}.csv`, rowsOf(world, event, sent));
    const task = { userId: userOf(c, world).id, type: "event_list_export", summary: { ...sent, event_id: event.id } };
    return c.json({ data: { task_id: queueExport(world, { ...task, file }) } }, 202);
  });
}
