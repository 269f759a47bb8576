/*
 * Turns an offer into a booking and carries it on through payment, confirmation, added services
 * and cancellation. holdOffer makes the row, and later steps either are called, as paid and cancel
 * are, or run on the world's clock. Both kinds write through record, which keeps revision, status
 * and history in step. Most delayed steps first look whether the status is still the one they
 * waited in. answerOf only reads a row and works out prices and permissions from it afresh.
 */
import { randomBytes } from "node:crypto";
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { MINUTE, SECOND } from "../../clock.ts";
import { eventFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import type { OfferRow, Outcome } from "./offers.ts";
import { priceIn } from "./prices.ts";
import { seedBookings } from "./seed.ts";

export type TravelType = "hotels" | "flights";
/**
 * The usual way is holding, held, booking, confirmed. From held it can lapse to expired, and
 * cancelling leads to cancelled.
 */
export type BookingStatus =
  | "holding"
  | "held"
  | "booking"
  | "confirmed"
  | "cancelling"
  | "cancelled"
  | "expired"
  | "declined"
  | "completed";

export interface Person {
  first_name: string;
  last_name: string;
  email?: string;
  phone?: string;
}

interface ServiceRow {
  passenger_index: number;
  service_id: string;
  quantity: number;
}

export interface BookingRow {
  /** 26 hexadecimal characters, by which pages and addresses name it. */
  id: string;
  eventId: string;
  type: TravelType;
  /** The key of the attempt that made it. */
  holdKey: string;
  status: BookingStatus;
  /**
   * Goes up by one with each record. A new booking is added at 0 and stands at 1 once its claim is
   * written down.
   */
  revision: number;
  isOffList: boolean;
  bookedAt: number;
  /**
   * In milliseconds, and 0 until the price is held.
   */
  heldUntil: number;
  outcome?: Outcome;
  /**
   * Taken over from the offer: 0 for never, Infinity for a refundable flight fare.
   */
  freeUntil: number;
  price: { amount: number; currency: string };
  /** The price that was held, while a new one waits to be accepted. */
  priceBefore?: number;
  organisation: { purpose?: string; notes?: string };
  /**
   * The holder's details count their own revisions from 1, apart from those of the booking.
   */
  holder: Person & { revision: number };
  travellers: Person[];
  services: ServiceRow[];
  servicesState: "none" | "requested" | "applied" | "failed";
  confirmation: string | null;
  airlineRef: string | null;
  quote?: { id: string; refund: number; expiresAt: number };
  /** What has come back of the price. */
  refund: number;
  /**
   * Newest first, as record puts each entry at the front.
   */
  history: { id: string; at: string; to: BookingStatus; reason: string; actor_name: string | null }[];
  /**
   * Spread into the answer, so its keys stand beside the booking's own. For flights it must hold
   * an itinerary, which retime reads.
   */
  trip: Record<string, unknown>;
}

/**
 * Seeded rows never pass through priceHeld, so their expiry is set here. It does nothing to a row
 * that is not held when the time comes.
 */
export const bookings = table<BookingRow>((world) => {
  const rows = seedBookings(world);
  for (const booking of rows) expireInTime(world, booking);
  return rows;
});

const HOLD_MINUTES = 20;
/**
 * Thirteen bytes at two characters each give the 26 of a booking's id.
 */
const newRef = () => randomBytes(13).toString("hex");

const SERVICES = [
  { serviceId: "bag", name: "Checked bag, 23 kg", price: 32, isSeat: false },
  { serviceId: "seat", name: "Seat with more legroom", price: 18, isSeat: true },
];

/**
 * The cast checks nothing. In bookingOf another word simply matches no booking's type and ends in
 * the 404.
 */
export const typeOf = (c: Context) => c.req.param("type") as TravelType;

/** The booking that a request's path names, for a user who may book for its event. */
export function bookingOf(c: Context): BookingRow {
  const event = eventFor(c, "event.edit");
  const booking = bookings(c.var.world).find(c.req.param("ref"));
  // A booking that is missing, of another event or of the other type gets the same answer, so the
  // refusal does not tell which it was.
  if (booking?.eventId !== event.id || booking.type !== typeOf(c)) throw new Refusal(404, "There is no such booking");
  return booking;
}

/** Writes down what has happened to a booking, with the status that it has now. */
export function record(
  world: World,
  booking: BookingRow,
  reason: string,
  changes: Partial<BookingRow> = {},
  actor?: UserRow,
): BookingRow {
  // The changes go in before the entry is written, so that its "to" shows the new status. The
  // revision comes last and cannot be overridden by the changes.
  Object.assign(booking, changes, { revision: booking.revision + 1 });
  const id = String(booking.history.length + 1);
  const actor_name = actor ? `${actor.firstName} ${actor.lastName}` : null;
  booking.history.unshift({ id, at: toIso(world.now()), to: booking.status, reason, actor_name });
  return booking;
}

/**
 * The timer is not taken back when a booking is paid or cancelled; the look at the status when it
 * fires makes it harmless then.
 */
const expireInTime = (world: World, booking: BookingRow) =>
  world.clock.at(new Date(booking.heldUntil), () => {
    if (booking.status === "held") record(world, booking, "hold_expired", { status: "expired" });
  });

/** Does it later, if the booking still stands as it did. */
function later(world: World, booking: BookingRow, ms: number, run: () => void): void {
  // The status is read at the time of the call, so record the one to wait in first. A change that
  // keeps the status, such as added services, does not stop the run.
  const { status } = booking;
  world.clock.after(ms, () => booking.status === status && run());
}

function priceHeld(world: World, booking: BookingRow): void {
  // Counts from the moment of holding, not of claiming: a slow booking claimed at 18:00:00 is held
  // at 18:00:15 and until 18:20:15. It must be recorded before expireInTime, which reads it from
  // the booking.
  const heldUntil = world.now().getTime() + HOLD_MINUTES * MINUTE;
  record(world, booking, "price_held", { status: "held", heldUntil });
  expireInTime(world, booking);
}

export interface HoldRequest {
  offer_ref: string;
  organisation?: { purpose?: string; notes?: string };
  holder: Person;
  guests?: Person[];
  passengers?: Person[];
}

/**
 * Copies the terms from the stored offer, so the request decides only on people and organisation.
 * The offer's expiry and an earlier booking with the same key are not looked at here; callers
 * settle both beforehand.
 */
export function holdOffer(world: World, offer: OfferRow, sent: HoldRequest, user: UserRow, key: string): BookingRow {
  const { eventId, type, outcome, freeUntil, price, trip } = offer;
  const booking = bookings(world).add({
    id: newRef(),
    eventId,
    type,
    holdKey: key,
    outcome,
    freeUntil,
    price,
    trip,
    status: "holding",
    revision: 0,
    isOffList: false,
    bookedAt: world.now().getTime(),
    heldUntil: 0,
    organisation: sent.organisation ?? {},
    holder: { ...sent.holder, revision: 1 },
    // The provider gets the documents; nobody reads them here again.
    travellers: (sent.guests ?? sent.passengers ?? []).map(({ first_name, last_name }) => ({ first_name, last_name })),
    services: [],
    servicesState: "none",
    refund: 0,
    confirmation: null,
    airlineRef: null,
    history: [],
  });
  record(world, booking, "offer_claimed", {}, user);
  // A slow one stays in "holding" for 15 seconds. Any other outcome that gets this far is held at
  // once.
  if (outcome === "slow") later(world, booking, 15 * SECOND, () => priceHeld(world, booking));
  else priceHeld(world, booking);
  return booking;
}

function confirm(world: World, booking: BookingRow): void {
  const isFlight = booking.type === "flights";
  // An id that starts with 3fa9c1 gives the confirmation TR-3FA9C1 and, for flights, the airline's
  // reference 3FA9C1.
  const code = booking.id.slice(0, 6).toUpperCase();
  const references = { confirmation: `TR-${code}`, airlineRef: isFlight ? code : null };
  record(world, booking, "booking_confirmed", { status: "confirmed", ...references });
  if (booking.outcome === "retimed") retime(world, booking, 45);
}

/** The airline moves all flights of a booking. */
function retime(world: World, booking: BookingRow, minutes: number): void {
  const itinerary = (booking.trip.itinerary as { departureTime: string; arrivalTime: string }[]).map((flight) => {
    // The stored times carry no zone. Reading them as UTC and cutting the zone off again keeps the
    // sum free of the machine's own zone: 2025-03-01T23:30:00 moved by 45 minutes becomes
    // 2025-03-02T00:15:00.
    const moved = (time: string) => toIso(Date.parse(`${time}Z`) + minutes * MINUTE).slice(0, 19);
    return { ...flight, departureTime: moved(flight.departureTime), arrivalTime: moved(flight.arrivalTime) };
  });
  record(world, booking, "schedule_changed", { trip: { ...booking.trip, itinerary } });
}

/** The provider has the money. */
export function paid(world: World, booking: BookingRow): void {
  // A second notice of the same payment, or one that comes after the hold has expired, changes
  // nothing.
  if (booking.status !== "held") return;
  record(world, booking, "booking_requested", { status: "booking" });
  const wait = booking.outcome === "late" ? 3 * MINUTE : 3 * SECOND;
  later(world, booking, wait, () => confirm(world, booking));
}

export function cancel(world: World, booking: BookingRow, user: UserRow): void {
  // Read before record clears the quote. Without a quote nothing is refunded; whether the quote
  // has expired is not asked here.
  const refund = booking.quote?.refund ?? 0;
  record(world, booking, "cancellation_accepted", { status: "cancelling", quote: undefined, refund }, user);
  later(world, booking, 5 * SECOND, () => record(world, booking, "cancelled_at_provider", { status: "cancelled" }));
}

export function addServices(world: World, booking: BookingRow, services: ServiceRow[], user: UserRow): void {
  record(world, booking, "booking_servicing_updated", { servicesState: "requested" }, user);
  // Runs whatever the status has become by then. The services are read only at that moment, so two
  // requests within five seconds both end up in the list.
  world.clock.after(5 * SECOND, () => {
    const all = [...booking.services, ...services];
    record(world, booking, "booking_servicing_updated", { servicesState: "applied", services: all });
  });
}

/**
 * The price of one piece goes through priceIn before it is multiplied by the quantity. A stored
 * service_id must be one of SERVICES, as the lookup has no answer for another and would throw.
 */
const extrasOf = ({ services, price: { currency } }: BookingRow) =>
  services.map(({ service_id, quantity, passenger_index }) => {
    const { name, price, isSeat } = SERVICES.find(({ serviceId }) => serviceId === service_id)!;
    return { passenger_index, service_id, label: name, seat: isSeat, amount: priceIn(currency, price) * quantity };
  });

/** With the bags and seats that were added. */
export const totalOf = (booking: BookingRow): number =>
  booking.price.amount + sum(extrasOf(booking), ({ amount }) => amount);

/** A booking as the platform answers it. */
export function answerOf(world: World, booking: BookingRow) {
  // A quote is shown only until it expires, and its fee is what the refund leaves of the total
  // with extras: 150 with a refund of 100 costs 50. While services are requested, can_modify is
  // false, so changes come one at a time.
  const { type, status, price, priceBefore, quote, trip } = booking;
  const extras = extrasOf(booking);
  const costOf = (isSeat: boolean) => sum(extras, ({ seat, amount }) => (seat === isSeat ? amount : 0));
  // Taxes are a part of the price, not added to it: 118 is shown as 14 of taxes and a fare of 104,
  // which add up to 118 again.
  const taxes = Math.round(price.amount * 0.12);
  // The trip is spread first, so that the booking's own fields win over keys of the same name.
  return {
    ...trip,
    booking_ref: booking.id,
    status,
    revision: booking.revision,
    can_modify: type === "flights" && status === "confirmed" && booking.servicesState !== "requested",
    can_cancel: status === "confirmed",
    booked_at: toIso(booking.bookedAt),
    held_until: status === "held" ? toIso(booking.heldUntil) : null,
    price_changed: priceBefore !== undefined,
    previous_price: priceBefore === undefined ? null : { amount: priceBefore, currency: price.currency },
    price: {
      fare: price.amount - taxes,
      taxes,
      fees: 0,
      seats: costOf(true),
      bags: costOf(false),
      voucher_discount: 0,
      currency: price.currency,
    },
    extras,
    organisation: booking.organisation,
    passengers: booking.travellers,
    service_options: type === "flights" ? SERVICES.map((each) => serviceOption(each, price.currency)) : [],
    services_change_state: booking.servicesState,
    confirmation_ref: booking.confirmation,
    airline_ref: booking.airlineRef,
    cancellation_quote:
      quote && quote.expiresAt > world.now().getTime()
        ? {
            quote_ref: quote.id,
            refund_amount: { amount: quote.refund, currency: price.currency },
            cancellation_fee: { amount: totalOf(booking) - quote.refund, currency: price.currency },
          }
        : null,
    history: booking.history,
  };
}

/**
 * Prices one piece just as extrasOf does, so what is offered and what is later counted agree.
 */
const serviceOption = ({ serviceId, name, price }: (typeof SERVICES)[number], currency: string) => ({
  serviceId,
  name,
  price: { amount: priceIn(currency, price), currency },
});
