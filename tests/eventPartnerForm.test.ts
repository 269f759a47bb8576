import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { button, field, patientOpener } from "./event-form.ts";

const dashboard = useDashboard({ config: { WHITE_LABEL_URL: "/partner.json" } });
const EventForm = { children: { EventVenue: { children: { EventVenueFlags: { showApplyTax: true } } } } };
const partner = { "*": { domain: "velmora" }, "/event/:id/details": { children: { EventForm } } };

test("the partner domain's form lists an event by genre and asks about local taxes", { timeout: 120_000 }, async () => {
  const { brands, events } = dashboard.server.world;
  brands.change("10", { localTaxesShouldBeEnabled: true });
  const context = await dashboard.browser.newContext();
  await context.route("**/partner.json", (route) => route.fulfill({ json: partner }));
  const page = await patientOpener(dashboard)("/event/103/details", { context });

  await field(page, "Find a venue").fill("Foundry");
  await page.getByRole("option", { name: /Foundry Ballroom/ }).click();
  await page.getByRole("switch", { name: "Add local taxes" }).waitFor();
  expect(await page.getByLabel(/Short Event Name|Minimum Age/).count()).toBe(0);
  await button(page, "Save Event").click();
  await page.getByText("Please add at least one event tag").waitFor();

  await page.getByRole("switch", { name: "Jazz" }).check();
  await button(page, "Save Event").click();
  await button(page, "Add taxes and save").click();
  await page.getByText("No unsaved changes").waitFor();
  expect(events.find("103")).toMatchObject({
    flagApplyTax: true,
    venue: { state: "NY" },
    vlEventMetadataObj: { eventGenres: { Jazz: true } },
  });
  expect(dashboard.problems).toEqual([]);
});
