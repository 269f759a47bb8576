/*
 * Works the lists on an event's ticket page: reordering by mouse and keyboard, switching off,
 * duplicating, marking as sold out and deleting, for ticket types, table types and time slots.
 * `beforeEach` puts types, carts and add-ons back into the shared world, then a test opens the
 * page, acts through its menus and dialogs, and checks the list shown or the store behind it.
 * Several tests change the store while a dialog is open, as another customer would, or have one
 * request refused, to see that nothing is lost or half done.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openSales } from "../local-api/sales/ledger.ts";
import { addOns, carts, ticketTypes } from "../local-api/tickets/inventory.ts";
import { seedAddOns, seedCarts } from "../local-api/tickets/seed.ts";
import { buy } from "./buy.ts";
import { useDashboard } from "./dashboard.ts";
import {
  answer,
  choose,
  namesIn,
  openTickets,
  press,
  refuseOnce,
  rowOf,
  sectionOf,
  seedTypesAgain,
} from "./ticketsPage.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
const world = () => dashboard.server.world;
const SEEDED = ["Early Bird", "General Admission", "Balcony", "Student", "Press"];
/**
 * Vitest's polls give up after one second by default; these have 20.
 */
const patiently = { timeout: 20_000 };

beforeEach(() => {
  seedTypesAgain(world());
  // Carts have to go first: one left by `fillCart` would change the numbers that a question
  // states, such as "2 customers with 5 of these".
  for (const { id } of carts(world()).all()) carts(world()).remove(id);
  for (const row of seedCarts()) carts(world()).add(row);
  for (const row of seedAddOns()) addOns(world()).add(row);
});
afterEach(() => expect(dashboard.problems).toEqual([]));

async function open(eventId = "101"): Promise<Page> {
  const page = await openTickets(dashboard, eventId);
  // With the list in view, checks that don't wait, such as `count`, can't run on a page that is
  // still empty.
  await page.getByRole("list", { name: "Ticket Types" }).waitFor();
  return page;
}
const expectOrder = (page: Page, names: string[], list = "Ticket Types") =>
  expect.poll(() => namesIn(page, list), patiently).toEqual(names);
const handleOf = (page: Page, name: string) => rowOf(page, name).getByRole("button", { name: /reorder/ });
const fillCart = (ticketTypeId: string) =>
  carts(world()).create({ eventId: "101", customer: "Late Comer", ticketTypeId, quantity: 4 });

/**
 * Space lifts the row, the arrow moves it one place and Space drops it. How far this has come is
 * read from the status text that names the row, which is empty before the lift and changes with
 * the move.
 */
async function moveDownByKeyboard(page: Page, name: string): Promise<void> {
  const place = async () => (await page.getByRole("status").filter({ hasText: name }).allTextContents()).join();
  await handleOf(page, name).press("Space");
  await expect.poll(place, patiently).not.toBe("");
  const lifted = await place();
  await expect
    .poll(
      async () => {
        // An arrow pressed too early is lost, so it is pressed again every 400 ms, but only while
        // the text is still that of the lift. Once the text has changed no further arrow follows,
        // and the row goes down by one place.
        if ((await place()) === lifted) await page.keyboard.press("ArrowDown");
        return place();
      },
      { ...patiently, interval: 400 },
    )
    .not.toBe(lifted);
  await page.keyboard.press("Space");
}

