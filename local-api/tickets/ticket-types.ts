/*
 * Serves an event's ticket types, tables and time slots, and creates, changes and deletes them.
 * Creating and updating both go through `withChanges`, which works out the complete next row and
 * throws before anything is stored. Answers are built by `ticketResource`, which shows stock
 * figures only as far as the user's rights allow. A slot belongs to a group by name, so an update
 * also settles the group's id and then moves over what referred to the former group.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import type { TicketAttributes, TicketHold, TicketKind } from "../../src/tickets/ticket-type.ts";
import { readAttributes, Refusal, refuseFields, toResource, type Resource } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor, type Right } from "../rights.ts";
import { feeOf } from "../sales/figures.ts";
import { soldOf } from "../sales/ledger.ts";
import type { EventRow, World } from "../world.ts";
import { countProblem, isCount, nameProblem, pricesProblem } from "./checks.ts";
import {
  heldOf,
  holdsOf,
  nextSortOrder,
  quantityInCarts,
  realStockOf,
  removeTicketType,
  sellingEventFor,
  stockOf,
  ticketTypeOf,
  ticketTypes,
  type TicketTypeRow,
} from "./inventory.ts";
import { seatMaps } from "./seat-maps.ts";
import { followSlot, slotGroupIdOf } from "./slot-groups.ts";

/** The whole inventory would tell what is sold; those who hand tickets out or move them learn only what is left. */
function figuresOf(c: Context, row: TicketTypeRow) {
  const { world } = c.var;
  const has = (right: Right) => may(world, userFor(c, "signedIn"), right, row.eventId);
  const left = { stock: stockOf(world, row), realStock: realStockOf(world, row), ticketHolds: holdsOf(world, row) };
  // With sales counts, `maxInventory` next to the stock reveals what is sold, so only that right
  // adds it. Without any of the three rights the resource carries no figures at all.
  if (has("event.salesCounts")) return { ...left, maxInventory: row.maxInventory };
  return has("event.guests") || has("event.orders") ? left : {};
}

function ticketResource(c: Context, event: EventRow, row: TicketTypeRow): Resource {
  // Inventory and holds are taken out of the settings here, so that they can only come back
  // through `figuresOf`. Spreading the row whole would show them to everyone who may view the
  // event.
  const { eventId, kind, maxInventory: _, ticketHolds: _holds, ...settings } = row;
  const fee = feeOf(event, row.faceValue);
  const parts = [
    { label: "Face value", amount: row.faceValue },
    { label: "Booking fee", amount: fee },
  ];
  // Price is what the buyer pays: a face value of 2400 with a fee of 100 gives 2500. The breakdown
  // is empty when there is no fee.
  const attributes = {
    ...settings,
    currency: event.currency?.currency,
    price: row.faceValue + fee,
    cost: row.faceValue,
    feeBreakdown: fee ? parts : [],
    ...figuresOf(c, row),
    ...(row.slotGroupName && { slotStartDate: row.checkInStart, slotEndDate: row.checkInEnd }),
  };
  return toResource(kind, attributes, { event: { data: { type: "event", id: eventId } } });
}

/**
 * Without a `kind`, tables and tickets come back together. The sorting makes a new array, so the
 * table's own order isn't touched.
 */
export const typesOfEvent = (world: World, eventId: string, kind?: TicketKind): TicketTypeRow[] =>
  ticketTypes(world)
    .all((row) => row.eventId === eventId && (!kind || row.kind === kind))
    .toSorted((a, b) => a.sortOrder - b.sortOrder);

/**
 * Stored holds stay as they are or go, which puts what isn't sold of them on sale; one that has an invoice can't go. A
 * new one takes the place of one of its name that goes, and sells its quantity to those who were invited to that one.
 */
