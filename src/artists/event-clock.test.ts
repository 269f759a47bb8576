/*
 * Checks the opening day under a faked clock: the night before five, the morning after it, and
 * past the last day.
 */
import { afterEach, expect, test, vi } from "vitest";
import { dayToOpen } from "./event-clock";

afterEach(() => void vi.useRealTimers());

test.each([
  ["2027-01-31T00:30", "2027-01-30"],
  ["2027-01-31T05:00", "2027-01-31"],
  ["2027-02-03T12:00", "2027-01-31"],
])("at %s, the day to open with is %s", (now, day) => {
  vi.useFakeTimers({ now: new Date(now) });
  expect(dayToOpen(["2027-01-30", "2027-01-31"])).toBe(day);
});
