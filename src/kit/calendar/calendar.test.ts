/*
 * Checks the calendar's date arithmetic without rendering anything: the days an entry touches, how
 * overlapping entries share the width, where days without entries lead, and how a month is filled
 * up and stepped. Entries go through `timed` first, because the other functions compare its
 * numeric starts and ends.
 */
import { expect, test } from "vitest";
import { daysShown, entriesOn, nearestEntry, placeInDay, stepped, timed } from "./calendar";

const day = (text: string) => Date.parse(`${text}T00:00Z`);
const during = (id: string, start: string, end: string) => ({
  id,
  title: id,
  start: `2030-05-${start}`,
  end: end && `2030-05-${end}`,
});

test("an entry stands on each of its days; one without a time has none", () => {
  const entries = timed([
    during("night", "02 20:00", "03T02:00:00"),
    during("fair", "01", "02"),
    during("call", "03 09:00", ""),
    { id: "undated", title: "", start: "" },
  ]);
  const on = (text: string) => entriesOn(entries, day(text)).map(({ entry }) => entry.id);
  expect(["2030-05-01", "2030-05-02", "2030-05-03"].map(on)).toEqual([["fair"], ["fair", "night"], ["night", "call"]]);
});

test("entries that overlap stand side by side, and the others keep the whole width", () => {
  const entries = timed([
    during("a", "01 10:00", "01 14:00"),
    during("b", "01 11:00", "01 12:00"),
    during("c", "01 12:00", "01 13:00"),
    during("d", "01 22:00", "02 03:00"),
  ]);
  // `a` holds lane 0 until 14. `c` starts just as `b` ends at 12, so it takes over lane 1 and the
  // run stays at two lanes. `d` starts after all of them have ended, so it opens a run of its own,
  // cut off at 24.
  expect(placeInDay(entries, day("2030-05-01")).map(({ lane, lanes, to }) => [lane, lanes, to])).toEqual([
    [0, 2, 14],
    [1, 2, 12],
    [1, 2, 13],
    [0, 1, 24],
  ]);
});

test.each([
  ["2030-05-01", "a"],
  ["2030-05-02", undefined],
  ["2030-05-03", "b"],
  ["2030-06-01", "b"],
])("from %s the calendar offers the way to %s", (text, expected) => {
  const entries = timed([during("a", "02 10:00", "02 14:00"), during("b", "09 00:00", "09 12:00")]);
  // 2 May has an entry itself, so nothing is offered; from 1 June nothing lies ahead, so the last
  // entry is.
  expect(nearestEntry(entries, [day(text)])?.entry.id).toBe(expected);
});

test("a month is shown in whole weeks, and the one after 31 January is February", () => {
  const days = daysShown("month", day("2030-09-15"));
  // 1 September 2030 is a Sunday, so the grid starts six days earlier and needs six weeks to reach
  // the 30th.
  expect([days[0], days.length]).toEqual([day("2030-08-26"), 42]);
  expect(stepped("month", day("2030-01-31"), 1)).toBe(day("2030-02-01"));
});
