/*
 * Answers searches for hotels, flights and places, and stores an offer for each rate or fare that
 * it shows. A search checks what was sent, works out the options and passes each price through the
 * function that offerFor returns. The id of the stored row goes out as offer_ref. holdOffer builds
 * a booking from such a row, so the price and terms come from here and not from the browser.
 * findPlaces stands apart and stores nothing.
 */
import { randomUUID } from "node:crypto";
import { refuseFields, Refusal } from "../../answers.ts";
import { MINUTE } from "../../clock.ts";
import { table } from "../../table.ts";
import { fromApiTime, toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import type { TravelType } from "./bookings.ts";
import { flightOptions } from "./flights.ts";
import {
  FIRST_RESULTS,
  freeUntilOf,
  HOTELS,
  isDay,
  nightsOf,
  propertyOf,
  ratesOf,
  STAY_LIMIT,
  tripOf,
} from "./hotels.ts";
import { placeOf, PLACES } from "./places.ts";

/** What comes of an offer, beside the usual hold, payment and confirmation. */
export type Outcome =
  | "slow" // the price takes a while to be held
  | "refused" // nothing is left at that price
  | "silent" // it is held, but no answer comes
  | "dearer" // the price has changed by the time of payment
  | "late" // the confirmation comes minutes after the payment
  | "retimed"; // it is confirmed with new flight times

export interface OfferRow {
  id: string;
  eventId: string;
  type: TravelType;
  /**
   * In milliseconds, and the same for all offers of one search.
   */
  expiresAt: number;
  outcome?: Outcome;
  price: { amount: number; currency: string };
  /** Until when a booking can be cancelled for nothing: 0 is never. */
  freeUntil: number;
  /** What the booking will say of the trip. */
  trip: Record<string, unknown>;
}

export const offers = table<OfferRow>();

const PRICE_WINDOW = 15 * MINUTE;

interface Party {
  adults?: number;
  children_ages?: (number | null)[];
  infants?: number;
}

/**
 * Without any numbers a party is one adult. Two adults, children of 4 and 9 and one infant make 5,
 * and each of them pays the full fare in flightOptions.
 */
const sizeOf = ({ adults = 1, children_ages = [], infants = 0 }: Party) => adults + children_ages.length + infants;
/**
 * A null stands for a child whose age has not been chosen yet.
 */
const lacksAge = ({ children_ages = [] }: Party) => children_ages.includes(null);

/**
 * Reads the clock once for a whole search. The id, event, type and expiry come after the spread,
 * so that an offer's own fields cannot replace them.
 */
function offerFor(world: World, event: EventRow, type: TravelType) {
  const expiresAt = world.now().getTime() + PRICE_WINDOW;
  return (offer: Pick<OfferRow, "outcome" | "price" | "freeUntil" | "trip">) =>
    offers(world).add({ ...offer, id: randomUUID(), eventId: event.id, type, expiresAt }).id;
}

/**
 * Uses the same window as the stored offers, so the time that the page shows fits theirs.
 */
const expiry = (world: World) => toIso(world.now().getTime() + PRICE_WINDOW);

export function searchHotels(world: World, event: EventRow, sent: Record<string, unknown>) {
  const { check_in, check_out, currency = "GBP", occupancies = [{}], place_id, show_all } = sent;
  // Each occupancy is a room, and none sent means one room. A missing day becomes the text
  // "undefined" here, which does no harm: nightsOf makes NaN of it, and the check below refuses
  // it.
  const stay = {
    check_in: String(check_in),
    check_out: String(check_out),
    rooms: (occupancies as Party[]).length,
    currency: String(currency),
  };
  const nights = nightsOf(stay);
  // Days in this form sort as text, so they can be compared with today in UTC. From 2025-03-01,
  // leaving on 2025-03-31 is 30 nights and passes, while 2025-04-01 is one too many.
  refuseFields({
    check_in: (!isDay(check_in) || check_in < toIso(world.now()).slice(0, 10)) && "Choose a day from today on",
    check_out: (!isDay(check_out) || !(nights > 0 && nights <= STAY_LIMIT)) && "Choose a stay of 1 to 30 nights",
    occupancies: (occupancies as Party[]).some(lacksAge) && "Choose the age of each child",
  });
  const place = placeOf(place_id);
  const { city = "", latitude, longitude } = event.venue ?? {};
  // A chosen place goes before the event's venue. With neither a place nor a venue's coordinates
  // there is nothing to search around, hence the 422.
  const at = place ?? (latitude && longitude ? { latitude, longitude } : undefined);
  if (!at) throw new Refusal(422, "Choose a place to stay near");
  const town = place?.name ?? city;
  const shown = show_all ? HOTELS : HOTELS.slice(0, FIRST_RESULTS);
  const keep = offerFor(world, event, "hotels");
  return {
    expires_at: expiry(world),
    partial: false,
    has_more: shown.length < HOTELS.length,
    hotels: shown.map((hotel) => {
      // Each rate shown becomes an offer of its own: a first search of 8 hotels with 3 rooms
      // stores 24, and showing all stores new ones for all.
      const rates = ratesOf(hotel, stay).map((rate) => ({
        ...rate,
        offer_ref: keep({
          outcome: hotel.outcome,
          price: rate.total,
          freeUntil: freeUntilOf(rate),
          trip: tripOf(hotel, rate, stay, town, at),
        }),
      }));
      return { ...propertyOf(hotel, town, at), rates };
    }),
  };
}

export function searchFlights(world: World, event: EventRow, sent: Record<string, unknown>) {
  const { outbound_date, return_date, currency = "GBP", passengers = {} } = sent;
  const [from, to] = [placeOf(sent.origin), placeOf(sent.destination)];
  // The code below takes both places as found, so it relies on refuseFields not returning when a
  // field has a message.
  refuseFields({
    origin: !from && "Choose where you fly from",
    destination: (!to || from === to) && "Choose where you fly to",
    outbound_date: (!isDay(outbound_date) || outbound_date < toIso(world.now()).slice(0, 10)) && "Choose a later day",
    return_date: !!return_date && String(return_date) < String(outbound_date) && "Choose a day after the departure",
    passengers: lacksAge(passengers as Party) && "Choose the age of each child",
  });
  const keep = offerFor(world, event, "flights");
  // A missing return day must become an empty text. String alone would make it "undefined", which
  // counts as a day and would add a way back.
  const options = flightOptions({
    from: from!,
    to: to!,
    outbound_date: String(outbound_date),
    return_date: String(return_date ?? ""),
    travellers: sizeOf(passengers as Party),
    currency: String(currency),
  });
  // Both sides of arrives_before_event are read as UTC, as neither text names a zone. A refundable
  // fare has no last moment for free cancellation, hence Infinity. Five flights with two fares
  // each store ten offers.
  return {
    expires_at: expiry(world),
    partial: false,
    flights: options.map(({ flight, slices, itinerary, fares }, index) => ({
      id: String(index + 1),
      arrives_before_event: Date.parse(`${slices[0]!.arrival_local}Z`) < fromApiTime(event.startDate),
      slices,
      fares: fares.map((fare) => ({
        ...fare,
        offer_ref: keep({
          outcome: flight.outcome,
          price: fare.total,
          freeUntil: fare.refundable ? Infinity : 0,
          trip: {
            itinerary,
            terms: {
              refundable_tag: fare.refundable ? "RFN" : "NRFN",
              change_fee: fare.fare_summary.changeable ? fare.fare_summary.change_fee : null,
            },
          },
        }),
      })),
    })),
  };
}

export function findPlaces(type: TravelType, term: string) {
  // Fewer than two characters find nothing, as one letter would match nearly every place. For
  // hotels only the place's name is searched; for flights its code and airport count too, and the
  // answer's name is then the airport's.
  const wanted = term.trim().toLowerCase();
  if (wanted.length < 2) return [];
  return PLACES.filter(({ name, code, airport }) =>
    [name, type === "flights" ? `${code} ${airport}` : ""].some((text) => text.toLowerCase().includes(wanted)),
  ).map(({ id, name, code, airport, country }) =>
    type === "flights" ? { id, code, name: airport, city: name, country } : { id, name, country },
  );
}
