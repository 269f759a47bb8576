/*
 * Tests the older table through what a user sees: the rows are read as lines of text, and buttons
 * are pressed by their accessible names. Three small rows serve most cases, and each case adds
 * just the props it needs through one helper. The last two cases skip the rendering and check the
 * cell formats and the copied text directly.
 */
import { act, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { shownToasts } from "../../popups/toast";
import { Currency } from "../Currency";
import { buildSortableColumns } from "./sortable-table/columns";
import type { SortableTableProps } from "./sortable-table/sortable-table-props";
import { SortableTable } from "./SortableTable";
import { tableCopyText } from "./table-copy-text";

/**
 * The texts have to be loaded before the tests run, since the buttons are found by translated
 * names such as "Show more".
 */
const wrapper = withTexts(await loadTexts());
/**
 * The sold values are strings, and their order shows how they are compared: as text, 10 and 100
 * would come before 9, while the tests expect 9, 10, 100.
 */
const days = [
  { id: 1, day: "b", sold: "10", totalVisitors: 1 },
  { id: 2, day: "A", sold: "9", totalVisitors: 5 },
  { id: 3, day: "c", sold: "100", totalVisitors: 2 },
];
type Day = (typeof days)[number];

const table = (props: Partial<SortableTableProps<Day>>) => (
  <SortableTable tableColumns={buildSortableColumns<Day>(["day", "sold", "sum"])} data={days} {...props} />
);
/**
 * Drops the header row and makes one line of each other row. The row of sums and an open details
 * row count as rows too, so they appear in the expected lists.
 */
const shown = () =>
  screen
    .getAllByRole("row")
    .slice(1)
    .map((row) =>
      [...row.children]
        .map((cell) => cell.textContent.trim())
        .join(" ")
        .trim(),
    );
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
const toggle = (day: string) => userEvent.click(screen.getByText(day));
const detailsRows = days.map(({ id, day }) => ({ id, component: `about ${day}` }));

it("starts by the first column descending; running totals follow the order, sums don't", async () => {
  const totals = { calculatedColumns: [{ column: "sold", for: "sum" }], footbar: { label: "All", columns: ["sold"] } };
  render(table({ enableSort: true, ...totals }), { wrapper });
  // The running total starts at the top row: 100, then 100 + 10, then 110 + 9. After the press
  // below it starts from 9 instead, yet both orders end at 119, the sum in the last row.
  expect(shown()).toEqual(["c 100 100", "b 10 110", "A 9 119", "All 119"]);
  await press("sold");
  expect(shown()).toEqual(["A 9 9", "b 10 19", "c 100 119", "All 119"]);
});

it("follows the owner's order after a press on a column that the owner sorts", async () => {
  const sort = vi.fn();
  const props = { enableSort: true, tableColumns: buildSortableColumns<Day>(["day", { key: "sold", sort }]) };
  const { rerender } = render(table(props), { wrapper });
  await press("day");
  await press("sold");
  expect(sort).toHaveBeenCalledOnce();
  // The owner answers through sortBy alone. The data is still in the order b, A, c, and the table
  // is expected to show sold descending: 100, 10, 9.
  rerender(table({ ...props, sortBy: { column: "sold", asc: false } }));
  expect(shown()).toEqual(["c 100", "b 10", "A 9"]);
});

it("expands one row at a time, until it is sorted away or leaves the data", async () => {
  const { rerender } = render(table({ detailsRows, enableSort: true }), { wrapper });
  await toggle("A");
  await toggle("b");
  expect(shown()).toEqual(["c 100", "b 10", "about b", "A 9"]);
  // Takes out row b while it is expanded. When the next render brings it back it must be closed,
  // so its id may not be remembered while it is gone.
  rerender(table({ detailsRows, enableSort: true, data: days.slice(1) }));
  rerender(table({ detailsRows, enableSort: true }));
  expect(screen.queryByText(/about/)).toBeNull();
  await toggle("A");
  await press("sold");
  expect(screen.queryByText(/about/)).toBeNull();
});

it("opens the row that was asked for last, and none when its details fail", async () => {
  // Keeps the handles of each request, so that the test decides when and in what order they
  // settle: 0 belongs to A, 1 to b and 2 to c.
  const loads: { resolve: (value?: unknown) => void; reject: (error: Error) => void }[] = [];
  const getDetailRowData = () => new Promise((resolve, reject) => loads.push({ resolve, reject }));
  render(table({ detailsRows, isAsyncDetails: true, getDetailRowData }), { wrapper });
  await toggle("A");
  await toggle("b");
  await act(async () => loads[1]?.resolve());
  // The answer for A arrives after the one for b and must not take its place.
  await act(async () => loads[0]?.resolve());
  expect(screen.getByText(/about/).textContent).toBe("about b");

  await toggle("c");
  await act(async () => loads[2]?.reject(new Error("No details today")));
  expect(screen.queryByText(/about/)).toBeNull();
  expect(screen.queryByRole("button", { busy: true })).toBeNull();
  expect(shownToasts().at(-1)?.message).toBe("No details today");
});

it("holds back rows with a single visitor until more is asked for", async () => {
  render(table({ hideRows: true, onShowMoreCb: () => {}, id: "days" }), { wrapper });
  // Row b is the one with totalVisitors of 1; c with 2 and A with 5 stay.
  expect(shown()).toEqual(["c 100", "A 9"]);
  await press("Show more");
  expect(shown()).toHaveLength(3);
});

it("orders all rows before it pages them, and copies the page from its menu", async () => {
  const user = userEvent.setup();
  render(table({ isPaginationEnabled: true, defaultPageSize: 2, enableContextMenu: true }), { wrapper });
  // By day descending, the first page of two holds c and b, which leaves A for the second. Cutting
  // the data into pages before ordering it would put c there.
  await press("Next page");
  await press("More actions");
  await user.click(await screen.findByRole("menuitem", { name: "Copy this page" }));
  // No calculated column fills sum here and the rows have no such field, so its cell is empty but
  // keeps its tab.
  expect(await navigator.clipboard.readText()).toBe("day\tsold\tsum\nA\t9\t\n");
});

it.each([
  ["price", null, "EUR", "€0.00"],
  ["price", 1250, "JPY", "¥1,250"],
  ["amountItem", 12.5, "£", "£12.50"],
  ["date", "2026-03-01", "", "1 Mar 2026"],
  ["createdAt", "2026-03-01 19:30:00", "", "1 Mar 2026, 19:30"],
  ["readAt", null, "", ""],
  ["count", 0, "", 0],
])("shows %s of %s %s as %s", (key, value, currency, text) => {
  // The expected amounts and dates are written the British way, so the language is set before the
  // formats run.
  document.documentElement.lang = "en-GB";
  const cell = buildSortableColumns([key], currency)?.[0]?.normalizer(value, {}, 0);
  // Locale data may write the yen sign as JP¥, so the letters are removed before comparing. A
  // count of 0 stays a number and is compared as it is.
  expect(typeof cell === "string" ? cell.replace("JP", "") : cell).toBe(text);
});

it("copies what the cells say, without the columns that hold no plain values", () => {
  const rows = [
    { note: null, venue: { city: "Leeds" }, status: "on", paid: 1250 },
    { note: "two\nlines", venue: { city: "York" }, status: "off", paid: 5 },
  ];
  // This normalizer returns an element, not text, yet the copy is expected to hold its amount
  // without a currency sign: 1250 becomes 12.50 and 5 becomes 0.05.
  const paid = { key: "paid", normalizer: (value: number) => <Currency value={value} code="GBP" /> };
  const columns = buildSortableColumns(["note", "venue", "status", paid]) ?? [];
  // The line break inside a note turns into a space, as it would otherwise split the row in two.
  // The missing note leaves an empty first cell, so the amount keeps its column.
  expect(tableCopyText(rows, columns)).toBe("note\tpaid\n\t12.50\ntwo lines\t0.05\n");
});
