/*
 * Checks stopTimeProblemOf against a fixed present, so the results don't depend on when the tests
 * run.
 */
import { expect, test } from "vitest";
import { BLANK_AD, stopTimeProblemOf } from "./meta-ad";

// An end equal to the start is refused; a missing end passes.
test.each([
  ["", "2027-03-01T11:00:00", "endDateAfterCurrent"],
  ["2027-03-05T10:00:00", "2027-03-05T10:00:00", "endDateAfterStart"],
  ["", "2027-03-01T13:00:00", undefined],
  ["2027-03-05T10:00:00", "", undefined],
])("an ad from %j to %j: %s", (startTime, stopTime, problem) => {
  expect(stopTimeProblemOf({ ...BLANK_AD, startTime, stopTime }, new Date("2027-03-01T12:00:00"))).toBe(problem);
});
