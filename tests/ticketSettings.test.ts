/*
 * Works an event's ticket settings, its anti-scalping dialog and its booking fees, then checks the
 * result on the page or in the local server's store. The tests share one server, and after each
 * the dashboard's list of problems must be empty.
 */
import { afterEach, expect, test, vi } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { answer, openTickets, press, refuseOnce, rowOf, sectionOf } from "./ticketsPage.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
const stored = (id: string) => dashboard.server.world.events.find(id);
const SAVED = "Successfully updated ticket settings";

afterEach(() => expect(dashboard.problems).toEqual([]));

test("options are checked, outlive a look at the inventory, and are saved beside a colleague's change", async () => {
  const page = await openTickets(dashboard, "102", "?tab=settings");
  await page.getByLabel("Minimum tickets per order").fill("4");
  await page.getByLabel("Maximum tickets per order").fill("2");
  await page.keyboard.press("Tab");
  await page.getByLabel("Tickets are sold on another website").check();
  await page.getByLabel("Address of the ticketing page").fill("tickets.example");
  await page.getByLabel("Attendee Tags").fill("Front of house");
  await press(page, "Save");
  await page.getByText("Must be greater than or equal to the minimum per order (4)").waitFor();
  await page.getByText("Must begin with http:// or https://").waitFor();

  // Leaving the tab and coming back must not lose what is unsaved. Only the two refused fields are
  // filled in again; the minimum of 4 and the tag have to be still there when it is saved.
  await page.getByRole("tab", { name: "Inventory" }).click();
  await rowOf(page, "First Release").waitFor();
  await page.getByRole("tab", { name: "Settings" }).click();
  await page.getByLabel("Maximum tickets per order").fill("8");
  await page.getByLabel("Address of the ticketing page").fill("https://tickets.example");
  await page.getByLabel("Rewards are off").check();

  // A colleague's change, made straight in the store with a new version. The first save after it
  // must be stopped with a message; the second goes through and has to leave the 25 as it is.
  dashboard.server.world.events.change("102", { referralTier3Sales: 25, version: 7 });
  await press(page, "Save");
  await page.getByText("Somebody else has changed this event").waitFor();
  await press(page, "Save");
  await page.getByText(SAVED).waitFor();
  expect(stored("102")).toMatchObject({
    minOrder: 4,
    maxTicketsPerOrder: 8,
    externalUrl: "https://tickets.example",
    flagDisableReferral: true,
    attendeeTags: ["Front of house"],
    referralTier3Sales: 25,
  });
});

test("Fundlark needs its terms confirmed, and again once they change", async () => {
  const page = await openTickets(dashboard, "103", "?tab=settings");
  const confirmation = page.getByLabel("I confirm that tickets not scanned in time are charged");
  await page.getByLabel("Fundlark", { exact: true }).check();
  await confirmation.check();
  // Changing the deadline after the terms were ticked voids the confirmation, so the first save is
  // refused. In the second round the box is ticked last, after the 45 is filled in.
  await page.getByRole("combobox", { name: /Check-in deadline/ }).click();
  await page.getByRole("option", { name: "Choose minutes after the event starts" }).click();
  await page.getByLabel("Minutes after the event starts").fill("500");
  await press(page, "Save");
  await page.getByText("Choose a time between the event start and end").waitFor();
  await page.getByText("Confirm the Fundlark terms before saving").waitFor();

  await page.getByLabel("Minutes after the event starts").fill("45");
  await confirmation.check();
  await press(page, "Save");
  await page.getByText(SAVED).waitFor();
  expect(stored("103")).toMatchObject({
    flagFundlarkEnabled: true,
    fundlarkDeadlineMode: "after_start",
    fundlarkDeadlineOffsetMinutes: 45,
  });
});

test("name checks depend on names; the dialog keeps its choices on a failure and forgets them on Cancel", async () => {
  const page = await openTickets(dashboard, "101", "?tab=settings");
  const [names, checks] = [
    page.getByLabel("Collect ticket holder names"),
    page.getByLabel("Check ticket holder names"),
  ];
  await press(page, "Edit anti-scalping settings");
  expect(await checks.isDisabled()).toBe(true);
  await names.check();
  await checks.check();
  // One refusal, then the same button again with nothing ticked anew: the second save can only
  // store both choices if the dialog has kept them.
  await refuseOnce(page, "PATCH", /events\/101/, "Not now");
  await answer(page, "Save");
  await page.getByText("Not now").waitFor();
  await answer(page, "Save");
  await page.getByText(SAVED).waitFor();
  expect(stored("101")).toMatchObject({ flagCollectNames: true, flagNameChecks: true });

  await press(page, "Edit anti-scalping settings");
  // Names off must take the checks off with them. Cancel then drops both changes, and the dialog
  // opens with what was saved.
  await names.uncheck();
  expect(await checks.isChecked()).toBe(false);
  await answer(page, "Cancel");
  await press(page, "Edit anti-scalping settings");
  expect([await names.isChecked(), await checks.isChecked()]).toEqual([true, true]);
});

test("a link to the rewards scrolls there once", async () => {
  const page = await openTickets(dashboard, "101", "?tab=settings&scrollTo=rewards-system", 380);
  // The address loses its `scrollTo`, so loading it again wouldn't scroll.
  await page.waitForURL(/tickets\?tab=settings$/);
  // Measured from the top of the window, and polled because scrolling takes time; a missing box
  // counts as not there yet.
  await expect
    .poll(async () => (await page.locator("#rewards-system").boundingBox())?.y, { timeout: 10_000 })
    .toBeLessThan(200);
});

test("prices follow who pays the booking fee, within what the region allows", async () => {
  dashboard.server.world.events.change("105", { flagRegionHasAllInPrices: true });
  const page = await openTickets(dashboard, "105");
  // 75.00 and a fee of 3.75 make 78.75 while the buyer pays the fee. Once the seller does, further
  // down, the price with fees falls to 75.00.
  await rowOf(page, "Saturday Only").getByText("£78.75 incl. fees").hover();
  expect(await page.getByRole("tooltip").textContent()).toBe("Face value £75.00Booking fee £3.75");

  const fees = sectionOf(page, "Booking Fees");
  // `force` skips Playwright's check that the element itself would receive the pointer, which an
  // option that is switched off may fail.
  await fees.getByText("Buyers, at checkout").hover({ force: true });
  await page.getByRole("tooltip", { name: "This option is not available in your event's region." }).waitFor();
  await fees.getByText("You", { exact: true }).click();
  await press(fees, "Save");
  await rowOf(page, "Saturday Only").getByText("£75.00 incl. fees").waitFor();
});
