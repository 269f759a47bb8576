/*
 * Works the ticket and table type forms as a person would, then compares the rows in the local
 * server's store with what was typed. `openCreate` and `openEdit` hand back a locator for the
 * dialog, `fill` and `turn` change it, and `save` waits for it to close, while `submit` alone is
 * for a form that is expected to stay open. The tests share one dashboard, so the types are seeded
 * again before each, and the test at the end looks at the problems that the dashboard has noted.
 */
import type { Locator, Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { buy } from "./buy.ts";
import { button, useDashboard } from "./dashboard.ts";
import { seedTypesAgain } from "./ticketsPage.ts";

const dashboard = useDashboard();

beforeEach(() => seedTypesAgain(dashboard.server.world));

/**
 * Searches by name with no regard to the event, and hands back a list. Matched against a list of
 * one, it also proves that no second row was made.
 */
const stored = (name: string) => ticketTypes(dashboard.server.world).all((row) => row.displayName === name);
/**
 * Nothing but signs and spaces may follow the label, so "Price" finds "Price *" and not "Price in
 * KWD".
 */
const field = (form: Locator, label: string) => form.getByLabel(new RegExp(`^${label}\\W*$`));
const turn = (form: Locator, name: string) => form.getByRole("switch", { name }).click();

async function fill(form: Locator, texts: Record<string, string>) {
  // Where a label occurs more than once, the last field is filled: after "Add new range" that is
  // the new row.
  for (const [label, text] of Object.entries(texts)) await field(form, label).last().fill(text);
}

async function openCreate(page: Page, title = "Create Ticket Type") {
  await button(page, title).first().click();
  return page.getByRole("dialog", { name: title });
}

async function openEdit(page: Page, name: string) {
  await button(page, `Edit ${name}`).click();
  return page.getByRole("dialog", { name: /^Edit/ });
}

const submit = (form: Locator) => button(form, /^(Create|Save changes).*/).click();

async function save(form: Locator) {
  await submit(form);
  await form.waitFor({ state: "detached" });
}

test("a free ticket takes a name, a price and a quantity, from the keyboard alone", async () => {
  const page = await dashboard.openSignedIn("/event/106/tickets");
  const form = await openCreate(page);
  // Nothing is clicked once the form is open, so the focus must already be in Name. One Tab then
  // leads to the price, 0, and the next to the quantity, 120.
  await field(form, "Name").waitFor();
  await page.keyboard.type("Open Door");
  for (const text of ["0", "120"]) {
    await page.keyboard.press("Tab");
    await page.keyboard.type(text);
  }
  await page.keyboard.press("Enter");
  await page.getByRole("listitem").filter({ hasText: "Open Door" }).getByText("Free").waitFor();
  expect(stored("Open Door")).toMatchObject([{ faceValue: 0, maxInventory: 120, active: true }]);
});

test("a paid ticket keeps its advanced settings and its dates, whatever the browser's zone", async () => {
  const context = await dashboard.browser.newContext({ timezoneId: "Pacific/Auckland", locale: "en-GB" });
  const page = await dashboard.openSignedIn("/event/102/tickets", { context });
  let form = await openCreate(page);
  // Three mistakes at once: the name equals the seeded "First Release" but for its case and a
  // leading space, the price has three decimals, and 41 tickets are held out of 40.
  await fill(form, { Name: " first release", Price: "19.999", "Max number of sales": "40" });
  await button(form, "Show advanced settings").click();
  await turn(form, "Hold tickets");
  await fill(form, { "Hold for": "Crew", "Quantity of tickets": "41" });
  // The advanced part is folded away before saving, yet the message about its holds must still
  // come into view.
  await button(form, "Hide advanced settings").click();
  await submit(form);
  await form.getByText("A ticket type with this name already exists").waitFor();
  await form.getByText("Enter an amount with at most 2 decimal places").waitFor();
  await form.getByText("The quantity of holds is more than available ticket quantity.").waitFor();

  await fill(form, { Name: "Late Release", Price: "1,019.99", "Quantity of tickets": "5" });
  await form.getByRole("textbox", { name: "Description" }).fill("Entry after nine.");
  await turn(form, "scanned multiple times");
  await form.getByRole("radio", { name: "Between set dates", exact: true }).check();
  await fill(form, { "Sales start": "01/03/2040 09:00", "Sales end": "02/03/2040 18:30" });
  await page.keyboard.press("Enter");
  await save(form);
  // Money is stored in the currency's smallest unit, so 1,019.99 becomes 101,999. The dates are
  // read day first and stored as typed, though the browser runs on Auckland's time.
  expect(stored("Late Release")).toMatchObject([
    {
      faceValue: 101_999,
      description: "<p>Entry after nine.</p>",
      ticketHolds: [{ description: "Crew", quantity: 5 }],
      ticketScanRules: [{ period: "day", quantity: 1 }],
      salesStart: "2040-03-01 09:00:00",
      salesEnd: "2040-03-02 18:30:00",
    },
  ]);

  form = await openEdit(page, "Late Release");
  expect(await field(form, "Sales end").inputValue()).toContain("18:30");
  expect(await field(form, "Hold for").isDisabled()).toBe(true);
  // Only the price and the switch are touched here, so the end of sales has to survive being
  // loaded into the form and saved again.
  await fill(form, { Price: "19.99" });
  await turn(form, "Hold tickets");
  await save(form);
  expect(stored("Late Release")).toMatchObject([{ faceValue: 1999, ticketHolds: [], salesEnd: "2040-03-02 18:30:00" }]);
});

test("buyers of a sliding-scale ticket choose their price, until it is switched off", async () => {
  const page = await dashboard.openSignedIn("/event/103/tickets");
  let form = await openCreate(page);
  await turn(form, "Enable Sliding Scale");
  await fill(form, { Name: "Supporter", "Suggested price": "15", "Max number of sales": "25", "Minimum price": "5" });
  await fill(form, { From: "5", To: "15" });
  await button(form, "Add new range").click();
  await fill(form, { From: "15.01", To: "50" });
  await save(form);
  const priceRanges = [
    { from: 500, to: 1500 },
    { from: 1501, to: 5000 },
  ];
  expect(stored("Supporter")).toMatchObject([{ flagSlidingScale: true, minPrice: 500, priceRanges }]);

  form = await openEdit(page, "Supporter");
  expect(await field(form, "From").last().inputValue()).toBe("15.01");
  // Switching the scale off must also clear what belonged to it: the minimum price of 500 becomes
  // null and both ranges go.
  await turn(form, "Enable Sliding Scale");
  await save(form);
  expect(stored("Supporter")).toMatchObject([{ flagSlidingScale: false, minPrice: null, priceRanges: [] }]);
});

test("time slots are laid over the event's day, adjusted one by one, and edited later", async () => {
  const page = await dashboard.openSignedIn("/event/104/tickets");
  const form = await openCreate(page);
  await fill(form, { Name: "Bookbinding", Price: "9", "Max number of sales": "8" });
  await turn(form, "Sell in time slots");
  await form.getByText("7 time slots").waitFor();
  await fill(form, { "Hours per slot": "1", "Minutes per slot": "30" });
  await form.getByText("4 time slots").waitFor();
  // Four slots of 90 minutes start at 10:00, 11:30, 13:00 and 14:30. The first match is the one at
  // 11:30, as the rows expected below show.
  await button(form, /^Remove .*1:00/)
    .first()
    .click();
  await button(form, /^Edit .*10:00/).click();
  const slot = page.getByRole("dialog", { name: "Edit Time Slot" });
  await fill(slot, { Price: "6.50" });
  await button(slot, "Update").click();
  // The quantity is changed after one slot was given its own price of 6.50. That slot keeps 650
  // but still follows the new quantity of 10.
  await fill(form, { "Max number of sales": "10" });
  await save(form);
  const slots = () =>
    stored("Bookbinding").map((row) => [row.checkInStart?.slice(11, 16), row.faceValue, row.maxInventory]);
  expect(slots()).toEqual([
    ["10:00", 650, 10],
    ["13:00", 900, 10],
    ["14:30", 900, 10],
  ]);

  await page.getByRole("row").getByRole("button", { name: /^Edit/ }).first().click();
  await fill(slot, { Name: "Early Place", "Max number of sales": "3" });
  await save(slot);
  expect(stored("Early Place")).toMatchObject([{ maxInventory: 3, flagTicketHasTimeSlots: true }]);
});

test("a table with a part deposit is confirmed once, then edited", async () => {
  const page = await dashboard.openSignedIn("/event/102/tickets");
  let form = await openCreate(page, "Create Table Type");
  await fill(form, { Name: "Corner Booth", "Price per table": "300", "Max number of sales": "4" });
  await fill(form, { "Minimum Guests Per Reservation": "10", "Maximum Guests Per Reservation": "8" });
  await fill(form, { "Price Per Additional Guest After Minimum": "37.5", "Online Deposit Percentage": "25" });
  await form.getByText("Value must be less than or equal to maximum guests").waitFor();
  await fill(form, { "Minimum Guests Per Reservation": "4" });
  // Not `save`, because a question about the deposit has to be answered first: 25% is paid online,
  // which leaves 75%. The later edit meets no such question.
  await submit(form);
  await page.getByText("You will need to collect the remaining 75% directly.").waitFor();
  await button(page, "Confirm").click();
  await page.getByText("Table type created").waitFor();

  form = await openEdit(page, "Corner Booth");
  await fill(form, { "Maximum Guests Per Reservation": "9" });
  await save(form);
  expect(stored("Corner Booth")).toMatchObject([
    { kind: "table", faceValue: 30_000, guestPrice: 3750, minGuests: 4, maxGuests: 9, depositPercent: 25 },
  ]);
});

test("a deposit ticket is saved only with its terms confirmed as they stand", async () => {
  const page = await dashboard.openSignedIn("/event/103/tickets");
  const form = await openEdit(page, "Standard");
  await turn(form, "free when the attendee checks in");
  await form.getByLabel("I confirm that tickets not scanned in time are charged").check();
  // The terms are ticked before the deadline is changed. That change must undo the tick, so saving
  // is refused until it is set again; two hours are then stored as 120 minutes.
  await form.getByLabel("Check-in deadline").click();
  await page.getByRole("option", { name: "2 hours after the event starts" }).click();
  await submit(form);
  await form.getByText("Confirm the Fundlark terms before saving").waitFor();
  await form.getByLabel("I confirm that tickets not scanned in time are charged").check();
  await save(form);
  expect(stored("Standard")).toMatchObject([
    { fundlarkConfirmed: true, flagRefundedUponCheckInDeadlineOffsetMinutes: 120 },
  ]);
});

test("an event in yen and dinars, sold from stock, loses no sale made while the form is open", async () => {
  const { world } = dashboard.server;
  // Yen have no decimals and dinars three, so 8000 is stored as 8000 and 16.125 as 16,125.
  world.events.change("105", {
    inventoryMode: "stock",
    currency: { currency: "JPY", decimal_places: 0, symbol: "¥" },
    additionalCurrencies: { KWD: { currency: "KWD", decimal_places: 3, symbol: "KD" } },
  });
  const form = await openEdit(await dashboard.openSignedIn("/event/105/tickets"), "Saturday Only");
  expect(await field(form, "Price").inputValue()).toBe("7500");
  expect(Number(await field(form, "Stock").inputValue())).toBeLessThan(1000);
  // Sold behind the open form's back. The stock it shows is now 37 too high; added to the sales as
  // they stand, it would raise the maximum to 1037 instead of leaving it at 1000.
  buy(world, "105", { tickets: [{ typeId: "252", quantity: 37 }] });
  await fill(form, { Price: "8000", "Price in KWD": "16.125" });
  await save(form);
  expect(ticketTypes(world).find("252")).toMatchObject({
    faceValue: 8000,
    currencies: [{ currency: "KWD", faceValue: 16_125 }],
    maxInventory: 1000,
  });
});

test("the server's refusal shows at its field, and leaving asks first", async () => {
  const page = await dashboard.openSignedIn("/event/101/tickets");
  const form = await openEdit(page, "Balcony");
  await fill(form, { "Max number of sales": "10" });
  await submit(form);
  await form.getByText("Must be at least 41").waitFor();
  await page.keyboard.press("Escape");
  await button(page, "Leave").click();
  await form.waitFor({ state: "detached" });
  expect(stored("Balcony")).toMatchObject([{ maxInventory: 80 }]);
});

test("a save whose answer is lost keeps the form, and its retry makes one row", async () => {
  const page = await dashboard.openSignedIn("/event/101/tickets");
  // The request reaches the server and makes its row, but the page never gets the answer. This
  // happens once, so the second save goes through, and must not add another row.
  await page.route("**/ticket-type", (route) => route.fetch().then(() => route.abort()), { times: 1 });
  const form = await openCreate(page);
  await fill(form, { Name: "Terrace", Price: "10", "Max number of sales": "5" });
  await submit(form);
  await page.getByText("this may have been saved").waitFor();
  await save(form);
  expect(stored("Terrace")).toHaveLength(1);
});

test("no page met an error on the way", () => {
  expect(dashboard.problems).toEqual([]);
});
