import { expect, it, test } from "vitest";
import { periodOf, workOut } from "./quantities.ts";

const need = (quantity: number, days: string, shared = true) => ({
  quantity,
  days: days.split(" ").filter(Boolean),
  shared,
});

test.each([
  ["gear is hired for the busiest day", "backline", [need(4, "mon"), need(3, "tue"), need(2, "tue")], 5],
  ["what one act keeps is hired besides", "backline", [need(4, "mon"), need(3, "tue", false)], 7],
  ["without days it is needed all the time", "production", [need(4, ""), need(3, "tue")], 7],
  ["what is bought is used up on each day", "hospitality", [need(4, "mon tue"), need(3, "tue")], 11],
  ["nobody needs it", "backline", [], 0],
])("%s", (_, list, needs, quantity) => {
  expect(workOut(list, needs).quantity).toBe(quantity);
});

it("is there before the first day and goes after the last", () => {
  const buffer = { buffer_before_days: 1, buffer_after_days: 2 };
  const needs = [need(1, "2027-06-12"), need(1, "2027-06-14")];
  expect(periodOf("backline", needs, buffer)).toEqual({ starts_on: "2027-06-11", ends_on: "2027-06-16", days: 6 });
  expect(periodOf("hospitality", needs, buffer)?.days).toBe(3);
  expect(periodOf("backline", [], buffer)).toBeNull();
});
