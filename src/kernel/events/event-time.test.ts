import { expect, test } from "vitest";
import { hasPassed, isEventPast } from "./event-time";

const now = Date.parse("2026-07-01T20:30:00Z");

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

test.each([
  [{}, true],
  [{ flagPostponed: true }, false],
  [{ flagPostponed: true, postponedStart: "2020-01-01 19:00:00" }, true],
  [{ flagPostponed: true, postponedStart: "2020-01-01 19:00:00", flagPostponedDateHidden: true }, false],
])("an event of 2020 with %o is over: %s", (postponement, isOver) => {
  const dates = { startDate: "2020-01-01 19:00:00", endDate: "2020-01-01 22:00:00", timezone: "Europe/London" };
  expect(isEventPast({ ...dates, ...postponement })).toBe(isOver);
});
