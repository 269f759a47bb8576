/*
 * Pins down how durations are read, bookings divided into directions, baggage counted, arrivals
 * judged, offers ranked and prices added up. The flight helper turns a short sketch into a
 * BookedSegment through parse, so an itinerary fits on one line of a table. No test changes
 * anything that another one reads, so their order doesn't matter.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import {
  arrivalBeforeEvent,
  baggageAllowance,
  BookedSegment,
  fareBreakdownRows,
  itineraryLegs,
  parseDurationMinutes,
  rankTravelOffers,
  splitIntoLegs,
  TravelPrice,
} from "./flights";

// "0" and a bare "PT" give null instead of 0, as they count as unknown.
test.each([
  ["PT2H30M", 150],
  ["P1DT2H", 1560],
  ["2h 5m", 125],
  ["45m", 45],
  ["90", 90],
  [61.4, 61],
  ["0", null],
  ["PT", null],
  ["soon", null],
  [null, null],
])("%s lasts %s minutes", (written, minutes) => expect(parseDurationMinutes(written)).toBe(minutes));

/** "AB 1 08:00 10:00": from A to B on the first, perhaps with a direction at the end. */
function flight(sketch: string): BookedSegment {
  // The first word is taken apart letter by letter, so airports have one-letter codes here.
  const [[originCode, destinationCode] = "", day = "1", leaves, arrives, direction] = sketch.split(" ");
  // Without a clock time this gives undefined, so "AB" alone is a flight with no times.
  const at = (clock?: string) => clock && `2027-05-${day.padStart(2, "0")}T${clock}:00`;
  return parse(BookedSegment, {
    originCode,
    destinationCode,
    departureTime: at(leaves),
    arrivalTime: at(arrives),
    direction,
    flightNumber: originCode,
  });
}

// Legs are written as their flights run together: "BCCA" is B to C, then C to A. In the stretch by
// land, B is left after 13 hours and again after 20, and the longer stop wins.
test.each<[string, string[], string[], string?]>([
  ["turns at the farthest airport", ["AB", "BA"], ["AB", "BA"]],
  ["turns where the trip was to go", ["AB", "BC", "CA"], ["AB", "BCCA"], "B"],
  ["turns at the farthest of several", ["AB", "BC", "CB", "BA"], ["ABBC", "CBBA"]],
  [
    "with a stretch by land, turns at the longest stop",
    ["AB 1 08:00 09:00", "BC 1 22:00 23:00", "DB 3 08:00 09:00", "BA 4 05:00 06:00"],
    ["ABBCDB", "BA"],
  ],
  ["goes one way", ["AB", "BC"], ["ABBC"]],
  ["says it itself", ["AB 1 08:00 09:00 outbound", "BC", "CA 3 08:00 09:00 inbound"], ["ABBC", "CA"]],
])("an itinerary that %s", (_, sketches, legs, destination) => {
  const found = splitIntoLegs(sketches.map(flight), destination);
  expect(found.map((leg) => leg.map((each) => each.originCode + each.destinationCode).join(""))).toEqual(legs);
});

test("a leg counts its flights and waits, and the whole span where one of them is unknown", () => {
  // 2 hours of flight, 20.5 of waiting and 1 of flight make 23.5.
  const [leg] = itineraryLegs(["AB 1 08:00 10:00", "CD 2 06:30 07:30"].map(flight));
  expect(leg).toMatchObject({ durationMinutes: 23.5 * 60, stops: 1, dayOffset: 1 });
  expect(leg!.layovers).toMatchObject([{ airport: "B", minutes: 20.5 * 60, changeAirport: true, overnight: true }]);
  // "BC 1" has no departure, so the wait is unknown and the span from 08:00 to 12:00 counts: 240
  // minutes.
  const unknown = { ...flight("BC 1"), duration: "PT1H", arrivalTime: "2027-05-01T12:00:00" };
  expect(itineraryLegs([flight("AB 1 08:00 10:00"), unknown])[0]?.durationMinutes).toBe(240);
});

test("baggage is read in both of its forms", () => {
  expect(baggageAllowance({ bags: { carry_on: true, checked_pieces: 0 } })).toEqual({ carryOn: true, checked: 0 });
  // The entry without a count stands for one piece, and the cabin bag isn't counted.
  const included = [{ bagType: "CHECKED", pieces: 1 }, { bagType: "checked_bag" }, { bagType: "cabin", pieces: 1 }];
  expect(baggageAllowance({ baggage: { included } })).toEqual({ carryOn: null, checked: 2 });
  expect(baggageAllowance({ baggage: { hasCheckedBag: false } }).checked).toBe(0);
  expect(baggageAllowance({})).toEqual({ carryOn: null, checked: null });
});

test("a flight that lands after the start never counts as in time", () => {
  const legs = itineraryLegs([flight("AB 1 08:00 10:00")]);
  const unknown = { arrivesBeforeEvent: null };
  // From 10:00 to 19:30 is 9.5 hours, rounded down.
  expect(arrivalBeforeEvent(unknown, legs, "2027-05-01 19:30:00")).toEqual({ arrivesBefore: true, hours: 9 });
  expect(arrivalBeforeEvent(unknown, legs, "2027-05-01 09:00:00")).toBeNull();
  expect(arrivalBeforeEvent({ arrivesBeforeEvent: false }, legs, "2027-05-01 09:00:00")?.arrivesBefore).toBe(false);
});

test("offers without a price or a duration come last, and the server's own order goes before all", () => {
  const items = [
    { id: "unknown", cheapest: null, minutes: null },
    { id: "slow", cheapest: 50, minutes: 600 },
    { id: "fast", cheapest: 200, minutes: 100 },
    { id: "fair", cheapest: 80, minutes: 150 },
  ];
  // For "best" the least price is 50 and the least time 100: fair scores 1.6 + 1.5 = 3.1, fast 4 +
  // 1 = 5, slow 1 + 6 = 7.
  const order = (...given: [Parameters<typeof rankTravelOffers>[1], Record<string, string[]>?]) =>
    rankTravelOffers(items, ...given).map(({ id }) => id);
  expect(order("cheapest")).toEqual(["slow", "fair", "fast", "unknown"]);
  expect(order("fastest")).toEqual(["fast", "fair", "slow", "unknown"]);
  expect(order("best")).toEqual(["fair", "fast", "slow", "unknown"]);
  expect(order("cheapest", { cheapest: ["fast", "slow"] }).slice(0, 2)).toEqual(["fast", "slow"]);
});

test("a price lists what costs something, and takes the voucher off", () => {
  const price = parse(TravelPrice, {
    fare: 100,
    taxes: 0,
    fees: 0,
    seats: 0,
    bags: "32",
    voucher_discount: 10,
    currency: "GBP",
  });
  // seat is false, so the label goes with the bags.
  const extras = [{ label: "Checked bag", seat: false }];
  const rows = fareBreakdownRows(
    price,
    extras,
    (amount) => `£${amount}`,
    (key) => key,
  );
  expect(rows.map(({ id, amount, detail }) => [id, amount, detail].filter(Boolean).join(" "))).toEqual([
    "fare £100",
    "taxes £0",
    "bags £32 Checked bag",
    "voucher −£10",
  ]);
  expect(price.total).toBe(122);
  // Without taxes there is no sum to trust, so the total stays unknown.
  expect(parse(TravelPrice, { fare: 100, currency: "GBP" }).total).toBeNull();
  // A total that was sent stands, though the parts make 341.
  expect(parse(TravelPrice, { fare: "310.00", taxes: "31.00", total: "340.00" }).total).toBe(340);
});
