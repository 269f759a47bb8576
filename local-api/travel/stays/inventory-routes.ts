/*
 * Serves the organisers' side of the rooms that an event sells. Properties, room types and charges
 * are plain resources with shared rights, while bookings can be read and moved through a few steps
 * but not edited freely. The grid and the bulk change both go through nightOf, so what the grid
 * shows for a night is also what decides whether a change to it is skipped. The manifest and its
 * export share one list of who stays on a night.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { csvFile, sendFile } from "../../files.ts";
import { addResource } from "../../resource.ts";
import { eventFor } from "../../rights.ts";
import { mainCurrencyOf, toDecimal } from "../../sales/figures.ts";
import { findOrder } from "../../sales/ledger.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { nightsBetween } from "../nights.ts";
import { bookings, isNightOf, isStanding, nightCountOf, statusOf, type BookingRow } from "./bookings.ts";
import { isSoldOut, nightOf, ownNights } from "./nights-on-sale.ts";
import { properties, propertyFields, roomTypeFields, roomTypes, type PropertyRow, type RoomTypeRow } from "./rooms.ts";
import { chargeFields, charges, type ChargeRow } from "./stay-price.ts";

const BASE = "event/:eventId/accommodation";

/**
 * Joins a booking with its order, which has the buyer's name, email and currency. Without the
 * order the contact fields are null and the amount is shown in GBP.
 */
function showBooking(world: World, row: BookingRow) {
  const order = findOrder(world, row.order_id);
  // The total is taken out because the row has it in minor units, and the answer needs it as a
  // decimal in the order's currency.
  const { total, eventId: _, charge_id: _charge, guests, ...booking } = row;
  return {
    ...booking,
    status: statusOf(world, row),
    guests,
    guest_count: guests.length,
    nights: nightCountOf(row),
    total: toDecimal(total, order?.currency ?? "GBP"),
    currency: order?.currency ?? "GBP",
    booked_by: order ? `${order.billing.firstName} ${order.billing.lastName}` : null,
    email: order?.billing.email ?? null,
  };
}

function addBookings(api: Api): void {
  const { world } = api;
  const { addAction } = addResource<BookingRow>(api, {
    path: `${BASE}/bookings`,
    table: bookings,
    may: "event.manage",
    only: ["list", "read"],
    search: (row) => [
      showBooking(world, row).email,
      ...row.guests.map(({ name }) => name),
      showBooking(world, row).booked_by,
    ],
    // The filters add up, and one that is missing lets everything through. Status is the
    // worked-out one, so "refunded" can be asked for although no row stores it. The property is
    // found through the room type, so a booking whose type is gone matches none.
    arrange: (rows, { query: { status, property_id, staying_on } }) =>
      rows
        .filter(
          (row) =>
            (!status || statusOf(world, row) === status) &&
            (!property_id || String(roomTypes(world).find(row.room_type_id)?.property_id) === property_id) &&
            (!staying_on || (isStanding(world, row) && isNightOf(row, staying_on))),
        )
        .toSorted((a, b) => a.check_in.localeCompare(b.check_in)),
    show: (row) => showBooking(world, row),
  });
  // A step is allowed from the listed statuses alone, and returns just the fields that change.
  const step = (name: string, from: BookingRow["status"][], to: (now: string) => Partial<BookingRow>) =>
    addAction(name, (row) => {
      // Asks statusOf and not the row, so that a booking whose order was cancelled or paid back in
      // the meantime can't be checked in.
      if (!from.includes(statusOf(world, row) as BookingRow["status"]))
        throw new Refusal(409, "Somebody else has changed this booking", { code: "booking_changed" });
      return to(toIso(world.now()));
    });
  step("check-in", ["confirmed"], (now) => ({ status: "checked_in", checked_in_at: now }));
  step("check-out", ["checked_in"], (now) => ({ status: "checked_out", checked_out_at: now }));
  // After check-in there is no way to cancel: such a booking can only be checked out.
  step("cancel", ["confirmed"], () => ({ status: "cancelled" }));
}

