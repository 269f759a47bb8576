/*
 * Checks the counting and ordering behind the check-in views, along with tag filters, status words
 * and the parsing of an empty summary. The sample times carry no zone, so they are read as written
 * and the results do not depend on the machine's clock.
 */
import { expect, test } from "vitest";
import { getDateRows, getSlotTimeRows, getTimeRows, passesTagFilters, statusWordOf } from "./check-in-figures";
import { parseCheckInSummary } from "./check-in-service";

/**
 * Cuts rows down to id, count and running total, so the expectations can leave out the members.
 */
const figures = (rows: { id: string; checkedInCount: number; totalQuantity: number }[]) =>
  rows.map(({ id, checkedInCount, totalQuantity }) => [id, checkedInCount, totalQuantity]);

test("check-ins fall on their dates and hours as written, with running totals", () => {
  // Out of order and in both notations on purpose. The empty one is no check-in, so five entries
  // give four counted.
  const times = ["2027-03-02 00:01:00", "2027-03-01 23:59:00", "2027-03-01T10:00:00", "", "2027-03-01 09:59:59"];
  const dates = getDateRows(times.map((checkedInAt) => ({ checkedInAt })));
  expect(figures(dates)).toEqual([
    ["2027-03-01", 3, 3],
    ["2027-03-02", 1, 4],
  ]);
  // Hours are cut, not rounded: 09:59:59 belongs to 09:00.
  expect(figures(getTimeRows(dates[0]!.members))).toEqual([
    ["09:00", 1, 1],
    ["10:00", 1, 2],
    ["23:00", 1, 3],
  ]);
  // Those of one night follow each other past midnight.
  expect(figures(getTimeRows(times.map((checkedInAt) => ({ checkedInAt })))).at(-1)).toEqual(["00:00", 1, 4]);
});

test("slots are added up by their time, in the day's order", () => {
  const slot = (time: string, checkedInCount: number) => ({ name: "Entry", time, checkedInCount, total: 5 });
  // An empty time sorts as zero and comes first; the two slots at 10:00 merge into 1 + 4.
  const rows = getSlotTimeRows([slot("10:00", 1), slot("09:30", 2), slot("", 3), slot("10:00", 4)]);
  expect(figures(rows)).toEqual([
    ["", 3, 3],
    ["09:30", 2, 5],
    ["10:00", 5, 10],
  ]);
  expect(rows[2]?.total).toBe(10);
});

const tag = (value: string, more = {}) => ({ value, isNot: false, isAnd: true, ...more });

// In the last case "B" turns the starting yes into no, and the "or" with "A" turns it back.
test.each([
  [[tag("A")], true],
  [[tag("B")], false],
  [[tag("A", { isNot: true })], false],
  [[tag("B", { isAnd: false })], true],
  [[tag("B"), tag("A", { isAnd: false })], true],
])("a type tagged A under %j: %s", (filters, passes) => {
  expect(passesTagFilters(["A"], filters)).toBe(passes);
});

test("a status is known however it is written, and a summary may lack everything", () => {
  // The exclamation mark becomes an underscore, which is then cut from the end.
  expect(["Checked In", " checked-in!", ""].map(statusWordOf)).toEqual(["checked_in", "checked_in", "not_yet"]);
  expect(parseCheckInSummary({})).toMatchObject({
    sold: 0,
    noShowRate: null,
    series: { fifteenMinutes: [] },
    byZone: [],
  });
});
