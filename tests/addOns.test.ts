/*
 * Drives the tickets page in a browser and checks each outcome on screen and, for most steps, in
 * the server's own store. The tests share one dashboard, and a typical step opens a dialog, fills
 * it and waits for it to close before the store is read. What one test leaves in an event stays
 * for the next test that opens it. The closing test opens no page of its own: it judges the
 * problems gathered by those before it, so it has to stay last.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { addOnGroups, addOns } from "../local-api/tickets/inventory.ts";
import { buy } from "./buy.ts";
import { button, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/**
 * Reads the store anew on each call, so an assertion sees the state of that moment and not of an
 * earlier one.
 */
const storedIn = (eventId: string) => addOns(dashboard.server.world).all((row) => row.eventId === eventId);
const section = (page: Page) => page.getByRole("region", { name: "Add-Ons" });
/**
 * An outer list item also matches by the text of the items nested in it. The last match in
 * document order is then the inner one.
 */
const rowOf = (page: Page, name: string) => section(page).getByRole("listitem").filter({ hasText: name }).last();
/**
 * The locator is resolved on each use, so one constant serves a dialog that closes and opens
 * again. A string name matches as a part, ignoring case: "Edit Add-On" would also find an open
 * "Edit Add-On Variant".
 */
const dialog = (page: Page, name: string) => page.getByRole("dialog", { name });

async function fill(form: Locator, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await form.getByRole("textbox", { name: label }).fill(text);
}

async function finish(form: Locator, label: string) {
  await button(form, label).click();
  // A form that is refused stays open and times out here, so code after this call can count on the
  // dialog having closed.
  await form.waitFor({ state: "detached" });
}

async function choose(page: Page, addOn: string, action: string) {
  await button(page, `More actions: ${addOn}`).click();
  await page.getByRole("menuitem", { name: action, exact: true }).click();
}

test("an add-on with stock is created for one time slot, made unlimited, switched off and deleted", async () => {
  const page = await dashboard.openSignedIn("/event/104/tickets");
  await button(section(page), "Create Add-On").click();
  let form = dialog(page, "Create Add-On");
  await fill(form, { Name: "Glazing", Price: "4.35", Stock: "10" });
  await button(form, "Show advanced settings").click();
  // 12 is more than the stock of 10, and the next step switches the ticket type limit on with no
  // type ticked. One submit must therefore bring up both messages.
  await fill(form, { "Maximum quantity": "12" });
  await form.getByRole("switch", { name: "Limit to Certain Ticket Types Only" }).click();
  await button(form, "Create Add-On").click();
  await form.getByText("Value must be less than or equal to stock value").waitFor();
  await form.getByText("Select at least one ticket type").waitFor();

  await fill(form, { "Maximum quantity": "2" });
  await form.getByLabel("Pottery Wheel").check();
  await form.getByRole("combobox", { name: "Select Day" }).click();
  await page.getByRole("option").last().click();
  await form.getByRole("combobox", { name: "Select Time" }).click();
  await page.getByRole("option", { name: "11:00" }).click();
  // Clicking the heading changes no field. It takes the focus off the time list before the form is
  // sent.
  await form.getByRole("heading", { name: "Create Add-On" }).click();
  await finish(form, "Create Add-On");
  await rowOf(page, "Glazing").getByText("10 left").waitFor();
  // Prices are stored in hundredths: 4.35 becomes 435. In floating point 4.35 * 100 falls just
  // under 435, so cutting off the fraction would give 434. The one-element array also requires
  // that the event has exactly one add-on.
  expect(storedIn("104")).toMatchObject([{ faceValue: 435, maxQuantity: 2, prerequisiteTicketTypeIds: ["302"] }]);

  await button(page, "Edit Glazing").click();
  form = dialog(page, "Edit Add-On");
  await form.getByText("10 left").waitFor();
  await form.getByRole("switch", { name: "Unlimited" }).click();
  await finish(form, "Save changes");
  await rowOf(page, "Glazing").getByText("Unlimited").waitFor();

  await choose(page, "Glazing", "Deactivate");
  await finish(dialog(page, "Are you sure?"), "Deactivate");
  await rowOf(page, "Glazing").getByText("Inactive").waitFor();
  // Unlimited is stored as a null stock. The ticket type limit has to come through both the edit
  // and the deactivation, though neither touched it.
  expect(storedIn("104")).toMatchObject([{ stock: null, active: false, prerequisiteTicketTypeIds: ["302"] }]);

  await choose(page, "Glazing", "Delete");
  await finish(dialog(page, "Are you sure?"), "Delete");
  await page.getByText("No Add-Ons Yet").waitFor();
});

