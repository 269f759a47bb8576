/*
 * Makes the bookings the world starts with. Short sketches come from two places, the list of
 * states and the earning lines of the organisation's own travel, and bookingFrom fills each out to
 * a whole row. Price and trip are taken from the flight and hotel modules, so they aren't written
 * here. Days are set around the event and the other times mostly around the world's start or the
 * time of booking.
 */
import { HOUR, MINUTE } from "../../clock.ts";
import { peopleAt } from "../../people/person.ts";
import { seededDay } from "../../seed.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { travelLines } from "../money/lines.ts";
import type { BookingRow, BookingStatus, TravelType } from "./bookings.ts";
import { flightOptions } from "./flights.ts";
import { freeUntilOf, HOTELS, ratesOf, tripOf } from "./hotels.ts";
import { placeOf } from "./places.ts";

interface Sketch {
  id: string;
  eventId: string;
  type: TravelType;
  status: BookingStatus;
  /** The place of the hotel or the flight in its list. */
  choice: number;
  /**
   * Ends up in the newest entry of the history, beside the status it led to.
   */
  reason: string;
  traveller: { name: string; email?: string | null };
  /** In milliseconds. */
  bookedAt: number;
  more?: Partial<BookingRow>;
}

type State = [type: TravelType, status: BookingStatus, choice: number, reason: string, more?: Partial<BookingRow>];

/**
 * The position decides the id and the time of booking, so a new state belongs at the end. The
 * first gets the ref that a line in money/lines.ts names, which ties that earning to this booking.
 */
const STATES: State[] = [
  ["hotels", "confirmed", 0, "booking_confirmed"],
  ["hotels", "held", 1, "price_held"],
  ["hotels", "held", 3, "price_changed", { priceBefore: 190 }],
  ["hotels", "booking", 7, "booking_pending"],
  ["hotels", "cancelled", 4, "cancelled_at_provider"],
  ["hotels", "expired", 2, "hold_expired"],
  ["flights", "confirmed", 0, "booking_confirmed"],
  ["flights", "confirmed", 2, "schedule_changed"],
  ["flights", "declined", 4, "booking_refused"],
];

/** The first is the booking that stands in the examples of addresses; the others start with their number, twice. */
const refOf = (index: number) => `${index || "0"}${index || "1"}23456789abcdef0123456789`;

/** The team's trips to the opening night, one in each state, and those that have earned something. */
export function seedBookings(world: World): BookingRow[] {
  const now = world.startedAt.getTime();
  const people = peopleAt(world, "101");
  // Travellers are dealt out in turn, starting over when the people run out. Bookings lie seven
  // hours apart going back: the first is 14 hours before the start, the ninth 70.
  const trips = STATES.map(([type, status, choice, reason, more], index): Sketch => ({
    id: refOf(index),
    eventId: "101",
    type,
    status,
    choice,
    reason,
    more,
    traveller: people[index % people.length]!,
    bookedAt: now - (index + 2) * 7 * HOUR,
  }));
  // Lines of the guest channel belong to ticket buyers, not the team. A line whose ref is among
  // the trips is left out, or two rows would have the same id.
  const earned = travelLines(world)
    .all(({ channel, ref }) => channel === "organisation" && !trips.some(({ id }) => id === ref))
    .map(({ ref, eventId, type, guest, bookedOn }, index): Sketch => {
      // The trip itself ends at offset 1, as daysOf has it, so by offset 2 it is over.
      const isOver = seededDay(world, eventId, 2) < now;
      return {
        id: ref,
        eventId,
        type: `${type}s`,
        status: isOver ? "completed" : "confirmed",
        choice: index,
        reason: isOver ? "travel_completed" : "booking_confirmed",
        traveller: { name: guest },
        bookedAt: Date.parse(bookedOn) + 10 * HOUR,
      };
    });
  return [...trips, ...earned].map((sketch) => bookingFrom(world, sketch));
}

function bookingFrom(world: World, sketch: Sketch): BookingRow {
  const { id, eventId, type, status, choice, reason, traveller, bookedAt, more } = sketch;
  const isFlight = type === "flights";
  // A cancelled booking was confirmed before, so it keeps its confirmation number.
  const isBooked = ["confirmed", "cancelled", "completed"].includes(status);
  // The first word is the first name and the rest the last name; a name of one word leaves the
  // last name empty.
  const [first_name = "", ...others] = traveller.name.split(" ");
  const person = { first_name, last_name: others.join(" ") };
  // Takes from both ends because the trips' ids differ only at the front and the refs made in
  // money/lines.ts only at the back. The id 0123456789abcdef0123456789 gives "678" and "012", so
  // the confirmation is TR-678012.
  const code = id.slice(-4, -1).toUpperCase() + id.slice(0, 3).toUpperCase();
  const trip = isFlight ? flightOf(world, eventId, choice) : stayOf(world, eventId, choice);
  // The sketch's own extras are spread last, so a state can replace anything set before them, as
  // the changed price does with its priceBefore of 190. The history has its newest entry first.
  return {
    id,
    eventId,
    type,
    holdKey: `seed-${id}`,
    status,
    revision: 3,
    isOffList: false,
    bookedAt,
    heldUntil: world.startedAt.getTime() + 18 * MINUTE,
    organisation: { purpose: isFlight ? "artists" : "crew", notes: "" },
    holder: { ...person, email: traveller.email ?? "", phone: "+447700900123", revision: 1 },
    travellers: [person],
    services: [],
    servicesState: "none",
    refund: status === "cancelled" ? trip.price.amount : 0,
    confirmation: isBooked ? `TR-${code}` : null,
    airlineRef: isBooked && isFlight ? code : null,
    history: [
      { id: "2", at: toIso(bookedAt + 4 * MINUTE), to: status, reason, actor_name: null },
      { id: "1", at: toIso(bookedAt), to: "holding", reason: "offer_claimed", actor_name: "Mara Lindqvist" },
    ],
    ...trip,
    ...more,
  };
}

/**
 * From the day before the event to the day after it, which makes two nights in a hotel. The cast
 * is needed because map forgets that there are two.
 */
const daysOf = (world: World, eventId: string) =>
  [-1, 1].map((days) => toApiDay(seededDay(world, eventId, days))) as [string, string];

function flightOf(world: World, eventId: string, choice: number): Pick<BookingRow, "price" | "freeUntil" | "trip"> {
  const [outbound_date, return_date] = daysOf(world, eventId);
  const [from, to] = [placeOf("EDI")!, placeOf("BRS")!];
  const options = flightOptions({ from, to, outbound_date, return_date, travellers: 1, currency: "GBP" });
  // The remainder keeps choice within the list however long it is, so earning lines can simply
  // pass their index. The flight is priced at its first fare.
  const { fares, itinerary } = options[choice % options.length]!;
  return { price: fares[0]!.total, freeUntil: 0, trip: { itinerary, terms: { refundable_tag: "NRFN" } } };
}

function stayOf(world: World, eventId: string, choice: number): Pick<BookingRow, "price" | "freeUntil" | "trip"> {
  const [check_in, check_out] = daysOf(world, eventId);
  const hotel = HOTELS[choice % HOTELS.length]!;
  // Takes the second rate, so ratesOf has to give at least two for every hotel.
  const rate = ratesOf(hotel, { check_in, check_out, rooms: 1, currency: "GBP" })[1]!;
  const trip = tripOf(hotel, rate, { check_in, check_out }, "Bristol", placeOf("bristol")!);
  return { price: rate.total, freeUntil: freeUntilOf(rate), trip };
}