function changedHolds(stored: TicketHold[], sent: TicketHold[]): TicketHold[] {
  // Holds are matched by id alone, so any stored hold whose id isn't sent counts as removed.
  const gone = stored.filter((hold) => !sent.some(({ id }) => id === hold.id));
  if (gone.some(({ bulkInvoiceId }) => bulkInvoiceId))
    throw new Refusal(422, "A hold that has an invoice can't be removed");
  if (sent.some(({ quantity }) => !isCount(quantity, 1)))
    throw new Refusal(422, "A hold needs a quantity of at least 1");
  // A hold with a known id is returned as stored, whatever quantity or description was sent with
  // it. If a removed hold had 5 sales and a new one of its name asks for 10, the new one takes
  // over its id with a quantity of 15. The splice makes sure that two new holds of one name can't
  // both take over the same former hold.
  return sent.map(({ id, description, quantity }) => {
    const kept = stored.find((hold) => hold.id === id);
    if (kept) return kept;
    const place = gone.findIndex((hold) => hold.description === description);
    const [former] = place < 0 ? [] : gone.splice(place, 1);
    return { id: former?.id ?? randomUUID(), description, quantity: quantity + (former?.sales ?? 0), sales: 0 };
  });
}

/**
 * The empty id marks a type that isn't stored yet. `withChanges` reads it to demand a quantity and
 * to leave the price open.
 */
const blankType = (world: World, event: EventRow, kind: TicketKind): TicketTypeRow => ({
  id: "",
  eventId: event.id,
  kind,
  displayName: "",
  active: true,
  faceValue: 0,
  maxInventory: 0,
  sortOrder: nextSortOrder(typesOfEvent(world, event.id, kind)),
});

/** The row as a save would leave it; refuses what is wrong, and what would take tickets from their buyers. */
function withChanges(world: World, event: EventRow, row: TicketTypeRow, sent: TicketAttributes): TicketTypeRow {
  const { stock, maxInventory, timeSlots: _, ticketHolds, ...settings } = sent;
  const { id, eventId, kind } = row;
  const [sold, held] = [soldOf(world, row), heldOf(world, row)];
  // The id, event and kind are repeated last so that nothing in the request can replace them.
  const next = { ...row, ...settings, id, eventId, kind };
  if (ticketHolds) next.ticketHolds = changedHolds(holdsOf(world, row) ?? [], ticketHolds);

  // If both fields are sent, `maxInventory` wins. The name chosen here also decides which field
  // gets the error message.
  const quantityField = stock !== undefined && maxInventory === undefined ? "stock" : "maxInventory";
  const quantity = sent[quantityField];
  // Stock means what is still free, so with 212 sold and 20 held, a stock of 100 becomes an
  // inventory of 332. Sending a stock lifts the sold-out flag even if the total comes out the
  // same; a `maxInventory` has to differ.
  if (isCount(quantity)) {
    next.maxInventory = quantityField === "stock" ? quantity + sold + held : quantity;
    if (next.maxInventory !== row.maxInventory || quantityField === "stock") next.flagSoldOut = false;
  }
  // This uses the holds as they would be after the save, and adds the carts: 212 + 20 + 5 = 237.
  const taken = sold + heldOf(world, next) + quantityInCarts(world, id);
  // The limit is expressed in the field that the user filled in. For stock, 237 less the 232 sold
  // and held gives 5.
  const least = taken - (quantityField === "stock" ? sold + held : 0);
  // Slots are left out because those of one group usually share a name. Only types of the same
  // kind are compared, so a table may be called the same as a ticket.
  const others = typesOfEvent(world, event.id, kind).filter((other) => other.id !== id && !other.slotGroupName);
  // A row that is already below what is taken can still be saved for other reasons, such as a new
  // description. Only a sent quantity or a growth in holds brings the limit into play.
  const changesQuantity = quantity !== undefined || heldOf(world, next) > held;
  // Only an explicit false fixes the prices, and a new type may still be given its first price.
  const isPriceFixed = !!id && event.allowPriceEditing === false;
  const isDeposit = kind === "ticket" && (event.flagFundlarkEnabled || next.flagRefundedUponCheckIn);

  // Each entry is either a message or something falsy, so `||` picks the first problem of a field.
  // The comparisons with `row` let a save repeat an unchanged value after tickets are sold.
  refuseFields({
    displayName: nameProblem(
      next.displayName,
      next.slotGroupName ? [] : others.map((other) => other.displayName),
      `A ${kind} type with this name already exists`,
    ),
    faceValue:
      countProblem(next.faceValue) ||
      pricesProblem(next.currencies) ||
      (isPriceFixed && next.faceValue !== row.faceValue && "Prices of this event can't be changed") ||
      (isDeposit && sent.faceValue === 0 && "Enter a deposit amount greater than zero"),
    [quantityField]:
      ((!id || quantity !== undefined) && countProblem(quantity)) ||
      (changesQuantity &&
        next.maxInventory < taken &&
        `Must be at least ${least}: that many are sold, held or in carts`),
    seatMapId:
      (next.seatMapId ?? null) !== (row.seatMapId ?? null) &&
      ((!!next.seatMapId &&
        seatMaps(world).find(next.seatMapId)?.eventId !== event.id &&
        "There is no such seat map") ||
        (!!row.seatMapId && sold > 0 && "This can't be changed once tickets are sold")),
    flagRefundedUponCheckIn:
      sold > 0 &&
      !!next.flagRefundedUponCheckIn !== !!row.flagRefundedUponCheckIn &&
      "This can't be changed once tickets are sold",
  });
  return next;
}