test("variants share their add-on's price and switch, and each keeps its own stock", async () => {
  const page = await dashboard.openSignedIn("/event/102/tickets");
  await button(section(page), "Create Add-On").click();
  const form = dialog(page, "Create Add-On");
  await fill(form, { Name: "Hoodie", Price: "35" });
  await form.getByRole("switch", { name: "Enable Variants" }).click();
  // With variants switched on and none added yet, the name and price alone don't make the form
  // ready to send.
  expect(await button(form, "Create Add-On").isDisabled()).toBe(true);

  await button(form, "Add variants").click();
  const variant = dialog(page, "Add Variant");
  await fill(variant, { Name: "Small", Stock: "5" });
  // Enter adds the variant to the table and leaves the dialog open for the next one.
  await variant.getByLabel("Name").press("Enter");
  await variant.getByRole("cell", { name: "Small", exact: true }).waitFor();
  // Differs from "Small" only in its capital, which shows that names are compared without regard
  // to case. The message must come before anything is submitted.
  await fill(variant, { Name: "small" });
  await variant.getByRole("switch", { name: "Unlimited" }).click();
  await variant.getByText("A variant with this name already exists").waitFor();
  await fill(variant, { Name: "Large" });
  // Apply takes in the variant still being typed and closes the dialog, so Large needs no Enter of
  // its own.
  await finish(variant, "Apply");
  await finish(form, "Create Add-On");
  const variants = () => storedIn("102").map(({ name, stock, faceValue, active }) => [name, stock, faceValue, active]);
  expect(variants()).toEqual([
    ["Small", 5, 3500, true],
    ["Large", null, 3500, true],
  ]);

  await button(page, "Edit Small").click();
  await fill(dialog(page, "Edit Add-On Variant"), { Stock: "7" });
  await finish(dialog(page, "Edit Add-On Variant"), "Save");
  // This opens a dialog of the same name as during creation, so the same locator finds it. Here
  // its button is Save, and the add-on already exists.
  await choose(page, "Hoodie", "Add Variant");
  await fill(variant, { Name: "Medium", Stock: "9" });
  await finish(variant, "Save");
  await button(page, "Delete Large").click();
  await finish(dialog(page, "Are you sure?"), "Delete");
  await button(page, "Edit Hoodie").click();
  await fill(dialog(page, "Edit Add-On"), { Price: "32.50" });
  await finish(dialog(page, "Edit Add-On"), "Save changes");
  await choose(page, "Hoodie", "Deactivate");
  await finish(dialog(page, "Are you sure?"), "Deactivate");
  // The add-on's row sums its variants: 7 for Small and 9 for Medium make 16, with Large deleted.
  await section(page).getByText("16 left").waitFor();
  // One edit and one deactivation of the add-on reach both variants, including Medium, which was
  // added later: 32.50 is stored as 3250 on each.
  expect(variants()).toEqual([
    ["Small", 7, 3250, false],
    ["Medium", 9, 3250, false],
  ]);
});

test("a dragged order outlives a failed save, and places an add-on with variants too", async () => {
  const page = await dashboard.openSignedIn("/event/101/tickets");
  const announced = (text: string) => page.getByRole("status").filter({ hasText: text }).waitFor();
  await button(page, "Drag to reorder: Interval Drinks").evaluate((handle) =>
    handle.scrollIntoView({ block: "center" }),
  );
  // Space lifts the row, the arrow moves it one place and Space drops it. Waiting for each
  // announcement keeps a key from arriving before the page is ready for it.
  await button(page, "Drag to reorder: Interval Drinks").press("Space");
  await announced("Interval Drinks");
  // The keys are heard from the task after the one that lifts the row.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)));
  await page.keyboard.press("ArrowDown");
  await announced("position 3 of 3");
  await page.keyboard.press("Space");

  // Only the first save is cut off. The page can't know whether the server received it, hence the
  // careful wording of the message, and the second save goes through.
  await page.route("**/add-ons/sorting/", (route) => route.abort(), { times: 1 });
  await button(section(page), "Save").click();
  await page.getByText("this may have been saved").waitFor();
  // Refreshing with an unsaved order brings up a question, and its Save sends the order again.
  await button(section(page), "Refresh").click();
  await button(dialog(page, "Are you sure?"), "Save").click();
  await page.getByText("Sort order saved").waitFor();
  const { world } = dashboard.server;
  // Add-ons and groups are kept in separate stores but share one numbering: group 451 takes place
  // 2, between the add-ons 401 and 402.
  expect([addOns(world).find("401"), addOnGroups(world).find("451"), addOns(world).find("402")]).toMatchObject([
    { sortOrder: 1 },
    { sortOrder: 2 },
    { sortOrder: 3 },
  ]);
});

test("what was sold meanwhile isn't deleted, and a cancelled event's add-ons can't be changed", async () => {
  const { world } = dashboard.server;
  const page = await dashboard.openSignedIn("/event/101/tickets");
  await button(page, "Delete Large").click();
  // The sale happens while the question is already open, so the page still offers the deletion and
  // the server has to refuse it. The dialog closes on a refusal too.
  buy(world, "101", { addOns: [{ typeId: "405", quantity: 1 }] });
  await finish(dialog(page, "Are you sure?"), "Delete");
  await page.getByText("An add-on that has been sold can't be deleted.").waitFor();

  // The change is made behind the page's back, so the page has to be loaded again to show it.
  world.events.change("101", { flagCancelled: true });
  await page.reload();
  await page.getByText(/Add-on actions are disabled for cancell?ed events/).waitFor();
  expect(await button(page, "Edit Large").isDisabled()).toBe(true);
});

test("no page met an error on the way", () => {
  expect(dashboard.problems).toEqual([]);
});