export function addInventoryRoutes(api: Api): void {
  const { app, world } = api;
  const shared = { may: { read: "event.edit", write: "event.manage" }, version: "version" } as const;
  // Leaves the rows in the order in which they come from the table.
  const asMade = <Row>(rows: Row[]) => rows;
  // Gives false where the text is fine, which the checks take as no error; blanks alone count as
  // empty.
  const required = (text: string) => !text.trim() && "Required";

  addResource<PropertyRow>(api, {
    ...shared,
    path: `${BASE}/properties`,
    table: properties,
    arrange: asMade,
    fields: propertyFields,
    check: ({ name }) => ({ name: required(name) }),
    // Worked out at each reading from all nights of the event, so it is not a field that a client
    // can set.
    show: (row) => ({ ...row, is_sold_out: isSoldOut(world, row, world.events.find(row.eventId)!) }),
  });
  addResource<RoomTypeRow>(api, {
    ...shared,
    path: `${BASE}/room-types`,
    table: roomTypes,
    arrange: asMade,
    fields: roomTypeFields,
    filters: ["property_id"],
    // Written as "not above zero" so that a missing value is refused as well; a plain "below 1"
    // would let undefined through.
    check: ({ name, max_occupancy }) => ({ name: required(name), max_occupancy: !(max_occupancy > 0) && "At least 1" }),
  });
  addResource<ChargeRow>(api, {
    ...shared,
    path: `${BASE}/charges`,
    table: charges,
    arrange: asMade,
    fields: chargeFields,
    filters: ["property_id"],
    check: ({ name }) => ({ name: required(name) }),
  });
  addBookings(api);

  app.get(`/api/${BASE}/availability-grid`, (c) => {
    const event = eventFor(c, "event.manage");
    const { property_id, date_from = "", date_to = "" } = c.req.query();
    // The last date is a night of the grid too: from 2027-01-05 to 2027-01-07 there are three
    // columns.
    const nights = [...nightsBetween(date_from, date_to), date_to];
    // Without a property_id in the query nothing matches, and the grid has no rows.
    const types = roomTypes(world).all((type) => type.eventId === event.id && String(type.property_id) === property_id);
    const rows = types.map((type) => ({
      room_type_id: Number(type.id),
      name: type.name,
      currency: mainCurrencyOf(event),
      nights: nights.map((night) => nightOf(world, type, night)),
    }));
    return c.json({ data: { property_id: Number(property_id), date_from, date_to, nights, room_types: rows } });
  });

  app.post(`/api/${BASE}/inventory/bulk`, async (c) => {
    const event = eventFor(c, "event.manage");
    interface Change {
      room_type_id: number;
      date: string;
      total_units?: number;
      price_per_night?: string;
    }
    const { items } = await readAttributes<{ items: Change[] }>(c);
    const skipped: Record<string, number> = {};
    // Items are handled in turn, and nightOf reads what earlier ones stored. A price set by one
    // item therefore counts for a later item on the same night.
    for (const { room_type_id, date, total_units, price_per_night } of items) {
      const type = roomTypes(world).find(room_type_id);
      if (type?.eventId !== event.id) throw new Refusal(404, "This room type doesn't exist any more");
      const night = nightOf(world, type, date);
      // A night in a buyers' block is skipped because the block sets its rooms and price.
      // Otherwise there has to be a price, sent now or there already, so a change of units alone
      // is skipped on a night without one.
      const reason =
        (night.in_hotel_block && "in_hotel_block") || (!(price_per_night ?? night.price_per_night) && "no_price");
      if (reason) skipped[reason] = (skipped[reason] ?? 0) + 1;
      else {
        // Has to be written just as nightOf looks it up: the type's id, a blank and the night.
        const id = `${type.id} ${date}`;
        // What isn't sent keeps its value: with 12 units at "90.00" stored and 10 units sent, the
        // night has 10 at "90.00". Zero units are kept as zero, while null leaves the night to the
        // room type's own figure.
        const own = ownNights(world).find(id) ?? { total_units: null, price_per_night: null };
        ownNights(world).add({
          id,
          total_units: total_units ?? own.total_units,
          price_per_night: price_per_night ?? own.price_per_night,
        });
      }
    }
    // An item is skipped for one reason at most, so the sums fit: of 10 items, 2 in a block and 1
    // without a price make 3 skipped and 7 updated.
    const skippedCount = Object.values(skipped).reduce((total, count) => total + count, 0);
    return c.json({
      data: { updated_count: items.length - skippedCount, skipped_count: skippedCount, skipped_reasons: skipped },
    });
  });

  // Without a date the night is "", which no check-in date comes before, so the list is empty.
  const stayingOn = (eventId: string, night = "") =>
    bookings(world)
      .all((row) => row.eventId === eventId && isStanding(world, row) && isNightOf(row, night))
      .map((row) => showBooking(world, row));

  app.get(`/api/${BASE}/manifest`, (c) => {
    const { id } = eventFor(c, "event.manage");
    return c.json({ data: stayingOn(id, c.req.query("date")) });
  });

  app.get(`/api/${BASE}/manifest/export`, (c) => {
    const { id } = eventFor(c, "event.manage");
    const date = c.req.query("date") ?? "";
    // One line for each guest and not for each booking: a room for three gives three lines, which
    // repeat the stay and its requests but have their own diet.
    const rows = stayingOn(id, date).flatMap((booking) =>
      booking.guests.map(({ name, dietary_requirements }) => [
        name,
        booking.property_name,
        booking.room_type_name,
        booking.check_in,
        booking.check_out,
        dietary_requirements,
        booking.special_requests,
      ]),
    );
    // In the same order as the values above; a new column has to be added in both places.
    const headings = ["Guest", "Property", "Room type", "Check-in", "Check-out", "Dietary requirements", "Requests"];
    return sendFile(c, csvFile(`guests-${date}.csv`, [headings, ...rows]));
  });
}
