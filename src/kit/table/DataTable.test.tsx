/*
 * Drives the table the way a user does, by pressing named buttons, typing in the search field and
 * ticking boxes, and then reads the text of the rows or the calls that callbacks got. Five guests
 * feed the rendered cases: `table` fills in the common props, a test adds its own, and `shown` and
 * `press` read and work the result. State builds up within a test, so its steps depend on their
 * order. The last cases call `pageLinks` directly and render nothing.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, it, onTestFinished, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { CustomContextMenu } from "../actions/CustomContextMenu";
import type { DataTableProps } from "./data-table-props";
import { DataTable } from "./DataTable";
import { pageLinks } from "./page-links";

const wrapper = withTexts(await loadTexts());
/**
 * Seats equal the id, so a text such as "Elin2" tells both the name and the place in the unsorted
 * list.
 */
const guests = ["Cleo", "Ada", "Elin", "Bram", "Dev"].map((name, id) => ({ id, name, seats: id }));
type Guest = (typeof guests)[number];

const columns = [
  { key: "name", title: "Name", sortable: true },
  { key: "seats", title: "Seats" },
];
const table = (props: Partial<DataTableProps<Guest>>) => (
  <DataTable columns={columns} data={guests} getRowId={({ id }) => id} {...props} />
);
/**
 * The first row holds the headings and is cut off. The cells of a row run together without a
 * space, so Cleo with 0 seats reads "Cleo0".
 */
const shown = () =>
  screen
    .getAllByRole("row")
    .slice(1)
    .map((row) => row.textContent)
    .join(" ");
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

// Two rows a page give Cleo Ada, Elin Bram, Dev. Sorted upwards, the first page is Ada Bram, which
// shows that the sort covers all five rows and leaves page 2. The search for "l" is typed on page
// 3 and finds just Elin and Cleo, still in descending order.
it("sorts and searches all pages, and starts at the first page again", async () => {
  const onSortStateChange = vi.fn();
  render(table({ isSearchable: true, isPaginationEnabled: true, initialPageSize: 2, onSortStateChange }), { wrapper });
  await press("Next page");
  expect(shown()).toBe("Elin2 Bram3");
  await press("Name");
  expect(shown()).toBe("Ada1 Bram3");
  await press("Name");
  expect(onSortStateChange).toHaveBeenLastCalledWith({ key: "name", direction: "desc" });
  await press("3");
  await userEvent.type(screen.getByRole("searchbox"), "l");
  expect(shown()).toBe("Elin2 Cleo0");
  await userEvent.type(screen.getByRole("searchbox"), "x");
  screen.getByText("No results found");
});

it("has how much a search finds read out", async () => {
  const read = (document.ariaNotify = vi.fn());
  onTestFinished(() => void delete document.ariaNotify);
  render(table({ isSearchable: true, isPaginationEnabled: true, initialPageSize: 1 }), { wrapper });
  // One row fits on the page but two names hold an "l", so "2 rows" proves that the count spans
  // the pages. Comparing the whole list of calls also rules out a second announcement.
  await userEvent.type(screen.getByRole("searchbox"), "l");
  await vi.waitFor(() => expect(read.mock.calls).toEqual([["2 rows"]]));
});

it("falls back to the last page when its own page's rows go", async () => {
  const paged = { isPaginationEnabled: true, initialPageSize: 2 };
  const { rerender } = render(table(paged), { wrapper });
  // Five rows at two a page make three pages. Four rows leave two, so page 3 is gone and the rows
  // of page 2 are expected.
  await press("3");
  rerender(table({ ...paged, data: guests.slice(0, 4) }));
  expect(shown()).toBe("Elin2 Bram3");
});

it("leaves a server's page as it comes", async () => {
  const serverMode = { page: 2, pageSize: 5, total: 11, onPageChange: vi.fn() };
  render(table({ isPaginationEnabled: true, serverMode, initialSort: { key: "name", direction: "asc" } }), { wrapper });
  // The rows keep the order they were given in, although `initialSort` asks for names upwards, and
  // all five stand there as page 2. With 11 rows in total there is a page 3 to ask for.
  expect(shown()).toBe("Cleo0 Ada1 Elin2 Bram3 Dev4");
  await press("Next page");
  expect(serverMode.onPageChange).toHaveBeenCalledWith(3);
});