function createTimeSlots(world: World, event: EventRow, { timeSlots = [], ...shared }: TicketAttributes) {
  if (!event.flagTimeSlotsEnabled) throw new Refusal(422, "Time slots aren't switched on for this event");
  const { slotGroupName } = shared;
  // Two slots clash if group, ticket name and start are all the same. Another ticket name in the
  // group may therefore use the same times.
  const existing = typesOfEvent(world, event.id, "ticket").filter(
    (row) => row.slotGroupName === slotGroupName && row.displayName === shared.displayName,
  );
  refuseFields({
    slotGroupName: !slotGroupName && "Required",
    timeSlots:
      (!timeSlots.length && "Required") ||
      (timeSlots.some((slot) => existing.some((row) => row.checkInStart === slot.checkInStart)) &&
        "This group already has some of these time slots"),
  });
  // The group's id is settled once for the whole batch. Were it looked up per slot, each slot of a
  // new group could start a group of its own, as none is stored yet.
  const blank = {
    ...blankType(world, event, "ticket"),
    slotGroupId: slotGroupIdOf(world, event.id, slotGroupName ?? ""),
  };
  // All are checked before any is kept.
  const rows = timeSlots.map(({ price, duration: _, active, ...slot }, index) =>
    withChanges(world, event, blank, {
      ...shared,
      ...slot,
      active: active && shared.active !== false,
      faceValue: price,
      sortOrder: blank.sortOrder + index,
    }),
  );
  // `withChanges` throws at the first slot that is wrong, so by this point the whole batch has
  // passed.
  return rows.map((row) => ticketTypes(world).create(row));
}

