/*
 * Checks how a shift's start and end read together, and when the end names its day.
 */
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { shiftTimes } from "./shift-times";

// Crossing midnight isn't enough: 18:00 to 02:00 shows no day, while exactly 24 hours does.
// Without an end the dash stays.
test.each([
  ["2027-01-06 18:00:00", "2027-01-07 02:00:00", "18:00–02:00"],
  ["2027-01-06 07:00:00", "2027-01-07 07:00:00", "07:00–Thu 7 Jan, 07:00"],
  ["2027-01-06 07:00:00", "2027-01-08 06:00:00", "07:00–Fri 8 Jan, 06:00"],
  ["2027-01-06 07:00:00", null, "07:00–"],
])("%s to %s reads %s", (startsAt, endsAt, expected) => {
  expect(shiftTimes(getFormat("en-GB")).timesLabel({ startsAt, endsAt })).toBe(expected);
});
