/*
 * Tests the event form as a partner's domain shows it, with settings that the page fetches from
 * "/partner.json". Each test answers that address with `partner` through a route on the browser
 * context, which has to be in place before the page opens. The first two tests also switch on
 * local taxes for brand 10 in the store and follow the choice into the saved event; the third
 * follows the event's link out of the form.
 */
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { button, field, untilSaved } from "./event-form.ts";

const dashboard = useDashboard({ config: { WHITE_LABEL_URL: "/partner.json", ROLLOUT_FLAGS_OFF: "websiteEmbeds" } });
/**
 * The flags turn on what the tests look for: the button that copies the embed code, and the switch
 * for local taxes.
 */
const EventForm = {
  appearance: { showEmbedCodeButton: true },
  children: { EventVenue: { children: { EventVenueFlags: { showApplyTax: true } } } },
};
const partner = { "*": { domain: "velmora" }, "/event/:id/details": { children: { EventForm } } };

test("the partner domain's form lists an event by genre and asks about local taxes", async () => {
  const { brands, events } = dashboard.server.world;
  brands.change("10", { localTaxesShouldBeEnabled: true });
  const context = await dashboard.browser.newContext();
  // Set on the context because `openSignedIn` opens the page itself; later pages of the same
  // context get the same answer.
  await context.route("**/partner.json", (route) => route.fulfill({ json: partner }));
  const page = await dashboard.openSignedIn("/event/103/details", { context });

  await field(page, "Find a venue").fill("Foundry");
  await page.getByRole("option", { name: /Foundry Ballroom/ }).click();
  await page.getByRole("switch", { name: "Add local taxes" }).waitFor();
  // Counted only after the tax switch has appeared, as a form that is not drawn yet would also
  // have neither field.
  expect(await page.getByLabel(/Short Event Name|Minimum Age/).count()).toBe(0);
  await button(page, "Save Event").click();
  await page.getByText("Please add at least one event tag").waitFor();

  await page.getByRole("switch", { name: "Jazz" }).check();
  await field(page, "Timezone").fill("New York");
  await field(page, "Timezone").press("Enter");
  await button(page, "Save Event").click();
  // Two questions follow the save in turn, the currency and then the taxes; nothing is stored
  // until both are answered.
  await button(page, "Save in USD").click();
  await button(page, "Add taxes and save").click();
  await untilSaved(page);
  expect(events.find("103")).toMatchObject({
    flagApplyTax: true,
    venue: { state: "NY" },
    vlEventMetadataObj: { eventGenres: { Jazz: true } },
  });
  expect(dashboard.problems).toEqual([]);
});

test("local taxes that the organiser of a new event turned off stay off, also in a draft that is continued", async () => {
  const { brands, events } = dashboard.server.world;
  brands.change("10", { localTaxesShouldBeEnabled: true });
  const context = await dashboard.browser.newContext();
  await context.route("**/partner.json", (route) => route.fulfill({ json: partner }));
  const page = await dashboard.openSignedIn("/events/new?brandId=10", { context });
  await button(page, "Start from scratch").click();
  await page.getByLabel("Event Name", { exact: true }).fill("Untaxed");
  await field(page, "Find a venue").fill("Foundry");
  await page.getByRole("option", { name: /Foundry Ballroom/ }).click();
  // This locator matches only while the switch is on, so the click proves that it starts out on
  // and then turns it off.
  const taxes = page.getByRole("switch", { name: "Add local taxes", checked: true });
  await taxes.click();
  await button(page, "Save as Draft").click();
  await page.getByText("Draft saved").waitFor();

  // Takes the last event in the store for the draft just saved, so nothing else may be created in
  // between.
  const later = await dashboard.openSignedIn(`/events/new?eventId=${events.all().at(-1)!.id}`, { context });
  await later.getByRole("switch", { name: "Add local taxes", checked: false }).waitFor();
  // Saved without touching the switch: the stored "off" must win over the default seen above.
  await button(later, "Save as Draft").click();
  await later.getByText("Draft saved").waitFor();
  // The region does have taxes; it is the organiser's choice alone that keeps them from being
  // applied.
  expect(events.all().at(-1)).toMatchObject({ displayName: "Untaxed", flagRegionHasTax: true, flagApplyTax: false });
});

test("the event's link comes as a QR code and as embed code; staff are led to its embeds", async () => {
  // The page needs leave to write to the clipboard, and the check below to read from it.
  const context = await dashboard.browser.newContext({ permissions: ["clipboard-read", "clipboard-write"] });
  await context.route("**/partner.json", (route) => route.fulfill({ json: partner }));
  const page = await dashboard.openSignedIn("/event/101/details", { context });
  // The wait for the download is set up first, so the click cannot get ahead of it.
  const [download] = await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: /QR/ }).click(),
  ]);
  expect(download.suggestedFilename()).toBe("event-url-qr-code-101.png");

  await page.getByRole("button", { name: /embed code/i }).click();
  const { slug } = dashboard.server.world.events.find("101")!;
  // Repeated, because the clipboard is written some time after the click.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain(slug);

  await page.close();
  const staff = await dashboard.openSignedIn("/event/101/details", { context, email: "priya@kestrune.example" });
  await staff.locator('[data-field-name="slug"]').getByRole("link").click();
  await staff.waitForURL("**/event/101/embeds");
});