export function addTicketTypeRoutes({ app, world }: Api): void {
  const readable = (c: Context) => eventFor(c, "event.view");

  async function create(c: Context, event: EventRow, kind: TicketKind) {
    const sent = await readAttributes<TicketAttributes>(c);
    // The body is awaited beforehand because this callback is synchronous. The null group name
    // keeps this route from making a time slot, whatever was sent.
    const data = oncePerRequestKey(c, world, () => {
      const row = withChanges(world, event, blankType(world, event, kind), { ...sent, slotGroupName: null });
      return ticketResource(c, event, ticketTypes(world).create(row));
    });
    return c.json({ data }, 201);
  }

  async function update(c: Context, event: EventRow) {
    const sent = await readAttributes<TicketAttributes>(c);
    const row = ticketTypeOf(world, event, c.req.param("id"));
    const next = withChanges(world, event, row, sent);
    if (next.slotGroupName) next.slotGroupId = slotGroupIdOf(world, event.id, next.slotGroupName);
    // The former group id has to be read before `change`, which updates `row` itself; the answer
    // below is built from that same row. `followSlot` must come after it, since it checks whether
    // any slot is still in the former group.
    const { slotGroupId: formerGroupId } = row;
    ticketTypes(world).change(row.id, next);
    followSlot(world, formerGroupId, row);
    return c.json({ data: ticketResource(c, event, row) });
  }

  app.get("/api/events/:eventId/relationships/tickets", (c) => {
    const event = readable(c);
    // A date is matched against the beginning of the check-in time, so types without one drop out
    // when a date is given. With group ids, types outside any group drop out too.
    const [date, groupIds] = [c.req.query("date"), c.req.queries("group_ids[]")];
    const rows = typesOfEvent(world, event.id, c.req.query("filter") === "all" ? undefined : "ticket")
      .filter((row) => !date || row.checkInStart?.startsWith(date))
      .filter((row) => !groupIds || groupIds.includes(row.slotGroupId ?? ""));
    return c.json({ data: rows.map((row) => ticketResource(c, event, row)) });
  });

  app.get("/api/events/:eventId/relationships/tables", (c) => {
    const event = readable(c);
    return c.json({ data: typesOfEvent(world, event.id, "table").map((row) => ticketResource(c, event, row)) });
  });

  app.get("/api/event/:eventId/time-slot-groups-dates", (c) => {
    const slots = typesOfEvent(world, readable(c).id, "ticket").filter((row) => row.slotGroupId);
    // Groups come in the order of their first slot. The days are distinct and sorted as text,
    // which is also their order in time because the year comes first.
    const data = [...new Set(slots.map((slot) => slot.slotGroupId))].map((id) => {
      const own = slots.filter((slot) => slot.slotGroupId === id);
      const dates = [...new Set(own.map((slot) => slot.checkInStart?.slice(0, 10)))].toSorted();
      return { id, groupName: own[0]?.slotGroupName, dates };
    });
    return c.json({ data });
  });

  app.post("/api/event/:eventId/ticket-type", (c) => create(c, sellingEventFor(c), "ticket"));

  app.post("/api/events/:eventId/time-slot-tickets", async (c) => {
    const event = sellingEventFor(c);
    const sent = await readAttributes<TicketAttributes>(c);
    const slots = oncePerRequestKey(c, world, () => createTimeSlots(world, event, sent));
    // Only the first new slot is returned in full, with the size of the batch in `meta`.
    return c.json({ data: slots[0] && ticketResource(c, event, slots[0]), meta: { count: slots.length } }, 201);
  });

  app.post("/api/tables", async (c) => {
    // The path has no event, so its id is taken from the body. `create` needs the body again,
    // which works because Hono keeps what it has read.
    const { data } = await c.req.json<{ data?: { relationships?: { event?: { data?: { id?: string } } } } }>();
    return create(c, sellingEventFor(c, data?.relationships?.event?.data?.id), "table");
  });

  app.patch("/api/event/:eventId/ticket-type/:id{[0-9]+}", (c) => update(c, sellingEventFor(c)));

  // The event is found through the stored table, as the path doesn't name it.
  app.patch("/api/tables/:id", (c) =>
    update(c, sellingEventFor(c, ticketTypes(world).find(c.req.param("id"))?.eventId)),
  );

  app.delete("/api/event/:eventId/ticket-type/:id{[0-9]+}", (c) => {
    // The row is held on to because its kind is still needed for the message after the removal.
    // Tables can be deleted through this route as well.
    const row = ticketTypeOf(world, sellingEventFor(c), c.req.param("id"));
    removeTicketType(world, row);
    return c.json({ message: row.kind === "table" ? "Table type deleted" : "Ticket type deleted" });
  });
}
