import { expect, test } from "vitest";
import { testEvent } from "@/test/events";
import { daysShown, entriesOn, nearestEntry, placeInDay, stepped, toEntries } from "./calendar/calendar";
import { getFilteredRows, inGridOrder, type EventFilters } from "../event-list";

const events = [
  testEvent("old", { startDate: "2001-01-01 20:00:00" }),
  testEvent("later", { startDate: "2099-06-01 20:00:00", status: "draft", venue: { city: "Kendal" } }),
  testEvent("pinned-over", { startDate: "2002-01-01 20:00:00", pinned: true }),
  testEvent("last-year", { startDate: "2003-01-01 20:00:00", owner: { id: "11", displayName: "Northlight" } }),
  testEvent("unsorted", { startDate: "2099-03-01 20:00:00", pinned: true, skipSort: true }),
  testEvent("default", { startDate: "2099-12-01 20:00:00", defaultPinned: true }),
];
const ids = (rows: { id: string }[]) => rows.map(({ id }) => id).join(" ");

test("pinned events come first; in each group the next one leads, and the longest past is last", () => {
  expect(ids(inGridOrder(events))).toBe("default pinned-over unsorted later last-year old");
});

test.each<[EventFilters, string]>([
  [{ search: " KENDAL " }, "later"],
  [{ search: "northl" }, "last-year"],
  [{ tab: "Archived" }, "later"],
  [{ tab: "Pinned" }, "pinned-over unsorted default"],
  [{ tab: "Past", brandIds: ["10"] }, "old pinned-over"],
])("%j finds %s", (filters, expected) => expect(ids(getFilteredRows(events, filters))).toBe(expected));

const day = (text: string) => Date.parse(`${text}T00:00Z`);
const during = (id: string, start: string, salesEnd: string, end?: string) =>
  testEvent(id, {
    startDate: `2030-05-${start}:00`,
    salesEndDate: `2030-05-${salesEnd}:00`,
    endDate: end && `2030-05-${end}:00`,
  });

test("an event is in the calendar until its sales end, or until its own end where they end before it starts", () => {
  const entries = toEntries([
    during("festival", "01 12:00", "03 00:00", "05 00:00"),
    during("presale", "02 20:00", "01 10:00", "03 02:00"),
    testEvent("undated", { startDate: "" }),
  ]);
  const on = (text: string) => ids(entriesOn(entries, day(text)).map(({ event }) => event));
  expect(["2030-05-01", "2030-05-02", "2030-05-03"].map(on)).toEqual(["festival", "festival presale", "presale"]);
});

test("entries that overlap stand side by side, and the others keep the whole width", () => {
  const entries = toEntries([
    during("a", "01 10:00", "01 14:00"),
    during("b", "01 11:00", "01 12:00"),
    during("c", "01 12:00", "01 13:00"),
    during("d", "01 22:00", "02 03:00"),
  ]);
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
  const entries = toEntries([during("a", "02 10:00", "02 14:00"), during("b", "09 00:00", "09 12:00")]);
  expect(nearestEntry(entries, [day(text)])?.event.id).toBe(expected);
});

test("a month is shown in whole weeks, and the one after 31 January is February", () => {
  const days = daysShown("month", day("2030-09-15"));
  expect([days[0], days.length]).toEqual([day("2030-08-26"), 42]);
  expect(stepped("month", day("2030-01-31"), 1)).toBe(day("2030-02-01"));
});
