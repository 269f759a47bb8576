/*
 * Serves an event's hotel and flight bookings: finding offers, holding one, listing what was
 * booked and acting on a single booking. A search leads to offers, a hold turns an offer into a
 * booking row, and payment, contact and actions then work on that row by its :ref. Holds, contact
 * changes and actions do their checks and changes inside oncePerRequestKey, under the request's
 * key. The order of registration matters, because the last route matches a wide range of
 * addresses.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { newToken } from "../../auth/one-time.ts";
import { MINUTE } from "../../clock.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { endOf } from "../../events/event-rules.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import type { UserRow, World } from "../../world.ts";
import {
  addServices,
  answerOf,
  bookingOf,
  bookings,
  cancel,
  holdOffer,
  record,
  totalOf,
  type BookingRow,
  type HoldRequest,
  typeOf,
} from "./bookings.ts";
import { addTravelPictures } from "./hotels.ts";
import { findPlaces, offers, searchFlights, searchHotels } from "./offers.ts";
import { addTravelPayment } from "./payment.ts";

/**
 * The pattern in braces lets only these two words through, so any other type matches none of the
 * routes built on this path.
 */
const ROOT = "/api/event/:eventId/travel-bookings/:type{hotels|flights}";
const PAGE_SIZE = 10;

interface ActionBody {
  revision?: number;
  quote_ref?: string;
  services?: { passenger_index: number; service_id: string; quantity: number }[];
}

type Act = (world: World, booking: BookingRow, user: UserRow, sent: ActionBody) => unknown;

/**
 * The last part of a POST address picks the entry by its key. The undefined in the type makes the
 * handler deal with a name that isn't here.
 */
const ACTIONS: Record<string, Act | undefined> = {
  // Sets a flag and leaves the status alone; the list route skips flagged rows, and restore brings
  // them back.
  remove: (world, booking, user) => record(world, booking, "removed_from_list", { isOffList: true }, user),
  restore: (world, booking, user) => record(world, booking, "restored_to_list", { isOffList: false }, user),
  "accept-price": (world, booking, user) => record(world, booking, "price_accepted", { priceBefore: undefined }, user),
  "cancellation-quote"(world, booking) {
    if (booking.status !== "confirmed") throw new Refusal(409, "This booking can't be cancelled");
    const now = world.now().getTime();
    // Before freeUntil the whole total comes back, from that moment on nothing. A freeUntil of 0,
    // as seeded flights have, therefore means no refund at any time.
    const refund = now < booking.freeUntil ? totalOf(booking) : 0;
    // A new quote replaces the one before it, so a quote_ref from an earlier check stops working
    // at once, even within its ten minutes.
    booking.quote = { id: newToken(), refund, expiresAt: now + 10 * MINUTE };
  },
  cancel(world, booking, user, { quote_ref }) {
    const { quote } = booking;
    // Cancelling needs the latest quote, still in time, so that nobody cancels on a refund they
    // weren't shown.
    if (!quote || quote.id !== quote_ref || quote.expiresAt < world.now().getTime())
      throw new Refusal(409, "Check again what you get back: it may have changed", { code: "quote_expired" });
    cancel(world, booking, user);
  },
  services(world, booking, user, { services = [] }) {
    if (booking.servicesState === "requested" || booking.status !== "confirmed")
      throw new Refusal(409, "Extra services can't be added now", { code: "services_not_available" });
    // The value is false when there is nothing to complain of, and the message otherwise.
    refuseFields({ services: services.length === 0 && "Choose a service" });
    addServices(world, booking, services, user);
  },
};

