/*
 * Checks the budget sheet from the order of its Tab stops up to whole editing sessions on the
 * opened screen. The screen tests share the seeded event 101, whose total starts at £2,660.50, and
 * follow each change through that total. Where a colleague is needed, a second client changes the
 * same `world` behind the page's back.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { getI18n } from "react-i18next";
import { expect, onTestFinished, test } from "vitest";
import { mapBudgetItem } from "./budget-item";
import type { BudgetSection } from "./budget-tree";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { cellNamed, nextPosition } from "./sheet";

const SHEET = "/event/101/budget";
/**
 * Narrowed to the region of the grand total, because the sections show amounts of their own.
 */
const total = async () => within(await screen.findByRole("region", { name: "Total Budget" }));
/**
 * Reads what the focused input contains, which shows both where the focus is and what stands
 * there.
 */
const focused = () => (document.activeElement as HTMLInputElement).value;

/**
 * The items are given an id only; `mapBudgetItem` fills in the rest.
 */
const section = (id: string, itemIds: string[], subsections: BudgetSection[] = []): BudgetSection => ({
  id,
  eventId: "5",
  sectionName: id,
  subsections,
  items: itemIds.flatMap((itemId) => mapBudgetItem({ id: itemId }, id)),
});
/**
 * Section 2 is nested in section 1 and has no lines, so the Tab order must pass through a nested
 * and an empty section before it reaches section 3.
 */
const TREE = [section("1", ["11", "12"], [section("2", [])]), section("3", ["31"])];

// A line's last stop is its category: both the category and the responsible user lead on to the
// next line. Undefined means that there is no further cell, as at the end of the sheet or of a new
// line.
test.each([
  ["section 1 sectionName", "item 11 name"],
  ["item 11 name", "item 11 cost"],
  ["item 11 category", "item 12 name"],
  ["item 11 responsibleUsers", "item 12 name"],
  ["item 12 category", "section 2 sectionName"],
  ["section 2 sectionName", "section 3 sectionName"],
  ["item 31 category", undefined],
  ["item new type", "item new category"],
  ["item new category", undefined],
])("Tab leads from %s to %s", (from, to) => {
  expect(nextPosition(TREE, cellNamed(from))).toEqual(to && cellNamed(to));
});

test("a line is added where it says what it lacks, and counts at once", async () => {
  const { user } = await openScreen(SHEET);
  await (await total()).findByText("£2,660.50");
  await user.click((await screen.findAllByRole("button", { name: "Add Item" }))[0]!);
  const row = await screen.findByRole("group", { name: "Add Item" });
  // The letter is dropped while typing, which leaves 12.5.
  await fill({ "Enter amount": "12x.5" }, row);
  await press("Save");
  await screen.findByText("Please enter item name!");
  // Types without clicking first, so it also proves that the refused save has put the focus into
  // the name.
  await user.keyboard("Flowers");
  // These belong to a Japanese keyboard, which is still converting what was typed.
  for (const key of ["Enter", "Escape"]) fireEvent.keyDown(document.activeElement!, { key, isComposing: true });
  // With a name typed, leaving the page has to ask; staying must keep the draft for the steps
  // below.
  await user.click(screen.getByRole("link", { name: "Budget" }));
  await press("Stay", await findDialog());
  await choose("Select Expense/Revenue", "Expense", row);
  await choose("Select Type", "Vendor", row);
  await press("Save");
  // 2,660.50 and the new 12.50 make 2,673.00.
  await (await total()).findByText("£2,673.00");
  // The focus has gone to the name of the saved line.
  expect(focused()).toBe("Flowers");
});

