/*
 * Checks the functions that shape report points for charts: filling gaps, grouping days into
 * weeks, spotting unfinished periods, labelling weeks and lining up curves. The last test covers
 * the parameters of the sales summary request. Dates are fixed, and "today" is passed in, so the
 * results don't depend on the clock.
 */
import { expect, test } from "vitest";
import { chartSeriesOf, isUnfinished, pivotSalesCurves, weekRangeLabel } from "./sales-series";
import { salesSummaryParams } from "./brand-sales/sales-summary";

const point = (date: string, tickets: number) => ({ date, tickets, netRevenue: null });

test.each([
  [
    "day",
    ["2026-03-01", "2026-03-04 00:00:00"],
    [null, "2026-03-05"],
    "day",
    ["03-01 2", "03-02 0", "03-03 0", "03-04 2", "03-05 0"],
  ],
  ["month", ["2026-03-01"], ["2026-01-31", "2026-04-02"], "month", ["01-01 0", "02-01 0", "03-01 2", "04-01 0"]],
  ["week", ["2026-03-02"], ["2026-01-01", "2026-04-01"], "week", ["03-02 2"]],
] as const)("a series by %s of %j is filled over %j", (bucket, dates, [from, to], shown, bars) => {
  // Given points have 2 tickets, so a 0 marks a filled one. In the daily case the time is cut off
  // 4 March and the range adds 5 March. In the monthly case 31 January counts as its month's first
  // day. Weeks aren't filled.
  const series = chartSeriesOf({ bucket, points: dates.map((date) => point(date, 2)) }, { from, to });
  expect([series.bucket, series.points.map(({ date, tickets }) => `${date.slice(5)} ${tickets}`)]).toEqual([
    shown,
    bars,
  ]);
});

test.each([
  ["week", "2026-12-28", "2027-01-03", true],
  ["week", "2026-12-28", "2027-01-04", false],
  ["month", "2026-12-01", "2026-12-31", true],
  ["month", "2026-12-01", "2027-01-01", false],
  ["day", "2027-01-01", "2027-01-01", false],
])("whether the %s of %s still goes on on %s: %s", (bucket, start, today, goesOn) => {
  // The week from 28 December includes 3 January: seven days earlier is the 27th, before the
  // start. On 4 January that day is the 28th itself, so the week is over.
  expect(isUnfinished(start, bucket, today)).toBe(goesOn);
});

test("a long daily series goes by weeks from Monday", () => {
  const points = [point("2026-01-01", 1), point("2026-01-04", 2), point("2026-01-05", 4)];
  // 1 January to 1 June is 152 days, over the limit of 92 daily bars. The 1st and 4th fall in the
  // week from Monday 29 December, 1 + 2 = 3 tickets, and the 5th opens the next.
  const series = chartSeriesOf({ bucket: "day", points }, { from: null, to: "2026-06-01" });
  expect(series.bucket).toBe("week");
  expect(series.points.slice(0, 2)).toMatchObject([
    { date: "2025-12-29", tickets: 3 },
    { date: "2026-01-05", tickets: 4 },
  ]);
});

test.each([
  ["2026-03-02", "2026-03-04", /^2\s?–\s?4 Mar$/],
  ["2026-03-02", "2026-03-02", /^2 Mar$/],
  ["2025-12-29", "2026-06-01", /^29 Dec 2025\s–\s4 Jan 2026$/],
])("the week of %s in a report that ends on %s reads %s", (start, to, label) => {
  // The week from 2 March would run to the 8th, but the report's end cuts it short. Years are
  // written only when the two ends differ in theirs.
  expect(weekRangeLabel(start, { from: null, to }, { locale: "en-GB" })).toMatch(label);
});

test("curves are lined up by the days before their events, the most first, and stand on days without sales", () => {
  const curve = (eventId: string, ...days: (number | null)[]) => ({
    eventId,
    name: "",
    points: days.map((daysBefore, place) => ({ date: "", daysBefore, ticketsCum: place + 1, netRevenueCum: null })),
  });
  // The point without a day is dropped. At 8, "a" keeps its total of 1 from 9; at 10 it hasn't
  // begun and is null. At 7, "b" is past its last point and has no key.
  expect(pivotSalesCurves([curve("a", 9, null, 7), curve("b", 10, 8)], "days_before", "tickets")).toEqual([
    { x: 10, a: null, b: 1 },
    { x: 9, a: 1, b: 1 },
    { x: 8, a: 1, b: 2 },
    { x: 7, a: 3 },
  ]);
});

test("defaults aren't sent, and the order of events doesn't matter", () => {
  const view = { period: "all", sort: "start_date", order: "asc", per_page: 25, page: 1, search: " ", currency: "eur" };
  // The sorted ids make one request of either order, and the blank search is left out.
  expect(salesSummaryParams({ ...view, event_ids: [10, 9] })).toEqual({
    order: "asc",
    currency: "EUR",
    event_ids: [9, 10],
  });
});
