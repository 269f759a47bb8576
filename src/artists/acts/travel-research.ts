// What Orin is asked to look for, from what is known of an act.
import { formatISO, parseISO, addDays, isValid } from "date-fns";
import type { ExtractedDataPoint } from "@/workspace/field-records";
import type { FindFlightsRequest } from "@/workspace/research-runs";
import type { ArtistBooking } from "../artists";

type Fact = Pick<ExtractedDataPoint, "entityType" | "entityLabel" | "entityValue">;

/**
 * The patterns are in lower case because the text is lowered before it is tested. The keys are
 * used as they stand in the hotel request and as the values of the form's checkboxes, so renaming
 * one changes all of these.
 */
export const HOTEL_WISHES = {
  petFriendly: /pet|dog|cat/,
  balconyRequired: /balcon/,
  poolRequired: /\bpool\b/,
  gymRequired: /\bgym\b|fitness/,
  accessibility: /accessib|wheelchair|disabled access/,
};
export type HotelWish = keyof typeof HOTEL_WISHES;

/** What an act's wishes and riders say about its hotel. */
export function hotelPreferencesFromRequirements(
  { accommodationRequirements }: Pick<ArtistBooking, "accommodationRequirements">,
  facts: readonly Fact[],
) {
  // Facts of other types are left out, so their words can't switch on a wish.
  const required = facts.filter(({ entityType }) => entityType === "requirement");
  // A fact's value is searched as JSON, whatever its shape, so the names of its keys are searched
  // as well.
  const text = [
    accommodationRequirements,
    ...required.map(({ entityLabel, entityValue }) => `${entityLabel} ${JSON.stringify(entityValue)}`),
  ]
    .join("\n")
    .toLowerCase();
  const wishes = Object.entries(HOTEL_WISHES).map(([name, words]) => [name, words.test(text)]);
  // The first match counts: "a 4-star hotel" gives 4, and a text without 3 to 5 stars gives the
  // default of 4.
  return {
    minStarRating: Number(/([3-5])\s*-?\s*(★|star)/.exec(text)?.[1] ?? 4),
    ...(Object.fromEntries(wishes) as Record<HotelWish, boolean>),
    additionalNotes: "",
  };
}

/** The nights that are booked, else those around the show. */
export function defaultStayDates({
  checkInDate,
  checkOutDate,
  date,
}: Pick<ArtistBooking, "checkInDate" | "checkOutDate" | "date">) {
  // Both dates must be there. If only one is, it is set aside and both come from the show.
  if (checkInDate && checkOutDate) return { checkIn: checkInDate, checkOut: checkOutDate };
  // Cutting off any time leaves a plain day, which `parseISO` reads as local midnight, so the day
  // can't shift with a time zone.
  const show = parseISO(date.slice(0, 10));
  // `formatISO` throws on an invalid date, so an empty or unreadable one must be caught first. A
  // show on 2025-06-10 gives 2025-06-09 for -1.
  const beside = (days: number) => (isValid(show) ? formatISO(addDays(show, days), { representation: "date" }) : "");
  return { checkIn: beside(-1), checkOut: beside(1) };
}

export interface FlightSearch {
  origin: string;
  destination: string;
  departDate: string;
  arriveBy: string;
  /** Empty for one way. */
  returnDate: string;
  adults: number | null;
  children: number | null;
  infants: number | null;
  cabinClass: FindFlightsRequest["cabinClass"];
  /**
   * Null sets no limit, while 0 allows no stops at all.
   */
  maxStops: number | null;
  budgetCents: number | null;
  notes: string;
}

/**
 * Optional parts are spread in only when filled, since spreading an empty string, null or 0 adds
 * no key. `maxStops` is compared with null instead, so that 0 survives. A return date adds a
 * second leg with the two places swapped.
 */
export function flightRequest(bookingId: string, search: FlightSearch): FindFlightsRequest {
  const [origin, destination] = [search.origin.trim(), search.destination.trim()];
  const { departDate, arriveBy, returnDate, adults, children, infants, maxStops, budgetCents } = search;
  const additionalNotes = search.notes.trim();
  return {
    kind: "find_flights",
    subject: { type: "event_talent_booking", bookingId },
    legs: [
      { origin, destination, departDate, ...(arriveBy.trim() && { arriveBy: arriveBy.trim() }) },
      ...(returnDate ? [{ origin: destination, destination: origin, departDate: returnDate }] : []),
    ],
    passengers: { adults: adults ?? 1, ...(children && { children }), ...(infants && { infants }) },
    cabinClass: search.cabinClass,
    constraints: { ...(maxStops !== null && { maxStops }), ...(additionalNotes && { additionalNotes }) },
    ...(budgetCents && { budget: { perPassengerAmountCents: budgetCents, currency: "GBP" } }),
    resultLimit: 6,
  };
}
