/*
 * Works out the flights between two places from a fixed list of sketches, distances and days,
 * without storing anything. journey makes one or two segments for a direction, with times in
 * milliseconds. These are then written in two forms: slices for search answers and a flat
 * itinerary for the booking. flightOptions joins both with the fares, and its caller turns each
 * fare into an offer.
 */
import { HOUR, MINUTE } from "../../clock.ts";
import { toIso } from "../../times.ts";
import type { Outcome } from "./offers.ts";
import { distanceBetween, placeOf, type PlaceRow } from "./places.ts";
import { priceIn } from "./prices.ts";

interface FlightSketch {
  carrier: string;
  code: string;
  /** The hour at which it leaves. */
  hour: number;
  /** What it costs beside the others. */
  share: number;
  via?: string;
  outcome?: Outcome;
}

/**
 * searchFlights numbers its answers in this order, from 1. The hour also enters the flight number
 * and, when later than 18, lowers the seats shown as remaining from 9 to 3.
 */
export const FLIGHTS: FlightSketch[] = [
  { carrier: "Albion Air", code: "AB", hour: 7, share: 1.2 },
  { carrier: "Northway", code: "NW", hour: 11, share: 1, outcome: "retimed" },
  { carrier: "Skylark", code: "SK", hour: 15, share: 0.8, via: "AMS" },
  { carrier: "Continental Wings", code: "CW", hour: 19, share: 0.95, outcome: "dearer" },
  { carrier: "Lowfare Express", code: "LX", hour: 22, share: 0.6, via: "DUB", outcome: "refused" },
];

/**
 * Without the zone: "2025-03-01T07:00:00". Whoever needs the moment again must add the Z, as
 * retime and searchFlights do.
 */
const localTime = (at: number) => toIso(at).slice(0, 19);

/** One flight without a stop, its times as the airports' clocks would have them if all showed the same. */
function segment(flight: FlightSketch, from: PlaceRow, to: PlaceRow, leaves: number) {
  // A distance of 700 takes 700 / 13 + 40, about 93.8 minutes, rounded to the nearest five: 95.
  // The flight number rests on the hour and the length of the origin's name, so code AB at 7 from
  // a place of seven letters is AB156.
  const minutes = Math.round((distanceBetween(from, to) / 13 + 40) / 5) * 5;
  return {
    flight_number: `${flight.code}${100 + flight.hour * 7 + from.name.length}`,
    carrier: { name: flight.carrier, code: flight.code },
    origin: from,
    destination: to,
    leaves,
    arrives: leaves + minutes * MINUTE,
    minutes,
  };
}

function journey(flight: FlightSketch, from: PlaceRow, to: PlaceRow, day: string) {
  const leaves = Date.parse(`${day}T00:00:00Z`) + flight.hour * HOUR;
  const via = placeOf(flight.via);
  // A stop that is itself one of the two ends is left out, and the flight goes straight. So the
  // list holds at least one segment, which sliceOf counts on.
  if (!via || via === from || via === to) return [segment(flight, from, to, leaves)];
  const first = segment(flight, from, via, leaves);
  // The second leg follows the landing of the first by 55 minutes: landed at 16:30, it leaves at
  // 17:25.
  return [first, segment(flight, via, to, first.arrives + 55 * MINUTE)];
}

type Segments = ReturnType<typeof journey>;
/**
 * A place's own name becomes the city, and its airport's name takes the field "name".
 */
const airportOf = ({ code, name, airport }: PlaceRow) => ({ code, city: name, name: airport });

/** As search answers describe one direction. */
const sliceOf = (segments: Segments, direction: string) => ({
  direction,
  origin: airportOf(segments[0]!.origin),
  destination: airportOf(segments.at(-1)!.destination),
  departure_local: localTime(segments[0]!.leaves),
  arrival_local: localTime(segments.at(-1)!.arrives),
  duration_minutes: (segments.at(-1)!.arrives - segments[0]!.leaves) / MINUTE,
  stops: segments.length - 1,
  segments: segments.map((each) => ({
    flight_number: each.flight_number,
    carrier: each.carrier,
    operating_carrier: each.carrier,
    origin_code: each.origin.code,
    destination_code: each.destination.code,
    departure_local: localTime(each.leaves),
    arrival_local: localTime(each.arrives),
    duration_minutes: each.minutes,
    aircraft: "A320",
  })),
  layovers: segments.slice(1).map((next, index) => ({
    airport_name: next.origin.airport,
    airport_code: next.origin.code,
    minutes: (next.leaves - segments[index]!.arrives) / MINUTE,
    change_airport: false,
    overnight: false,
  })),
});

/** As bookings list them, in a row. */
const itineraryOf = (segments: Segments) =>
  segments.map((each) => ({
    originCode: each.origin.code,
    originName: each.origin.name,
    destinationCode: each.destination.code,
    destinationName: each.destination.name,
    departureTime: localTime(each.leaves),
    arrivalTime: localTime(each.arrives),
    duration: `PT${Math.floor(each.minutes / 60)}H${each.minutes % 60}M`,
    stopCount: 0,
    carrier: each.carrier,
    flightNumber: each.flight_number,
  }));

interface FlightTrip {
  from: PlaceRow;
  to: PlaceRow;
  outbound_date: string;
  /**
   * Empty for a trip without a way back.
   */
  return_date: string;
  travellers: number;
  currency: string;
}

/**
 * The shares multiply those of the flights, and checked is the number of bags included.
 */
const FARES = [
  { family: "Light", share: 1, changeable: false, fee: 0, checked: 0, refundable: false },
  { family: "Flex", share: 1.45, changeable: true, fee: 0, checked: 1, refundable: true },
];

export function flightOptions(trip: FlightTrip) {
  const { from, to, outbound_date, return_date, travellers, currency } = trip;
  // For one traveller in one direction. A distance of 700 gives 84; the flight with share 1.2 in
  // Flex makes 146.16, rounded to 146. If priceIn leaves that as it is, two travellers there and
  // back pay 146 * 2 * 2 = 584.
  const base = 35 + distanceBetween(from, to) * 0.07;
  return FLIGHTS.map((flight) => {
    const out = journey(flight, from, to, outbound_date);
    // The way back takes the same sketch, so it leaves at the same hour. Its price is not worked
    // out apart: it doubles the fare through directions.
    const back = return_date ? journey(flight, to, from, return_date) : [];
    const directions = back.length ? 2 : 1;
    return {
      flight,
      slices: [sliceOf(out, "outbound"), ...(back.length ? [sliceOf(back, "inbound")] : [])],
      itinerary: itineraryOf([...out, ...back]),
      fares: FARES.map(({ family, share, changeable, fee, checked, refundable }) => ({
        total: {
          amount: priceIn(currency, Math.round(base * flight.share * share)) * directions * travellers,
          currency,
        },
        refundable,
        fare_summary: {
          family,
          changeable,
          change_fee: { amount: fee, currency },
          seats_remaining: flight.hour > 18 ? 3 : 9,
        },
        bags: { carry_on: true, checked_pieces: checked },
      })),
    };
  });
}