test("ticket types are dragged, undone, redone and saved; a failed save can be tried again", async () => {
  const page = await open();
  const tickets = sectionOf(page, "Ticket Types");
  await handleOf(page, "Early Bird").hover();
  await page.mouse.down();
  const target = await handleOf(page, "Balcony").boundingBox();
  // The pointer moves in 12 steps, as a drag is followed by its moves and a single jump could be
  // missed. Ending on Balcony's handle takes Early Bird from first place to third.
  await page.mouse.move(target!.x + 5, target!.y + 14, { steps: 12 });
  await page.mouse.up();
  const moved = ["General Admission", "Balcony", "Early Bird", "Student", "Press"];
  await expectOrder(page, moved);

  // The first press after a drop may be swallowed with the drop's own click.
  const undo = tickets.getByRole("button", { name: "Undo" });
  // A click yields undefined, so the poll ends only when the button is disabled, that is when
  // nothing is left to undo.
  await expect.poll(async () => (await undo.isDisabled()) || undo.click(), patiently).toBe(true);
  await expectOrder(page, SEEDED);
  expect(await tickets.getByRole("button", { name: "Save" }).count()).toBe(0);
  await press(tickets, "Redo");
  await press(tickets, "Redo");

  // By this mark the assistant asks before she presses it.
  await tickets.locator("[data-confirms]", { hasText: "Save" }).waitFor();
  await refuseOnce(page, "PATCH", /sorting/, "Not now");
  await press(tickets, "Save");
  await page.getByText("Not now").waitFor();
  await press(tickets, "Save");
  await page.getByText("Sort order saved").waitFor();
  await expectOrder(page, moved);
  // After loading the page again, the order can only come from the server.
  await page.reload();
  await expectOrder(page, moved);
});

test("an unsaved table order holds up its own kind's actions and leaving, and nothing else", async () => {
  const page = await open();
  await moveDownByKeyboard(page, "Stage-side Booth");
  await expectOrder(page, ["Mezzanine Table", "Stage-side Booth"], "Table Types");

  await choose(page, "Student", "Deactivate Ticket Type");
  await answer(page, "Deactivate");
  await rowOf(page, "Student").getByText("Inactive").waitFor();
  await choose(page, "Student", "Activate Ticket Type");
  // Without `exact`, "Active" would be found in "Inactive" too.
  await rowOf(page, "Student").getByText("Active", { exact: true }).waitFor();

  await page.getByRole("link", { name: "Home", exact: true }).first().click();
  await answer(page, "Stay");
  await choose(page, "Mezzanine Table", "Deactivate Table Type");
  // This saves the order and no more: type 212 is still active below, and has to be deactivated by
  // a second choice.
  await answer(page, "Save Changes");
  await page.getByText("Sort order saved").waitFor();
  expect(ticketTypes(world()).find("212")).toMatchObject({ sortOrder: 1, active: true });

  await choose(page, "Mezzanine Table", "Deactivate Table Type");
  await answer(page, "Deactivate");
  await rowOf(page, "Mezzanine Table").getByText("Inactive").waitFor();
});

test.each(["stock", "maximum"])(
  "in %s mode a duplicate has its own name, the whole quantity and the next place",
  async (inventoryMode) => {
    world().events.change("101", { inventoryMode });
    const page = await open();
    await choose(page, "General Admission", "Duplicate Ticket Type");
    await press(page.getByRole("dialog", { name: "Duplicate Ticket Type" }), "Create Ticket Type");
    await page.getByText("Ticket type created").waitFor();
    await page.reload();
    // The copy goes in at index 2, right after General Admission at index 1. `toSpliced` returns a
    // new list and leaves `SEEDED` as it is for the other tests.
    await expectOrder(page, SEEDED.toSpliced(2, 0, "General Admission (copy)"));
    // The copy gets the full 350 with none sold, in stock mode as well, rather than what is left
    // of the original.
    expect(await rowOf(page, "General Admission (copy)").textContent()).toMatch(/£24\.00.*0 of 350/);
  },
);

// The columns are the name, the id, the question about carts, the answer to it, and how many carts
// then remain. Balcony is in nobody's cart, so no question comes; allowing purchases keeps both
// carts of General Admission, and clearing leaves none.
test.each([
  ["Balcony", "203", undefined, undefined, 0],
  ["General Admission", "202", "There are 2 customers with 5 of these", "Allow Purchases", 2],
  ["Stage-side Booth", "211", "There is a customer with 1 of these", "Clear Cart", 0],
])("%s is marked sold out", async (name, id, question, choice, cartsLeft) => {
  const page = await open();
  await choose(page, name, "Mark as Sold Out");
  await answer(page, "Mark as Sold Out");
  if (question && choice) {
    await page.getByText(question).waitFor();
    await answer(page, choice);
  }
  await page.getByText(`${name} is marked as sold out`).waitFor();
  await rowOf(page, name).getByText("Sold out").waitFor();
  expect(carts(world()).all((cart) => cart.ticketTypeId === id)).toHaveLength(cartsLeft);
  await press(page, `More actions: ${name}`);
  expect(await page.getByRole("menuitem").allTextContents()).not.toContain("Mark as Sold Out");
});

