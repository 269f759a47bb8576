/*
 * Checks the order and the filters of the event list, and the end an event gets in the calendar.
 * The list tests share one fixture and compare ids joined in order, so they fail on a wrong order
 * as well as on a wrong selection.
 */
import { expect, test } from "vitest";
import { testEvent } from "@/test/events";
import { toCalendarEntry } from "./calendar-entry";
import { getFilteredRows, inGridOrder, type EventFilters } from "../event-list";

/**
 * The dates lie decades away from the present, so which events are past does not depend on the day
 * the tests run.
 */
const events = [
  testEvent("old", { startDate: "2001-01-01 20:00:00" }),
  testEvent("later", {
    startDate: "2099-06-01 20:00:00",
    status: "draft",
    venue: { city: "Kendal" },
    displayName: "Jazz-Abend Nr. 2: Ole & Band",
  }),
  testEvent("pinned-over", { startDate: "2002-01-01 20:00:00", pinned: true }),
  testEvent("last-year", { startDate: "2003-01-01 20:00:00", owner: { id: "11", displayName: "Northlight" } }),
  testEvent("unsorted", {
    startDate: "2099-03-01 20:00:00",
    pinned: true,
    skipSort: true,
    displayName: "Hip-Hop Night 1499",
  }),
  testEvent("default", { startDate: "2099-12-01 20:00:00", defaultPinned: true, displayName: "Salt and Pepper" }),
];
const ids = (rows: { id: string }[]) => rows.map(({ id }) => id).join(" ");

test("pinned events come first; in each group the next one leads, and the longest past is last", () => {
  // Although unsorted starts before default, it stands last of the pinned ones, as it sets
  // skipSort.
  expect(ids(inGridOrder(events))).toBe("default pinned-over unsorted later last-year old");
});

// The searches cover case, outer spaces, punctuation, "and" typed for &, and words typed only in
// part. Results keep the fixture's order, not that of the grid.
test.each<[EventFilters, string]>([
  [{ search: " KENDAL " }, "later"],
  [{ search: "jazz abend nr 2" }, "later"],
  [{ search: "Jazz-Abend Nr. 2: Ole & Band" }, "later"],
  [{ search: "ole and band" }, "later"],
  [{ search: "Salt a" }, "default"],
  [{ search: "Salt an" }, "default"],
  [{ search: "and Pepper" }, "default"],
  [{ search: "Hip-" }, "unsorted"],
  [{ search: "night 499" }, ""],
  [{ search: "northl" }, "last-year"],
  [{ tab: "Archived" }, "later"],
  [{ tab: "Pinned" }, "pinned-over unsorted default"],
  [{ tab: "Past", brandIds: ["10"] }, "old pinned-over"],
])("%j finds %s", (filters, expected) => expect(ids(getFilteredRows(events, filters))).toBe(expected));

test("an event is in the calendar until its sales end, or until its own end where they end before it starts", () => {
  const endWith = (salesEndDate: string) =>
    toCalendarEntry(testEvent("a", { startDate: "2030-05-02 20:00:00", salesEndDate, endDate: "2030-05-05 00:00:00" }));
  // Sales ending on 3 May, after the start on 2 May, set the end; below, sales ending on 1 May are
  // passed over for the event's own end on 5 May. Date.UTC counts months from 0, so 4 is May.
  expect(endWith("2030-05-03 00:00:00").end).toBe(Date.UTC(2030, 4, 3));
  expect(endWith("2030-05-01 10:00:00").end).toBe(Date.UTC(2030, 4, 5));
});
