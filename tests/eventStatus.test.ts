/*
 * Follows the status of an event from its own page: finished from a draft, published by button or
 * link, postponed, disclosed, cancelled and reinstated. Many buttons carry the same name on the
 * page and in the dialog they open, so the locators are tied to the header or the dialog wherever
 * the difference counts. The last test covers what the page says when the event cannot be shown.
 */
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { button, field, saveDetails, typeDate } from "./event-form.ts";

const dashboard = useDashboard();
const stored = (id: string) => dashboard.server.world.events.find(id)!;

test("a draft is finished and published from its page", async () => {
  const page = await dashboard.openSignedIn("/event/106/details");
  const header = page.getByRole("banner");
  // Emptying a field that publishing needs leaves the event fit to be saved only as a draft, with
  // "Publish" disabled.
  await field(page, "Venue name").fill("");
  await saveDetails(page, "Save as Draft");
  expect(await button(header, "Publish").isDisabled()).toBe(true);

  await field(page, "Venue name").fill("Lantern Hall");
  await saveDetails(page);
  await button(header, "Publish").click();
  await button(page.getByRole("dialog"), "Publish").click();
  await button(header, "View page").waitFor();
  expect(stored("106")).toMatchObject({ status: "published", flagDraft: false });
  expect(dashboard.problems).toEqual([]);
});

test("a link opens the publish dialog of an event that can be published, and leaves the address afterwards", async () => {
  const page = await dashboard.openSignedIn("/event/103/details?publish=1&from=mail");
  await button(page.getByRole("dialog"), "Publish").waitFor();
  await page.keyboard.press("Escape");
  // Only `publish` leaves the address; `from=mail` was there before and has to stay. The pattern
  // covers the whole address, so a leftover parameter would not match.
  await page.waitForURL("**/event/103/details?from=mail");

  await page.goto(`${dashboard.server.url}/event/101/details?publish=1`);
  await page.waitForURL("**/event/101/details");
  // Event 101 gets no dialog, but its address is tidied all the same. Waiting for that first gives
  // a dialog the time to appear.
  expect(await page.getByRole("dialog").count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});

test("an event is postponed, its date disclosed, and it is cancelled; only support reinstates it", async () => {
  const page = await dashboard.openSignedIn("/event/102/details");
  await page.setViewportSize({ width: 380, height: 800 });
  const dialog = page.getByRole("dialog");
  await button(page, "Postpone Event").click();
  await dialog.getByRole("radio", { name: "Hide new date" }).check();
  await button(dialog, "Postpone Event").click();
  // Hiding the new date makes the banner's end date compulsory, so the first try stops here.
  await dialog.getByText("Postponement banner date is required.").waitFor();
  await typeDate(field(dialog, "Postponement banner will be shown until"), "2090-03-01 10:00");
  await button(dialog, "Postpone Event").click();
  await button(dialog, "Confirm postponement").click();
  await page.getByText("This event is postponed.").waitFor();
  // `dialog` stands for whichever dialog is open, so each one must be gone before the next step
  // uses it again.
  await expect.poll(() => dialog.count()).toBe(0);
  const whatIsToDo = await page.getByRole("link", { name: "Open crew messages" }).last().boundingBox();
  // In a window 800 pixels high, the top of the link must be in sight without scrolling, even at
  // this narrow width.
  expect(whatIsToDo!.y).toBeLessThan(800);
  // There is no date yet.
  expect(await button(page, "Disclose Event Date").count()).toBe(0);

  await button(page, "Update Postponement").click();
  await typeDate(field(dialog, "New start date (optional)"), "2090-03-05 19:00");
  await button(dialog, "Save Changes").click();
  await button(dialog, "Yes, update postponement").click();
  // The date given is stored but still hidden from attendees, which is what makes the disclosure
  // below possible.
  await page.getByText("Attendees can't see the new date yet.").waitFor();
  await expect.poll(() => dialog.count()).toBe(0);

  await button(page, "Disclose Event Date").click();
  // Before, the form would have refused them.
  await dialog.getByText(/update Ticket Sales End Date, Doors Open Time and Last Entry Times/).waitFor();
  await button(dialog, "Yes, disclose date").click();
  // Disclosing moves the new date into the form's own start date, and the page has to follow
  // without a reload.
  await expect.poll(() => field(page, "Start Date").inputValue()).toContain("2090");
  await button(page, "Remove Postponed Status").click();
  await button(dialog, "Remove Postponed Status").click();
  await page.getByText("Postponed status removed successfully").waitFor();

  await dialog.waitFor({ state: "detached" });
  await button(page, "Cancel Event").click();
  await button(dialog, "Cancel Event").click();
  await page.getByText("if you need to reinstate your event").waitFor();
  expect(await button(page, "Reinstate Event").count()).toBe(0);

  const support = await dashboard.openSignedIn("/event/102/details", { email: "priya@kestrune.example" });
  await button(support, "Reinstate Event").click();
  await button(support, "Yes, reinstate").click();
  await button(support, "Cancel Event").waitFor();
  // Reinstating clears the cancellation but does not bring back the first date: the start stays at
  // the one set while postponing.
  expect(stored("102")).toMatchObject({ flagCancelled: false, flagPostponed: false, startDate: "2090-03-05 19:00:00" });
  expect(dashboard.problems).toEqual([]);
});

test("an event's page says when the event is missing, closed to the user or out of reach", async () => {
  const promoter = await dashboard.openSignedIn("/event/101/details", { email: "ines@promoters.example" });
  await promoter.getByRole("heading", { name: "Permission Denied" }).waitFor();

  const page = await dashboard.openSignedIn("/event/999/details");
  await page.getByRole("heading", { name: "We could not find this page" }).waitFor();
  await page.route("**/api/events/105/", (route) => route.fulfill({ status: 502 }));
  await page.goto(`${dashboard.server.url}/event/105/details`);
  await button(page, "Try again").waitFor();
  // The 502 has to be lifted before the button is pressed, so that the retry reaches the server
  // and the form can load.
  await page.unrouteAll();
  await button(page, "Try again").click();
  await field(page, "Event Name").waitFor();
  expect(dashboard.problems).toEqual([]);
});