test("a cart filled while the sold-out question is open is asked about, and a refusal shows in the dialog", async () => {
  const page = await open();
  await choose(page, "Balcony", "Mark as Sold Out");
  // Filled after the menu was used and before the answer, so the carts must be looked up when the
  // answer is given, not when the dialog opens.
  const cart = fillCart("203");
  await answer(page, "Mark as Sold Out");
  await refuseOnce(page, "POST", /sold-out/, "Not now");
  await answer(page, "Clear Cart");
  await page.getByRole("dialog").getByText("Not now").waitFor();
  await answer(page, "Close");
  expect([carts(world()).find(cart.id), ticketTypes(world()).find("203")?.flagSoldOut]).toEqual([cart, undefined]);
});

test("what has orders or lies in a cart can't be deleted, and says why", async () => {
  const page = await open();
  for (const [name, reason] of [
    ["Early Bird", "Cannot delete ticket type with existing orders"],
    ["Student", "Cannot delete ticket type that is in cart"],
    ["Stage-side Booth", "Cannot delete table type with existing orders"],
  ] as const) {
    await press(page, `More actions: ${name}`);
    const entry = page.getByRole("menuitem", { name: /Delete/, disabled: true });
    // Waits for the entry that is no longer busy, so that the tooltip gives the final reason.
    await entry.and(page.locator("[aria-busy=false]")).hover({ force: true });
    await page.getByRole("tooltip", { name: reason }).waitFor();
    await page.getByRole("heading", { name: "Tickets", exact: true }).click();
  }

  await choose(page, "Press", "Delete Ticket Type");
  // The menu still allowed deletion, so this cart comes in after the check, and the refusal has to
  // show in the dialog.
  fillCart("205");
  await answer(page, "Delete");
  await page.getByRole("dialog").getByText("Cannot delete ticket type that is in cart").waitFor();
  expect(ticketTypes(world()).find("205")).toBeDefined();
});

test("deleting frees the add-ons that require the type, but only when it goes", async () => {
  const requiring = ["401", "403", "404", "405"];
  for (const id of requiring) addOns(world()).change(id, { prerequisiteTicketTypeIds: ["212", "203"] });
  const prerequisites = () => requiring.map((id) => addOns(world()).find(id)?.prerequisiteTicketTypeIds?.join());
  const page = await open();
  await choose(page, "Mezzanine Table", "Delete Table Type");
  await page.getByText("associated with an add-on").waitFor();

  await refuseOnce(page, "DELETE", /ticket-type\/212/, "Not now");
  await answer(page, "Delete");
  await page.getByRole("dialog").getByText("Not now").waitFor();
  // The set folds four equal strings into one, so a single member shows that the add-ons agree. A
  // refused deletion leaves 212 with 203; a successful one takes out only 212.
  expect(new Set(prerequisites())).toEqual(new Set(["212,203"]));

  await answer(page, "Delete");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await expectOrder(page, ["Stage-side Booth"], "Table Types");
  expect(new Set(prerequisites())).toEqual(new Set(["203"]));
});

test("a type is deleted from its form, by the rule of its menu", async () => {
  const page = await open();
  const form = page.getByRole("dialog", { name: "Edit Ticket Type" });
  await press(page, "Edit Balcony");
  // The hover goes to a focusable span in the footer and not to the disabled button, as browsers
  // may give such a button no pointer events.
  await form.locator("footer span[tabindex]").hover();
  await page.getByRole("tooltip").getByText("is associated with other orders and add-ons").waitFor();
  expect(await form.getByRole("button", { name: "Delete", exact: true }).isDisabled()).toBe(true);
  await press(form, "Cancel");

  await press(page, "Edit Press");
  await press(form, "Delete");
  await press(page.getByRole("dialog", { name: "Are you sure?" }), "Delete");
  // `first` means whichever dialog is there, so this waits until both the question and the form
  // are gone.
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  await expectOrder(page, SEEDED.slice(0, -1));
});

