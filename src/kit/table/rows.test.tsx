/*
 * Checks searching, sorting and copying on a few guests with awkward values: a missing number,
 * mixed case, a nested record, and a tab and line break in a note. Results are compared as strings
 * of ids, so the order of the guests matters to nearly every expectation. The copy test brings its
 * own columns.
 */
import { expect, describe, it } from "vitest";
import { loadTexts } from "@/test/texts";
import { compareNames } from "../values/compare-names";
import type { DataTableColumn } from "./column";
import { dataTableText } from "./copied-text";
import { rowSearch, sortRows } from "./rows";

interface Guest {
  id: string;
  name: string;
  seats: number | null;
  note?: string;
  venue?: { city: string };
}

const guests: Guest[] = [
  { id: "77", name: "Zoë Ward", seats: 10 },
  { id: "12", name: "adam Reid", seats: 9, venue: { city: "Leeds" } },
  { id: "31", name: "Bo Chan", seats: null, note: "front\trow\nleft" },
  { id: "40", name: "Cleo Diaz", seats: 9 },
];
/**
 * "size" can be sorted through its sortFn alone, and "note" has neither that nor the sortable
 * flag, so sorting by it changes nothing.
 */
const columns: DataTableColumn<Guest>[] = [
  { key: "name", title: "Name", sortable: true },
  { key: "seats", title: "Seats", sortable: true, copyValueNormalizer: ({ seats }) => seats && `${seats} seats` },
  { key: "size", sortFn: (a, b) => (a.seats ?? 0) - (b.seats ?? 0) },
  { key: "note", title: "Note" },
];
const ids = (rows: readonly Guest[]) => rows.map(({ id }) => id).join(" ");

// Without keys the whole row is read too, so "reid leeds" finds a city that no column shows. "77"
// finds nothing because ids are skipped.
describe("search", () => {
  it.each([
    ["  ", undefined, "77 12 31 40"],
    ["ADAM", undefined, "12"],
    ["leeds", undefined, "12"],
    ["9 seats", undefined, "12 40"],
    ["reid leeds", undefined, "12"],
    ["77", undefined, ""],
    ["10", ["seats"], "77"],
    ["leeds", ["name", "seats"], ""],
    // No column has this key, so the row's own field is read.
    ["leeds", ["venue.city"], "12"],
    ["null", ["seats"], ""],
  ])("'%s' in %s finds '%s'", (text, keys, found) => {
    expect(ids(rowSearch(columns, keys)(guests, text))).toBe(found);
  });
});

// By "seats" the guest without a number stays last both ways. By "size" that guest counts as 0,
// and 12 stays before 40 because both have 9.
describe("sorting", () => {
  it.each([
    ["name", "asc", "12 31 40 77"],
    ["seats", "asc", "12 40 77 31"],
    ["seats", "desc", "77 12 40 31"],
    ["size", "desc", "77 12 40 31"],
    ["note", "asc", "77 12 31 40"],
    ["missing", "asc", "77 12 31 40"],
  ] as const)("by %s, %s: %s", (key, direction, order) => {
    expect(ids(sortRows(guests, columns, { key, direction }))).toBe(order);
    // Sorting must leave the array it was given untouched.
    expect(ids(guests)).toBe("77 12 31 40");
  });

  it("reads numbers that are written as text", () => {
    const rows = ["10", "9", "row 10", "Row 9", "100", ""].map((size) => ({ size }));
    const sorted = sortRows(rows, [{ key: "size", sortable: true }], { key: "size", direction: "asc" });
    expect(sorted.map(({ size }) => size)).toEqual(["9", "10", "100", "Row 9", "row 10", ""]);
  });

  it.each([
    ["en-GB", "Ada Åsa Zoë"],
    ["sv-SE", "Ada Zoë Åsa"],
  ])("follows the interface's language, such as %s", async (language, order) => {
    // The language must be set before sorting, since the collator is built from it on each call.
    await loadTexts([], language);
    const rows = ["Zoë", "Åsa", "Ada"].map((name) => ({ name }));
    const sorted = sortRows(rows, [{ key: "name", sortable: true }], { key: "name", direction: "asc" });
    expect(sorted.map(({ name }) => name).join(" ")).toBe(order);
    expect(
      rows
        .map(({ name }) => name)
        .toSorted(compareNames)
        .join(" "),
    ).toBe(order);
  });
});

it("copies a table as lines that a spreadsheet takes, whatever the cells hold", () => {
  const copied: DataTableColumn<Guest>[] = [
    { key: "photo", render: () => "picture" },
    { key: "name", title: <b>Guest</b>, copyTitle: "Guest" },
    {
      key: "seats",
      title: "Seats",
      copyHeader: ["Seats", "Paid"],
      // The tab splits this text into two cells, one for each copied header.
      copyValueNormalizer: ({ seats }) => `${seats ?? 0}\tyes`,
    },
    { key: "note", title: "Note" },
  ];
  // The photo column has no header and drops out, and a missing note still leaves its empty cell.
  expect(dataTableText(copied, guests.slice(1, 3))).toBe(
    "Guest\tSeats\tPaid\tNote\nadam Reid\t9\tyes\t\nBo Chan\t0\tyes\tfront row left\n",
  );
});
