/*
 * Checks the sums of coverage and the making of shifts from a forecast on small examples. Rota
 * shifts are parsed from the fields of the API, as the app gets them, while forecasts are built by
 * hand.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { RotaShift } from "../shifts";
import { coverageOf, forecastToShifts, hoursShown, morningOf } from "./coverage";

/**
 * Hours from 24 on fall on the next day: three hours from 22 give 22:00 and 23:00 on the 15th,
 * then 00:00 on the 16th.
 */
const hoursFrom = (first: number, count: number) =>
  Array.from({ length: count }, (_, at) => {
    const hour = first + at;
    return { hour: `2026-06-${hour < 24 ? 15 : 16} ${String(hour % 24).padStart(2, "0")}:00:00` };
  });

// Without a limit given, a shift lasts six hours at most, so 14 equal hours become 6, 6 and 2. The
// last case names six of its eight hours, so the stretch that starts at the seventh is dropped.
test.each([
  ["a long stretch makes shifts back to back", 8, Array<number>(14).fill(4), ["08–14 4", "14–20 4", "20–22 4"]],
  ["hours that need nobody make none", 8, [0, 0, 2, 2, 0], ["10–12 2"]],
  ["another number starts another shift", 10, [2, 2, 3, 3], ["10–12 2", "12–14 3"]],
  ["the last hour of a day ends on the next", 22, [1, 1], ["22–00 1"]],
  ["hours that the forecast doesn't name are dropped", 10, [...Array<number>(6).fill(1), 2, 2], ["10–16 1"], 6],
])("%s", (_, first, counts, expected, named = counts.length) => {
  const forecast = { hours: hoursFrom(first, named), departments: [{ key: "entry", hours: counts }] };
  const made = forecastToShifts(forecast, (key) => key);
  expect(
    made.map((shift) => `${shift.startsAt.slice(11, 13)}–${shift.endsAt.slice(11, 13)} ${shift.headcountNeeded}`),
  ).toEqual(expected);
  // The short texts above hide the date, so this makes sure that 22–00 really ends a day later.
  expect(made.every(({ startsAt, endsAt }) => startsAt < endsAt)).toBe(true);
});

test("people too many on one shift fill no other", () => {
  const gate = (headcount_needed: number, filled: number) =>
    parse(RotaShift, {
      id: filled,
      starts_at: "2026-06-15 09:00:00",
      ends_at: "2026-06-15 10:00:00",
      headcount_needed,
      filled,
    });
  const [team] = coverageOf([gate(3, 5), gate(2, 0)], "2026-06-15").departments;
  // Needed is 3 + 2. Filled is 3 + 0, because five people on the first shift count as three.
  expect(team!.hours[9]).toEqual({ needed: 5, filled: 3 });
});

test("the hours run from the first that needs anybody to the last, and a night's shift goes on after midnight", () => {
  const shift = (starts_at: string, ends_at: string, more: object = {}) =>
    parse(RotaShift, { id: 1, starts_at, ends_at, headcount_needed: 2, filled: 1, department: "Entry", ...more });
  const shifts = [
    shift("2026-06-15 09:00:00", "2026-06-15 10:00:00"),
    shift("2026-06-15 22:30:00", "2026-06-16 02:00:00"),
    shift("2026-06-15 04:00:00", "2026-06-15 05:00:00", { status: "cancelled" }),
  ];
  // The 17 hours are 9 to 25, where 25 is 01:00 to 02:00 of the night. The cancelled shift would
  // have made them start at 4.
  expect(hoursShown(coverageOf(shifts, "2026-06-15"))).toEqual(Array.from({ length: 17 }, (_, at) => at + 9));
  expect(hoursShown(coverageOf(shifts, "2026-06-16"))).toEqual([0, 1]);
  const nextDay = [...shifts, shift("2026-06-16 18:00:00", "2026-06-16 20:00:00")];
  // Hours 0 and 1 belong to the night before and 2 is the first quiet one, so the morning is the
  // next hour needed, 18.
  expect(morningOf(coverageOf(nextDay, "2026-06-16"))).toBe(18);
  expect(hoursShown(coverageOf(shifts, "2026-06-17"))).toEqual([]);
});