export function addTravelBookings(api: Api): void {
  const { app, world } = api;

  app.get(ROOT, (c) => {
    const event = eventFor(c, "event.edit");
    const { after, status } = c.req.query();
    const rows = bookings(world)
      .all((row) => row.eventId === event.id && row.type === typeOf(c) && !row.isOffList)
      .filter((row) => !status || row.status === status)
      .toSorted((a, b) => b.bookedAt - a.bookedAt);
    // A missing or unknown id gives -1 and so starts at 0, the first page. With 23 rows and the
    // tenth as after, the page is rows 11 to 20 and the next id is that of row 20; the page after
    // it has three rows and a null.
    const start = rows.findIndex(({ id }) => id === after) + 1;
    const page = rows.slice(start, start + PAGE_SIZE);
    return c.json({
      bookings: page.map((row) => answerOf(world, row)),
      next_after_id: start + PAGE_SIZE < rows.length ? page.at(-1)!.id : null,
      can_manage: true,
      can_book: endOf(event) > world.now().getTime(),
      default_currency: mainCurrencyOf(event),
      currency_options: ["GBP", "EUR", "USD"],
      currency_preference_key: `travel-currency-${event.ownerId}`,
    });
  });

  app.get(`${ROOT}/destinations`, (c) => {
    eventFor(c, "event.edit");
    return c.json({ data: findPlaces(typeOf(c), c.req.query("term") ?? "") });
  });

  app.post(`${ROOT}/search`, async (c) => {
    const event = eventFor(c, "event.edit");
    const search = typeOf(c) === "hotels" ? searchHotels : searchFlights;
    return c.json({ data: search(world, event, await readAttributes(c)) });
  });

  app.get(`${ROOT}/holds/:key`, (c) => {
    const { id } = eventFor(c, "event.edit");
    const [booking] = bookings(world).all((row) => row.eventId === id && row.holdKey === c.req.param("key"));
    if (!booking) throw new Refusal(404, "There is no booking from this attempt");
    return c.json({ data: answerOf(world, booking) });
  });

  app.post(`${ROOT}/holds`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userOf(c, world);
    const sent = await readAttributes<HoldRequest>(c);
    const key = c.req.header("Idempotency-Key") ?? newToken();
    // Has to be asked before the hold is made: the new row carries this key, so afterwards a first
    // request would look like a retry.
    const isRetry = bookings(world).all(({ holdKey }) => holdKey === key).length > 0;
    const booking = oncePerRequestKey(
      c,
      world,
      () => {
        const offer = offers(world).find(sent.offer_ref);
        // An offer that doesn't exist and one found for another event get the same answer, since
        // undefined differs from the event's id too.
        if (offer?.eventId !== event.id) throw new Refusal(404, "There is no such offer");
        if (offer.expiresAt < world.now().getTime())
          throw new Refusal(409, "These prices have expired", { code: "offer_expired" });
        const people = sent.guests ?? sent.passengers ?? [];
        if (!people.length || people.some(({ first_name, last_name }) => !first_name?.trim() || !last_name?.trim()))
          throw new Refusal(422, "Enter the name of each traveller");
        // A birthday left out becomes an empty string, which parses to NaN; NaN is never greater
        // than now, so the traveller passes.
        const birthdays = people.map((person) => (person as { birthday?: string }).birthday ?? "");
        if (birthdays.some((day) => Date.parse(day) > world.now().getTime()))
          throw new Refusal(422, "A traveller's date of birth is in the future");
        if (offer.outcome === "refused")
          throw new Refusal(409, "Nothing is left at this price. Choose another offer", { code: "prebook_declined" });
        return holdOffer(world, offer, sent, user, key);
      },
      sent,
    );
    // The booking exists by now and only its answer is withheld. The client finds it through
    // holds/:key, or by sending the request again with the same key, so it must have sent a key of
    // its own.
    if (booking.outcome === "silent" && !isRetry) return c.body(null, 504);
    return c.json({ data: answerOf(world, booking) }, 201);
  });

  app.get(`${ROOT}/:ref`, (c) => c.json({ data: answerOf(world, bookingOf(c)) }));

  app.get(`${ROOT}/:ref/holder`, (c) => c.json({ data: bookingOf(c).holder }));

  app.patch(`${ROOT}/:ref/holder`, async (c) => {
    const booking = bookingOf(c);
    const sent = await readAttributes<BookingRow["holder"]>(c);
    refuseFields({
      first_name: !sent.first_name?.trim() && "Enter a first name",
      last_name: !sent.last_name?.trim() && "Enter a last name",
    });
    const holder = oncePerRequestKey(
      c,
      world,
      () => {
        // The contact counts its own revisions, apart from the booking's. The refusal carries the
        // contact as it is now, so the client can show what has changed.
        if (sent.revision !== booking.holder.revision)
          throw new Refusal(409, "Somebody else has changed the contact", {
            code: "version_conflict",
            data: booking.holder,
          });
        // Fields that weren't sent keep their old value. The revision stands last because sent has
        // one too, which would otherwise win and leave the count where it was.
        const changed = { ...booking.holder, ...sent, revision: sent.revision + 1 };
        record(world, booking, "holder_amendment_applied", { holder: changed }, userOf(c, world));
        return changed;
      },
      sent,
    );
    return c.json({ data: holder });
  });

  addTravelPictures(api);
  // Must come before the route below, which also matches "/:ref/payment" and would answer it with
  // not found, as ACTIONS has no such key.
  addTravelPayment(api, ROOT);

  app.post(`${ROOT}/:ref/:action`, async (c) => {
    const booking = bookingOf(c);
    const act = ACTIONS[c.req.param("action")];
    if (!act) return c.notFound();
    const sent = await readAttributes<ActionBody>(c);
    const run = () => {
      // The check is optional: a client that sends no revision acts on whatever state the booking
      // is in.
      if (sent.revision !== undefined && sent.revision !== booking.revision)
        throw new Refusal(409, "This booking has changed meanwhile", {
          code: "version_conflict",
          data: answerOf(world, booking),
        });
      act(world, booking, userOf(c, world), sent);
    };
    oncePerRequestKey(c, world, run, sent);
    return c.json({ data: answerOf(world, booking) });
  });
}