test("the time slots' own Create starts with the event's day laid out", async () => {
  const page = await open("104");
  await press(page, "Create time slots");
  const texts = { Name: "Tour", Price: "4", "Max number of sales": "9", "Group name": "Kiln Tour" };
  // Labels match by part, so "Name" also finds "Group name"; `first` takes the earlier one.
  for (const [name, text] of Object.entries(texts)) await page.getByRole("dialog").getByLabel(name).first().fill(text);
  await answer(page, "Create Ticket Type");
  await page.getByText("Ticket type created").waitFor();
  expect(ticketTypes(world()).all((row) => row.slotGroupName === "Kiln Tour").length).toBeGreaterThan(1);
});

test("a cancelled event's types can't be changed", async () => {
  world().events.change("102", { flagCancelled: true });
  const page = await open("102");
  await choose(page, "First Release", "Duplicate Ticket Type");
  await expect.poll(() => page.getByText("Ticket actions are disabled for canceled events.").count()).toBe(2);
  expect(await page.getByRole("dialog").count()).toBe(0);
  expect(await page.getByRole("button", { name: "Edit First Release" }).isDisabled()).toBe(true);
});

test("time slots are switched off and removed one by one, by group and by day, unless they have sales", async () => {
  buy(world(), "104", { tickets: [{ typeId: "311", quantity: 3 }] });
  const page = await open("104");
  const slots = sectionOf(page, "Time Slots");
  const row = (time: string) => slots.getByRole("row").filter({ hasText: new RegExp(`Place\\s*${time}`) });
  async function removeAll(entry: RegExp) {
    await press(slots, "Remove slots");
    await page.getByRole("menuitem", { name: entry }).click();
    await answer(page, "Remove");
  }
  await expectOrder(page, ["Market Entry"]);

  await press(row("11:00"), "Deactivate");
  await answer(page, "Deactivate");
  await row("11:00").getByText("Inactive").waitFor();

  await press(row("10:00"), "Remove");
  await answer(page, "Remove");
  await row("10:00").getByText("Removing...").waitFor();
  await page.getByText("1 time slot removed").waitFor();
  expect(await row("10:00").count()).toBe(0);

  await removeAll(/all slots on/);
  await page.getByText("Time slots that already have sales can't be removed.").waitFor();
  await removeAll(/Pottery Wheel/);
  await page.getByText("Pottery Wheel removed").waitFor();
  await slots.getByText("Screen Printing").waitFor();

  // Takes the last order out of the ledger, after which the removal by day that was refused before
  // goes through.
  openSales(world(), "104").orders.pop();
  await removeAll(/all slots on/);
  await page.getByText("Time slots removed for").waitFor();
  await slots.getByText("No time slots yet").waitFor();
});

test("among 300 ticket types the last can be moved and deleted, and orders are counted only for the one in question", async () => {
  for (let place = 1; place <= 300; place++) {
    const type = { displayName: `Tier ${place}`, sortOrder: place, faceValue: 1000 + place, maxInventory: 50 };
    ticketTypes(world()).create({ ...type, eventId: "106", kind: "ticket", active: true });
  }
  const page = await open("106");
  // Finding one role among so many rows takes the test itself a while.
  page.setDefaultTimeout(30_000);
  // Counts the page's own requests since it was loaded: none for moving and saving among 300 rows,
  // and two for deleting one type, not one for each row.
  const orderCounts = () =>
    page.evaluate(() => performance.getEntriesByType("resource").filter(({ name }) => name.includes("/orders")).length);
  await expect.poll(() => namesIn(page, "Ticket Types"), patiently).toHaveLength(300);

  await moveDownByKeyboard(page, "Tier 299");
  await press(sectionOf(page, "Ticket Types"), "Save");
  await page.getByText("Sort order saved").waitFor();
  expect(await orderCounts()).toBe(0);

  await choose(page, "Tier 298", "Delete Ticket Type");
  await answer(page, "Delete");
  // Tier 299 went below 300 and Tier 298 is gone, which leaves 297, 300, 299.
  await expect
    .poll(async () => (await namesIn(page, "Ticket Types")).slice(-3), patiently)
    .toEqual(["Tier 297", "Tier 300", "Tier 299"]);
  expect(await orderCounts()).toBe(2);
});
