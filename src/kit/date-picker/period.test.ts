/*
 * Checks the day texts and the ISO moments that a period text turns into, with today passed in so
 * that no result depends on the clock.
 */
import { expect, test } from "vitest";
import { periodDays, periodMoments } from "./period";

// "constructor" gives no days because presets are looked up with Object.hasOwn, which passes over
// inherited names.
test.each([
  ["last7Days", "2028-02-25", "2028-03-02"],
  ["lastMonth", "2028-02-01", "2028-02-29"],
  ["2027-05-09..2027-05-01", "2027-05-01", "2027-05-09"],
  ["allTime", undefined, undefined],
  ["constructor", undefined, undefined],
])("%s runs from %s to %s", (period, from, to) => {
  // Months count from 0, so this is 2 March 2028; six days back over the leap day is 25 February.
  expect(periodDays(period, new Date(2028, 2, 2))).toEqual({ from, to });
});

test("a period's days are whole ones on the viewer's clock, and the present one has no end yet", () => {
  const today = new Date(2028, 2, 2, 23, 50);
  const lastDay = {
    from: new Date(2028, 1, 1).toISOString(),
    to: new Date(2028, 1, 29, 23, 59, 59, 999).toISOString(),
  };
  expect(periodMoments("lastMonth", today)).toEqual(lastDay);
  // The end equals today, so it comes out undefined, which toEqual treats like a missing key.
  expect(periodMoments("2028-03-01..2028-03-02", today)).toEqual({ from: new Date(2028, 2, 1).toISOString() });
});
