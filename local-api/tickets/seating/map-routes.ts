/*
 * Serves the seat picker for events with their own map: the drawing, the state of its seats,
 * blocking, and short reservations. Requests name seats by id, while claims store names, so the
 * seating translates between the two. A reservation belongs to one user and one event, and has a
 * time limit that starts again whenever seats are added. The checks on added seats run before the
 * claim is written, so a refused request leaves a running reservation as it was.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { MINUTE } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { findItem } from "../../sales/ledger.ts";
import { layoutOf } from "./layout.ts";
import { blockSeats, reservationOf, seatClaims, seatingOf, unblockSeats } from "./seats.ts";

const RESERVATION_MINUTES = 15;
const SEATS = "/api/event/:eventId/seats";

const sentIn = (c: Context) => readAttributes<{ seats?: string[]; reservationId?: string | null }>(c);

export function addSeatRoutes({ app, world }: Api): void {
  const managed = (c: Context) => eventFor(c, "event.manage");

  app.get(`${SEATS}/map`, (c) => {
    // An event without any drawing has no layout and is answered with null and an empty list.
    const { seatData = null, relations = [] } = layoutOf(world, managed(c)) ?? {};
    const ticketTypeTierRelations = relations.map(({ tierId, type }) => ({
      ticket_type_tier_id: tierId,
      ticket_type_id: type.id,
      ticket_type_name: type.displayName,
    }));
    return c.json({ data: { seatData, ticketTypeTierRelations } });
  });

  app.get(`${SEATS}/statuses`, (c) => {
    const { seats, statusOf } = seatingOf(world, managed(c));
    // Keyed by id for the drawing, although the status is looked up by name.
    return c.json({ data: { statuses: Object.fromEntries(seats.map(({ id, name }) => [id, statusOf(name)])) } });
  });

  app.get(`${SEATS}/free`, (c) => {
    const event = eventFor(c, "event.orders");
    const ticket = findItem(world, c.req.query("ticket") ?? "");
    // Seats are free per day and per ticket type, so both come from the ticket that is to be
    // seated.
    const { seats, freeFor } = seatingOf(world, event, ticket?.seatDayId);
    const names = freeFor(ticket?.typeId ?? "").map(({ name }) => name);
    const wheelchairNames = seats.filter(({ isWheelchair }) => isWheelchair).map(({ name }) => name);
    // `isSeated` tells a full house from an event that has no seats at all.
    return c.json({ data: { isSeated: !!seats.length, names, wheelchairNames } });
  });

  app.post(`${SEATS}/block`, async (c) => {
    blockSeats(world, managed(c), (await sentIn(c)).seats);
    return c.body(null, 204);
  });

  app.delete(`${SEATS}/unblock`, async (c) => {
    unblockSeats(world, managed(c), (await sentIn(c)).seats);
    return c.body(null, 204);
  });

  // Further seats join the running reservation, and renew it.
  app.post(`${SEATS}/reservations`, async (c) => {
    const [event, userId, sent] = [managed(c), userOf(c, world).id, await sentIn(c)];
    const data = oncePerRequestKey(c, world, () => {
      const running = reservationOf(world, event, userId, sent.reservationId);
      // The running reservation is handed in so that the seating can take it into account.
      const seating = seatingOf(world, event, undefined, running);
      const added = seating.needFree(sent.seats);
      // Merges old and new seats in the map's order. With A-1 reserved and A-2 sent, both are
      // kept.
      const seats = seating.seats.filter((seat) => added.includes(seat) || running?.names.includes(seat.name));
      const { tierId } = seats[0]!;
      // Compares the merged list, so later requests can't bring a second price tier into the
      // reservation either.
      if (seats.some((seat) => seat.tierId !== tierId))
        throw new Refusal(422, "The seats of one reservation must be of one price tier");
      const claim = running ?? seatClaims(world).create({ eventId: event.id, userId, status: "reserved", names: [] });
      claim.names = seats.map(({ name }) => name);
      // Milliseconds, while `ttl` in the answer is in minutes: both say 15 minutes from now.
      claim.until = world.now().getTime() + RESERVATION_MINUTES * MINUTE;
      return { reservationId: claim.id, reservedSeats: seats.map(({ id }) => id), tierId, ttl: RESERVATION_MINUTES };
    });
    return c.json({ data }, 201);
  });

  // Without seats, all of it.
  app.delete(`${SEATS}/reservations/:id`, async (c) => {
    const [event, { seats }] = [managed(c), await sentIn(c)];
    const claim = reservationOf(world, event, userOf(c, world).id, c.req.param("id"));
    const released = seats
      ? seatingOf(world, event)
          .find(seats)
          .map(({ name }) => name)
      : claim?.names;
    // The claim itself stays, perhaps with no names. A reservation that isn't found is answered in
    // the same way, so releasing twice does no harm.
    if (claim) claim.names = claim.names.filter((name) => !released?.includes(name));
    return c.body(null, 204);
  });
}
