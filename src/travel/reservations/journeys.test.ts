/*
 * Checks the rules that tidy a typed journey, move its times, name its route and choose its alert.
 * Most tests build a journey from only the fields that matter, pass it to one function and compare
 * the answer with a literal. Dates and the tidying number are fixed, so the outcome doesn't depend
 * on the day it runs.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { toTravelFormDateTime } from "./clock-text";
import { travelReservations, type TravelReservation } from "../travel-reservations";
import {
  arrivalWith,
  opsAlertOf,
  pickupContacts,
  pickupWith,
  summariseItinerary,
  tidyJourney,
  usualDays,
} from "./journeys";

/**
 * Parsing with the record's own definition, rather than casting, lets a test leave out fields. The
 * id comes first, so values could replace it.
 */
const journey = (values: object): TravelReservation => parse(travelReservations.of, { id: "1", ...values });
/**
 * Answers with the key itself, so expected lines need no catalogue: legCount with a count of 2
 * reads "2 legCount".
 */
const say = (key: string, values?: { count: number }) => (values ? `${values.count} ${key}` : key);

test("a journey is kept without blank passengers, contacts without a number, and in the airlines' capitals", () => {
  const typed = journey({
    travelerName: " Mira ",
    travelerCount: 0,
    bookingReference: "  ",
    passengerManifest: [{ name: "   " }, { name: " Ola ", passportCountry: "no" }],
    pickupNotificationRecipients: [
      { name: "Nobody", phone: " " },
      { name: "Kit", phone: " +44 1 " },
    ],
    segments: [{ flightNumber: " ba117 ", originIata: " lhr ", scheduledArrivalAt: "2026-06-15T09:30:45Z" }],
  });
  // Rows are numbered after blank ones are dropped, so Ola, typed second, ends in 1; the 7 is the
  // number passed in. Seconds become 00 and the Z moves nothing.
  expect(tidyJourney(typed, 7)).toMatchObject({
    travelerName: "Mira",
    travelerCount: 1,
    bookingReference: null,
    passengerManifest: [{ id: "travel-passenger-7-1", name: "Ola", passportCountry: "NO" }],
    pickupNotificationRecipients: [{ id: "travel-recipient-7-1", name: "Kit", phone: "+44 1" }],
    segments: [
      { segmentOrder: 1, flightNumber: "BA117", originIata: "LHR", scheduledArrivalAt: "2026-06-15 09:30:00" },
    ],
  });
});

// Days are rounded from the shift in departure: 23 hours and 14.25 hours both round to one day,
// one hour to none, which gives undefined.
test.each([
  ["on another day", "2027-01-02T09:00:00", "2027-01-02T13:00:00"],
  ["later, past midnight", "2027-01-02T00:15:00", "2027-01-02T13:00:00"],
  ["an hour later", "2027-01-01T11:00:00", undefined],
])("a flight that departs %s lands on its own day", (_, departureAt, arrivalAt) => {
  const [planned] = journey({
    segments: [{ scheduledDepartureAt: "2027-01-01 10:00:00", scheduledArrivalAt: "2027-01-01T13:00:00" }],
  }).segments;
  expect(arrivalWith(planned!, "scheduled", departureAt)).toBe(arrivalAt);
});

const flight = (flightNumber: string, originIata: string, destinationIata: string) => ({
  flightNumber,
  originIata,
  destinationIata,
});
// One leg shows its flight number. Several show the first origin, the last destination and a
// count, so AMS drops out.
test.each([
  [[], "noFlightSegments"],
  [[flight("BA117", "LHR", "")], "BA117 LHR -> tbc"],
  [[flight("", "LHR", "AMS"), flight("KL1", "AMS", "JFK")], "LHR -> JFK (2 legCount)"],
])("an itinerary of %o reads %s", (segments, line) => expect(summariseItinerary(segments, say)).toBe(line));

