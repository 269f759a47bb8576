/*
 * Checks how dates written as a venue's clock readings compare with the present, and which
 * calendar day they belong to. Cases sit close to the limits: an hour's zone offset, midnight, and
 * a change of the clocks.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { dayAt, hasPassed, isEventPast, lastDayOf, runsOutBeforeEnd } from "./event-time";

const now = Date.parse("2026-07-01T20:30:00Z");

// London is at UTC+1 in July, so 21:00 there is 20:00 UTC and has passed; without a zone 21:00 is
// compared as it stands. An unknown zone falls back to the same plain reading.
test.each([
  ["2026-07-01 21:00:00", "Europe/London", true],
  ["2026-07-01 21:00:00", undefined, false],
  ["2026-07-01 17:00:00", "America/New_York", false],
  ["2026-07-02 06:00:00", "Australia/Sydney", true],
  ["2026-07-01 20:00:00", "Nowhere/Land", true],
  ["2026-06-01 10:00:00", "Europe/London", true],
  [undefined, "Europe/London", false],
])("at 20:30 UTC, %s in %s has passed: %s", (date, zone, passed) => {
  expect(hasPassed(date, zone, now)).toBe(passed);
});

// A postponed event isn't over while its new day is missing or differs from the day in startDate,
// however old its dates are.
test.each([
  [{}, true],
  [{ flagPostponed: true }, false],
  [{ flagPostponed: true, postponedStart: "2020-01-01 19:00:00" }, true],
  [{ flagPostponed: true, postponedStart: "2020-03-01 19:00:00" }, false],
])("an event of 2020 with %o is over: %s", (postponement, isOver) => {
  const dates = { startDate: "2020-01-01 19:00:00", endDate: "2020-01-01 22:00:00", timezone: "Europe/London" };
  expect(isEventPast({ ...dates, ...postponement })).toBe(isOver);
});

// A licence until 11 July is good up to 12 July 00:00, which equals the end and so is enough.
// Without an end the start counts.
test.each([
  ["2027-07-10", "2027-07-12 00:00:00", true],
  ["2027-07-11", "2027-07-12 00:00:00", false],
  ["2027-07-08", "", true],
  ["2027-07-09", "", false],
  ["", "2027-07-12 00:00:00", false],
])("a licence until %s runs out before an event from 9 July to '%s' ends: %s", (lastDay, endDate, isTooShort) => {
  expect(runsOutBeforeEnd(lastDay, { startDate: "2027-07-09 12:00:00", endDate })).toBe(isTooShort);
});

// Midnight on the 19th less six hours and a minute is 17:59 on the 18th. The night until nine ends
// within a day of its start, so it keeps the first day.
test.each([
  ["a festival until Sunday at midnight", "2027-07-16 12:00:00", "2027-07-19 00:00:00", "2027-07-18"],
  ["a club night until four", "2027-07-16 22:00:00", "2027-07-17 04:00:00", "2027-07-16"],
  ["an early morning", "2027-07-16 03:00:00", "2027-07-16 05:00:00", "2027-07-16"],
  ["a day", "2027-07-16 10:00:00", "2027-07-17 18:00:00", "2027-07-17"],
  ["a night until nine", "2027-07-16 22:00:00", "2027-07-17 09:00:00", "2027-07-16"],
  ["an event without an end", "2027-07-16 10:00:00", undefined, ""],
])("%s has its own last day", (_, start, end, day) => expect(lastDayOf(start, end)).toBe(day));

test("an event's day is its venue's", () => {
  vi.useFakeTimers({ now: new Date("2026-03-01T20:00Z") });
  onTestFinished(() => void vi.useRealTimers());
  expect([dayAt("Asia/Tokyo"), dayAt("Asia/Tokyo", 1), dayAt("Europe/London")]).toEqual([
    "2026-03-02",
    "2026-03-01",
    "2026-03-01",
  ]);
  // Half an hour into a Monday; the Sunday before it had 23 hours.
  vi.setSystemTime("2027-03-28T23:30Z");
  // A day is taken off the venue's clock reading, 00:30 on the 29th, which gives 00:30 on the
  // 28th. Going back 24 real hours would land at 23:30 on the 27th.
  expect([dayAt("Europe/London"), dayAt("Europe/London", 1)]).toEqual(["2027-03-29", "2027-03-28"]);
});
