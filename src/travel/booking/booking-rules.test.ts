/*
 * Checks the rules behind travel booking by calling their functions directly, without a page or a
 * server. Most bookings and rates are written as the server sends them and go through readBooking
 * or parse first, so a case covers the reading as well as the rule built on it. Dates are fixed
 * strings, which keeps the expected days independent of the day of the run.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { findAlsoBooked } from "./also-booked";
import { groupRatesByRoom, guestSentiment, HotelRate, hotelDistanceKm } from "./hotels";
import { initialTravelSearch } from "./search-state";
import { buildStayCalendar } from "./stay-calendar";
import { readBooking } from "./travel-client";
import { newTravellers, toHoldRequest } from "./travellers";

const REFERENCE = "0123456789abcdef0123456789";

// The columns are isHotel, the earliest day, the event's first and last day, then the expected
// outbound and inbound. An event on 2 and 3 May gives 1 to 4 May, a day on either side. When
// outbound has to move to 2 May, the day after a 1 May event is 2 May as well: a flight then has
// no way back, while a stay still gets its one night. The last row stops at 30 nights.
test.each([
  ["the day before the event", true, "2027-05-01", "2027-05-02", "2027-05-03", "2027-05-01", "2027-05-04"],
  ["tomorrow for an event that starts today", true, "2027-05-01", "2027-05-01", "", "2027-05-02", "2027-05-03"],
  ["one way, where the day after is no later", false, "2027-05-01", "2027-05-01", "", "2027-05-02", ""],
  ["a stay of the longest length", true, "2027-05-01", "2027-05-02", "2027-09-01", "2027-05-01", "2027-05-31"],
])("a search starts with %s", (_, isHotel, earliest, first, last, outbound, inbound) => {
  const search = initialTravelSearch(isHotel, earliest, "GBP", first, last);
  expect(search).toMatchObject({ outbound, inbound, oneWay: !inbound });
});

test("a hold leaves out what wasn't entered", () => {
  const search = initialTravelSearch(false, "2027-05-01", "GBP", "2027-05-02", "");
  const holder = { first_name: "Ida", last_name: "Berg", email: "", phone: " +44 1 " };
  // The beds are out of order on purpose; the hotel request below has to list them sorted.
  const draft = { ...newTravellers(false, search, holder), beds: [7, 2, 5] };
  draft.travellers[0]!.loyalty_programs = [
    { airline_code: "AB", program_number: "" },
    { airline_code: "NW", program_number: "7" },
  ];
  const flight = toHoldRequest(false, "offer", draft);
  expect(flight).toMatchObject({ holder: { phone: "+44 1" } });
  // toMatchObject compares arrays by length too, so this proves that the loyalty row without a
  // number is gone.
  expect(flight).toMatchObject({ passengers: [{ document: {}, loyalty_programs: [{ program_number: "7" }] }] });
  // Searched as text because toMatchObject would let an extra key pass unnoticed.
  expect(JSON.stringify(flight)).not.toContain("remarks");
  expect(toHoldRequest(true, "offer", draft)).toMatchObject({ bed_type_ids: [2, 5, 7], guests: [{ room: 1 }] });
});

// Each change replaces whole fields of the colleague's booking, which otherwise overlaps by the
// night of 2 May. Check-out day is free: a stay from 3 May doesn't clash with one that ends then.
test.each([
  ["a colleague's booking for one of the nights", {}, ["Ida Berg"]],
  ["a stay that begins when this one ends", { stay: { check_in: "2027-05-03", check_out: "2027-05-04" } }, undefined],
  ["a price that is only held", { status: "held" }, undefined],
  ["somebody else's stay", { passengers: [{ first_name: "Ida", last_name: "Moss" }] }, undefined],
])("before a stay is paid, the team hears of what is booked already: %s", (_, change, people) => {
  const passengers = [{ first_name: "Ida", last_name: "Berg" }];
  const stay = { check_in: "2027-05-01", check_out: "2027-05-03" };
  const own = readBooking({ booking_ref: "1", status: "held", stay, passengers });
  const theirs = { booking_ref: "2", status: "confirmed", stay: { ...stay, check_in: "2027-05-02" }, passengers };
  expect(findAlsoBooked(own, [own, readBooking({ ...theirs, ...change })])?.people).toEqual(people);
});

// Reasons run from the newest to the oldest. A changed contact on top of a held price still counts
// as held, while a requested booking on top keeps "reserved". The last row shows that an old
// price_held doesn't revive a declined booking.
test.each([
  ["reserved", ["holder_amendment_applied", "price_held"], "held"],
  ["reserved", ["booking_requested", "price_held"], "reserved"],
  ["lapsed", ["hold_expired"], "expired"],
  ["declined", ["price_held"], "declined"],
])('a booking that is "%s" after %j counts as %s', (status, reasons, state) => {
  const history = reasons.map((reason, id) => ({ id, reason, to: status }));
  expect(readBooking({ booking_ref: "1", status, history })).toMatchObject({ status: state });
});

test("a distance is the hotel's own word, else that between two positions", () => {
  const venue = { latitude: 51.4559, longitude: -2.5953 };
  const bath = { distanceKm: null, latitude: 51.3811, longitude: -2.359 };
  // Zero is a real distance, so only null may lead to the calculation from positions.
  expect(hotelDistanceKm({ ...bath, distanceKm: 0 }, venue)).toBe(0);
  expect(hotelDistanceKm(bath, venue)).toBeCloseTo(18.4, 0);
  expect(hotelDistanceKm({ ...bath, latitude: null }, venue)).toBeNull();
});

test("what can't be shown of the guests' opinions is left out", () => {
  // A rating sent as text becomes a number; 10.5 and the category without a name are dropped.
  const categories = [{ name: "Staff", rating: "9.1" }, { name: "Pool", rating: 10.5 }, { rating: 8 }];
  expect(guestSentiment({ categories, pros: [" Quiet ", ""] })).toEqual({
    categories: [{ name: "Staff", score: 9.1 }],
    pros: ["Quiet"],
    cons: [],
  });
  expect(guestSentiment({ pros: [" "], cons: [] })).toBeNull();
});

test("rates of one room stand together, the cheapest first", () => {
  const rate = (name: string, amount: number) =>
    parse(HotelRate, { offerRef: `${name} ${amount}`, roomDetails: { name }, total: { amount, currency: "GBP" } });
  // Names are compared without case and outer spaces, which makes two rooms of four rates. Double
  // comes first because its cheapest rate, 60, is below Twin's 70.
  const groups = groupRatesByRoom([rate("Twin", 90), rate("Double", 120), rate("TWIN ", 70), rate("double", 60)]);
  expect(groups.map(({ offers }) => offers.map(({ offerRef }) => offerRef))).toEqual([
    ["double 60", "Double 120"],
    ["TWIN  70", "Twin 90"],
  ]);
});

test("a calendar has each journey under its own number, and texts that can't break out of their line", () => {
  const labels = { stay: "Stay", flight: "Flight" };
  const stay = readBooking({
    booking_ref: REFERENCE,
    stay: { check_in: "2027-05-01", check_out: "2027-05-03", room_name: "Twin; quiet" },
    property: { name: "Old, Mill\nEND:VEVENT" },
  });
  // Split into lines, so toContain below needs a whole line to match. The line break in the
  // hotel's name must come out as a backslash and an n, leaving END:VEVENT inside the summary.
  const calendar = buildStayCalendar(stay, "hotels", labels)!.split("\r\n");
  expect(calendar).toContain("DTEND;VALUE=DATE:20270503");
  expect(calendar).toContain(String.raw`SUMMARY:Stay: Old\, Mill\nEND:VEVENT`);
  expect(calendar).toContain(String.raw`DESCRIPTION:Twin\; quiet\n${REFERENCE}`);

  const there = { originCode: "A", destinationCode: "B", departureTime: "2027-05-01T08:00", direction: "outbound" };
  const back = { originCode: "B", destinationCode: "A", departureTime: "2027-05-03T08:00", direction: "inbound" };
  const itinerary = [there, { ...back, arrivalTime: "2027-05-03T09:30" }];
  const flights = buildStayCalendar(readBooking({ booking_ref: REFERENCE, itinerary }), "flights", labels);
  // Both legs make one event with one UID, and it ends when the last leg lands.
  expect(flights?.match(/UID:.*/g)).toEqual([`UID:${REFERENCE}-1@travel`]);
  expect(flights).toContain("DTEND:20270503T093000\r\n");
  expect(buildStayCalendar(readBooking({ booking_ref: REFERENCE }), "hotels", labels)).toBeNull();

  // By the clocks it lands before it left.
  const overDateLine = { ...there, departureTime: "2027-05-01T17:00", arrivalTime: "2027-05-01T11:00" };
  const endOf = (flight: object) =>
    /DTEND:(\w+)/.exec(
      buildStayCalendar(readBooking({ booking_ref: REFERENCE, itinerary: [flight] }), "flights", labels)!,
    )?.[1];
  // The duration counts before the clock times: 17:00 plus ten hours is 03:00 on the next day.
  // Without it, an arrival at 11:00 lies before the departure, and the event gets no end.
  expect(endOf({ ...overDateLine, duration: "PT10H" })).toBe("20270502T030000");
  expect(endOf(overDateLine)).toBeUndefined();
});

// A name beside a stay is taken as the hotel's unless property has its own, which wins. Without a
// stay it is only the trip's name, and no hotel is made of it.
test.each([
  [{ stay: {}, name: "Harbour Hotel", address: "1 Quay" }, "Harbour Hotel"],
  [{ stay: {}, name: "Two nights", property: { name: "Harbour Hotel" } }, "Harbour Hotel"],
  [{ name: "To Oslo" }, undefined],
])("a stay names its hotel, wherever that is sent (%#)", (sent, name) => {
  expect(readBooking({ booking_ref: REFERENCE, ...sent }).property?.name).toBe(name);
});