test.each([
  ["2026-06-15T09:30:45Z", "2026-06-15 09:30:00"],
  ["2026-06-15 18:05", "2026-06-15 18:05:00"],
  ["soon", "soon"],
  ["  ", undefined],
])("the time %s is kept as %s", (sent, kept) => expect(toTravelFormDateTime(sent)).toBe(kept));

// The pickup shifts by as much as its flight. Landing at 23:40 instead of 14:35 adds 545 minutes,
// so 15:10 becomes 00:15 the next day. Without a landing time there is no difference to add, and
// it stays.
test.each([
  ["inbound", "2027-01-06 22:00:00", "2027-01-06 23:40:00", "2027-01-07 00:15:00"],
  ["outbound", "2027-01-06 15:05:00", "2027-01-06 23:40:00", "2027-01-06 17:10:00"],
  ["inbound", "2027-01-06 22:00:00", "", "2027-01-06 15:10:00"],
])("a pickup moves with its %s flight", (travelDirection, scheduledDepartureAt, scheduledArrivalAt, due) => {
  const segments = [{ scheduledDepartureAt: "2027-01-06 13:05:00", scheduledArrivalAt: "2027-01-06 14:35:00" }];
  const planned = journey({ travelDirection, pickupDueAt: "2027-01-06 15:10:00", segments });
  const moved = journey({ segments: [{ scheduledDepartureAt, scheduledArrivalAt }] });
  expect(pickupWith(moved.segments, planned)).toBe(due);
});

// Both expected leaving times are three hours after the event's end: 06:00 gives 09:00, and 22:30
// gives 01:30 on the next date.
test("a flight home from a club night or an evening's show, and the van to it, are on the morning after", () => {
  const night = { startDate: "2027-01-01T23:00:00", endDate: "2027-01-02T06:00:00" };
  const home = usualDays(journey({ travelDirection: "outbound", segments: [{}] }), night);
  expect([home.flight(0), home.pickup]).toEqual(["2027-01-02T09:00:00", { usualDay: "2027-01-02T09:00:00" }]);
  const evening = { startDate: "2027-01-08T19:00:00", endDate: "2027-01-08T22:30:00" };
  expect(usualDays(journey({ travelDirection: "outbound" }), evening).pickup).toEqual({
    usualDay: "2027-01-09T01:30:00",
  });
  expect(usualDays(journey({ segments: [{}] }), night).flight(0)).toBe(night.startDate);
  // A departure in the small hours answers with wholeEnd instead of usualDay, as the van before it
  // may belong to the previous evening.
  const booked = journey({ travelDirection: "outbound", segments: [{ scheduledDepartureAt: "2027-01-03T00:30:00" }] });
  expect(usualDays(booked, night).pickup).toEqual({ wholeEnd: "2027-01-03T00:30:00" });
});

test("only who has a number is told of a pickup, wherever the number stands", () => {
  const drivers = [{ name: "Donna", phone: "+44 2" }];
  const contacts = (values: object) => pickupContacts(journey(values), drivers);
  expect(contacts({ pickupDriverName: "Gareth" })).toEqual([]);
  // Donna's number is found by her exact name in the drivers' list; a recipient without a name is
  // shown by number.
  expect(contacts({ pickupDriverName: "Donna", pickupNotificationRecipients: [{ name: "", phone: "+44 3" }] })).toEqual(
    ["Donna", "+44 3"],
  );
});

// The last two rows differ only in the journey's own status, which is looked at before its
// flights.
test.each([
  [{}, "none"],
  [{ pickupStatus: "needed" }, "watch"],
  [{ pickupStatus: "assigned", driverDispatchStatus: "not_sent" }, "watch"],
  [{ visaStatus: "issue" }, "action_required"],
  [{ segments: [{ status: "cancelled" }] }, "action_required"],
  [{ segments: [{ status: "cancelled" }], status: "cancelled" }, "none"],
])("a journey with %o has the alert %s", (values, alert) => expect(opsAlertOf(journey(values))).toBe(alert));
