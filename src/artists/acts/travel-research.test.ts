/*
 * Checks how an act's booking and riders become search requests: the hotel wishes read from free
 * text, the dates assumed when no nights are booked, and the flight request built from a filled-in
 * form.
 */
import { expect, test } from "vitest";
import {
  defaultStayDates,
  flightRequest,
  hotelPreferencesFromRequirements,
  type FlightSearch,
} from "./travel-research";

// Only 3 to 5 stars are read from the text, so "2 star" leaves the usual 4.
test.each([
  ["a 4-star hotel with a swimming pool", { minStarRating: 4, poolRequired: true, petFriendly: false }],
  ["5 ★, pools", { minStarRating: 5, poolRequired: false }],
  ["2 star, catering", { minStarRating: 4, petFriendly: true }],
])("a rider that says %s asks for such a hotel", (wish, expected) => {
  // The same wish must be found whether it stands in the booking or in a requirement taken from a
  // document, so each row is tried both ways.
  const fact = { entityType: "requirement", entityLabel: "Hotel", entityValue: { text: wish } };
  expect(hotelPreferencesFromRequirements({ accommodationRequirements: wish }, [])).toMatchObject(expected);
  expect(hotelPreferencesFromRequirements({ accommodationRequirements: "" }, [fact])).toMatchObject(expected);
});

test("without nights an act stays from the day before its show to the day after", () => {
  const booking = { checkInDate: null, checkOutDate: null, date: "2025-06-10" };
  expect(defaultStayDates(booking)).toEqual({ checkIn: "2025-06-09", checkOut: "2025-06-11" });
  // Without a show date there is nothing to count from, and the dates stay empty rather than
  // throwing.
  expect(defaultStayDates({ ...booking, date: "" })).toEqual({ checkIn: "", checkOut: "" });
});

test("a flight search names only what was filled in, and a return is a second leg", () => {
  const search: FlightSearch = {
    origin: " Oslo ",
    destination: "Bristol",
    departDate: "2025-06-09",
    arriveBy: "",
    returnDate: "2025-06-11",
    adults: null,
    children: 0,
    infants: null,
    cabinClass: "economy",
    maxStops: 0,
    budgetCents: null,
    notes: " ",
  };
  // The blank notes, empty arrival time, null budget and 0 children all leave no key behind.
  // `maxStops` of 0 stays, as it asks for a direct flight, and missing adults become 1.
  expect(flightRequest("7", search)).toEqual({
    kind: "find_flights",
    subject: { type: "event_talent_booking", bookingId: "7" },
    legs: [
      { origin: "Oslo", destination: "Bristol", departDate: "2025-06-09" },
      { origin: "Bristol", destination: "Oslo", departDate: "2025-06-11" },
    ],
    passengers: { adults: 1 },
    cabinClass: "economy",
    constraints: { maxStops: 0 },
    resultLimit: 6,
  });
});
