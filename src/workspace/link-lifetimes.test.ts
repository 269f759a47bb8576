/*
 * `lifetimeThrough` has to pick the shortest listed lifetime that is at least the usual one and
 * still ends after the given day.
 */
import { expect, test } from "vitest";
import { lifetimeThrough } from "./link-lifetimes";

// Seven days from 27 December end on 3 January, which isn't after 3 January: that day takes 14.
test.each([
  ["2026-12-20", 7],
  ["2027-01-02", 7],
  ["2027-01-03", 14],
  ["2027-07-12", 270],
  ["2028-07-12", 365],
])("a link for %s, made on 27 December, works for %i days", (day, days) =>
  expect(lifetimeThrough(day, "2026-12-27")).toBe(days),
);

test("one that usually works for a month works longer only for a later day", () => {
  const lifetimes = ["2027-01-03", "2027-02-12"].map((day) => lifetimeThrough(day, "2026-12-27", 30));
  expect(lifetimes).toEqual([30, 60]);
});
