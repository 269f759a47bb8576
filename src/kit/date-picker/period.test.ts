import { expect, test } from "vitest";
import { periodDays } from "./period";

test.each([
  ["last7Days", "2028-02-25", "2028-03-02"],
  ["lastMonth", "2028-02-01", "2028-02-29"],
  ["2027-05-09..2027-05-01", "2027-05-01", "2027-05-09"],
  ["allTime", undefined, undefined],
  ["constructor", undefined, undefined],
])("%s runs from %s to %s", (period, from, to) => {
  expect(periodDays(period, new Date(2028, 2, 2))).toEqual({ from, to });
});