it("hides columns, also from the copy, but never the last one", async () => {
  // `setup` puts a stub in place of the clipboard, which the last line reads back.
  const user = userEvent.setup();
  render(table({ enableCopyTable: true, data: guests.slice(0, 2) }), { wrapper });
  await press("Show / hide columns");
  await user.click(await screen.findByRole("menuitemcheckbox", { name: "Seats" }));
  await user.click(screen.getByRole("menuitemcheckbox", { name: "Name" }));
  expect(shown()).toBe("Cleo Ada");
  await press("Copy table");
  expect(await navigator.clipboard.readText()).toBe("Name\nCleo\nAda\n");
});

it.each([1280, 380])("at %i px, selects only the rows that the search shows, and keeps the others", async (width) => {
  // The two widths lie on either side of the default `mobileBreakpoint` of 640, so both layouts
  // are tried.
  const frame = vi.spyOn(HTMLElement.prototype, "clientWidth", "get").mockReturnValue(width);
  onTestFinished(() => frame.mockRestore());
  const onChange = vi.fn();
  render(table({ isSearchable: true, selection: { selectedIds: new Set(["4"]), onChange } }), { wrapper });
  await userEvent.type(screen.getByRole("searchbox"), "a");
  await userEvent.click(screen.getByRole("checkbox", { name: "Select all rows" }));
  // "a" finds Ada and Bram, ids 1 and 3. Dev, id 4, was selected before and is hidden by the
  // search, yet must stay in the set.
  expect(onChange).toHaveBeenCalledWith(new Set(["4", "1", "3"]));
});

it("lets nobody tick the rows that stand until other ones are there", async () => {
  const onChange = vi.fn();
  render(table({ isLoading: true, selection: { selectedIds: new Set(["4"]), onChange } }), { wrapper });
  for (const box of screen.getAllByRole("checkbox")) await userEvent.click(box);
  // Any call that did come must still hold one id, the 4 from the start. No call at all passes
  // too.
  expect(onChange.mock.calls.every(([ids]) => ids.size === 1)).toBe(true);
});

it("names a row's menu after the row, but not its cell, and takes no choice in it, double clicked or not, for a press on the row", async () => {
  const [onRowClick, onClick] = [vi.fn(), vi.fn()];
  const menu = (guest: Guest) => <CustomContextMenu context={guest} items={[{ key: "a", label: "Resend", onClick }]} />;
  render(table({ onRowClick, getRowActions: (guest) => [{ type: "node", content: menu(guest) }] }), { wrapper });
  // Throws unless exactly one cell matches, so the cell with the menu must not carry the name
  // "Ada" as well.
  screen.getByRole("cell", { name: /Ada/ });
  await press("More actions: Ada");
  await userEvent.click(await screen.findByRole("menuitem"));
  expect(onClick).toHaveBeenCalledWith(guests[1]);
  // The menu has closed by the second half of a double click, which lands on the row below.
  fireEvent.click(screen.getByText("Ada"), { detail: 2 });
  expect(onRowClick).not.toHaveBeenCalled();
  // A plain click on the same text does reach the row, so the silence before it came from the
  // double click.
  await userEvent.click(screen.getByText("Ada"));
  expect(onRowClick).toHaveBeenCalledWith(guests[1]);
});

// Each expected line has seven entries, gaps included, so the pager keeps its length while the
// user moves from page 1 to 10 to 20.
it.each([
  [3, 7, "1 2 3 4 5 6 7"],
  [1, 20, "1 2 3 4 5 ... 20"],
  [10, 20, "1 ... 9 10 11 ... 20"],
  [20, 20, "1 ... 16 17 18 19 20"],
])("offers on page %i of %i: %s", (current, total, links) => {
  expect(pageLinks(current, total).join(" ")).toBe(links);
});
