/*
 * Turns found flights into list items and narrows them to those that the filters let through.
 * arrangeFlights drops the fares that don't fit before flightItem reckons the cheapest price, then
 * tests the whole flight and hands what is left to rankTravelOffers for sorting. Nothing here
 * keeps state between calls, and the lists passed in stay as they were.
 */
import { baggageAllowance, rankTravelOffers, toFlightLeg, type FlightLeg, type FlightSort } from "./flights";
import type { Fare, FoundFlight } from "./travel-client";

export const DAY_PARTS = ["any", "morning", "afternoon", "evening", "night"] as const;
type DayPart = (typeof DAY_PARTS)[number];

/**
 * Null, false, "any" and an empty list each switch their filter off.
 */
interface FlightFilters {
  sort: FlightSort;
  maxStops: number | null;
  isWithCarryOn: boolean;
  isWithCheckedBag: boolean;
  leaves: DayPart;
  maxMinutes: number | null;
  /** None for all. */
  airlines: string[];
}

export const NO_FILTERS: FlightFilters = {
  sort: "best",
  maxStops: null,
  isWithCarryOn: false,
  isWithCheckedBag: false,
  leaves: "any",
  maxMinutes: null,
  airlines: [],
};

export interface FlightItem {
  id: string;
  flight: FoundFlight;
  legs: FlightLeg[];
  fares: Fare[];
  cheapest: number | null;
  minutes: number | null;
}

export function flightItem(flight: FoundFlight, fares = flight.fares): FlightItem {
  const legs = flight.slices.map(toFlightLeg);
  // Fares without a price are left out, as a null would count as 0 in the minimum.
  const prices = fares.flatMap(({ total }) => total.amount ?? []);
  const durations = legs.map(({ durationMinutes }) => durationMinutes);
  return {
    id: flight.id,
    flight,
    legs,
    fares,
    cheapest: prices.length ? Math.min(...prices) : null,
    minutes: durations.includes(null) ? null : durations.reduce<number>((sum, each) => sum + each!, 0),
  };
}

const airlinesOf = (legs: FlightLeg[]) => legs.flatMap(({ segments }) => segments.map(({ carrier }) => carrier));

export const allAirlines = (flights: readonly FoundFlight[]): string[] =>
  [...new Set(flights.flatMap((flight) => airlinesOf(flight.slices.map(toFlightLeg))))].filter(Boolean);

/** Night is from 22:00 to 05:00. */
function dayPartOf(departure: string): DayPart {
  // In "2027-05-01T08:00" characters 11 and 12 give the hour, 8, so morning.
  const hour = Number(departure.slice(11, 13));
  if (hour >= 22 || hour < 5) return "night";
  return hour < 12 ? "morning" : hour < 17 ? "afternoon" : "evening";
}

/** The flights that fit, with the fares that fit, in order. */
export function arrangeFlights(
  flights: readonly FoundFlight[],
  filters: FlightFilters,
  orders?: Partial<Record<string, string[]>>,
): FlightItem[] {
  const { maxStops, isWithCarryOn, isWithCheckedBag, leaves, maxMinutes, airlines } = filters;
  // A filter that is on fails an unknown allowance, and 0 checked bags too.
  const fits = (fare: Fare) => {
    const { carryOn, checked } = baggageAllowance(fare);
    return (!isWithCarryOn || carryOn) && (!isWithCheckedBag || !!checked);
  };
  // One leg of unknown length makes minutes null, which fails whatever limit is set. Stops are
  // tested for every leg, the time of day only for the first.
  const items = flights
    .map((flight) => flightItem(flight, flight.fares.filter(fits)))
    .filter(
      ({ fares, legs, minutes }) =>
        fares.length > 0 &&
        legs.every(({ stops }) => maxStops === null || stops <= maxStops) &&
        (leaves === "any" || dayPartOf(legs[0]?.departure ?? "") === leaves) &&
        (maxMinutes === null || (minutes ?? Infinity) <= maxMinutes) &&
        (!airlines.length || airlinesOf(legs).every((name) => airlines.includes(name))),
    );
  return rankTravelOffers(items, filters.sort, orders);
}