test("Enter and Tab save a cell, Escape takes it back, and two cells of one line don't undo each other", async () => {
  const { user, world } = await openScreen(SHEET);
  await user.click(await screen.findByDisplayValue("Hall hire"));
  await user.keyboard(" and bar{Tab}");
  expect(focused()).toBe("1800");
  // The 0 is added to 1800. The 16,200 more that this makes lift the total from 2,660.50 to
  // 18,860.50.
  await user.keyboard("0{Enter}");
  await (await total()).findByText("£18,860.50");
  await user.keyboard("9{Escape}");
  expect(focused()).toBe("18000");
  // Opening the screen again on the same world shows that both edits were really stored, and that
  // neither undid the other.
  await openScreen(SHEET, { world });
  await screen.findByDisplayValue("Hall hire and bar");
  const cost = await screen.findByDisplayValue<HTMLInputElement>("18000");

  await act(() => getI18n().changeLanguage("de"));
  // The language is shared by the tests of this file, so it is put back even if this one fails.
  onTestFinished(async () => void (await getI18n().changeLanguage("en-GB")));
  await user.clear(cost);
  // A negative amount is refused, and the cell keeps it for the user to correct.
  await user.type(cost, "-250{Enter}");
  expect(cost.value).toBe("-250");
  await user.clear(cost);
  // In German the point groups thousands and the comma starts the decimals.
  await user.type(cost, "1.800,5{Enter}");
  await screen.findByDisplayValue("1800,50");
});

test("a line's new name leaves the amount that a colleague has changed since the page was opened", async () => {
  const { user, world } = await openScreen(SHEET);
  await user.click(await screen.findByDisplayValue("Cleaning"));
  const attributes = { name: "Cleaning", cost: "910", costCurrency: "GBP", category: "Vendor", type: "expense" };
  // Changes the amount on the server only; the open page still shows the old one.
  await signIn(undefined, world).put("event/budget-section/item/2", { data: { attributes } });
  await user.keyboard(" and waste{Enter}");
  // Cleaning cost 240.50, so 2,660.50 - 240.50 + 910 gives 3,330.00. Had the page sent its old
  // amount along with the name, the total would not have moved.
  await (await total()).findByText("£3,330.00");
  screen.getByDisplayValue("910");

  // Now the line is gone from the server while the page still shows it, and the next edit must
  // discover that.
  await signIn(undefined, world).delete("event/budget-section/item/2");
  await user.click(screen.getByDisplayValue("Cleaning and waste"));
  await user.keyboard(" bins{Enter}");
  await screen.findByText(/^Someone else has removed this/);
  expect(screen.queryByDisplayValue(/^Cleaning/)).toBeNull();
});

test("a cell shows its saved text again once the user has refused what the assistant wrote", async () => {
  const { user, sent } = await openScreen(SHEET);
  // Answers the question whether a change may be made with a refusal.
  window.__ksMayChange = () => Promise.resolve(false);
  onTestFinished(() => void delete window.__ksMayChange);
  const cost = await screen.findByDisplayValue<HTMLInputElement>("1800");
  await user.type(cost, "00{Tab}");
  await waitFor(() => expect(cost.value).toBe("1800"));
  delete window.__ksMayChange;
  // Passing through the cell once more must save nothing, which holds only if the refused text has
  // been forgotten.
  await user.click(cost);
  await user.tab();
  expect(sent("PUT")).toEqual([]);
});

test("deleting asks first, and No means no", async () => {
  const { user } = await openScreen(SHEET);
  const remove = async () => press("Delete Row: Cleaning");
  await remove();
  // Enter is pressed with No focused, so it must act as that button and not as a general yes.
  within(await findDialog())
    .getByRole("button", { name: "No" })
    .focus();
  await user.keyboard("{Enter}");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(screen.getByDisplayValue("Cleaning")).toBeDefined();
  await remove();
  await press("Yes", await findDialog());
  // 2,660.50 less the 240.50 for cleaning.
  await (await total()).findByText("£2,420.00");
  expect(screen.queryByDisplayValue("Cleaning")).toBeNull();
});

test("a section isn't deleted with a line that a colleague has planned in it unseen", async () => {
  const { user, world, sent } = await openScreen(SHEET);
  const attributes = { name: "Toilets", cost: "900", costCurrency: "GBP", category: "Vendor", type: "expense" };
  const [remove] = await screen.findAllByRole("button", { name: "Delete Section" });
  // The new line is stored after the page was loaded, so the user who deletes the section hasn't
  // seen it.
  await signIn(undefined, world).post("event/budget-section/1/item", { data: { attributes } });
  await user.click(remove!);
  await press("Yes", await findDialog());
  await screen.findByText(/^This has changed since/);
  // The deletion is held back before any request for it goes out, and the page then shows the
  // colleague's line.
  expect(sent("DELETE")).toEqual([]);
  screen.getByDisplayValue("Toilets");
});
