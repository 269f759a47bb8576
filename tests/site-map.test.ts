/*
 * Moves places and assigns traders on the site map of event 101, by mouse and by keyboard, and
 * checks the results in the server's world. Spots are given in the plan's units; spotOf turns them
 * into window coordinates, which drag then feeds to the mouse. Stored points use another scale, so
 * the expected numbers differ from the spots. The steps build on each other: the last check starts
 * from where the bar was dragged before.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { mapPlaceFields, mapPlaces } from "../local-api/site/map-places.ts";
import { enter } from "../local-api/workspace/collection.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/**
 * A change may reach the server well after the gesture, so polls get more than their default of
 * one second.
 */
const soon = { timeout: 15_000 };
const placeNamed = (name: string) => mapPlaces(dashboard.server.world).all((place) => place.name === name)[0]!;

/** Where a spot of the plan is in the window. */
const spotOf = (page: Page, spot: [x: number, y: number]) =>
  page.getByRole("application", { name: "Site map" }).evaluate((map, [x, y]) => {
    // Scales by a and d and shifts by e and f. The matrix's b and c are left out, which holds only
    // while the plan is neither rotated nor skewed. With a = 0.5 and e = 100, an x of 300 lands at
    // 250.
    const { a, d, e, f } = map.querySelector("g")!.getScreenCTM()!;
    return { x: x * a + e, y: y * d + f };
  }, spot);

type Spot = Awaited<ReturnType<typeof spotOf>>;

async function drag(page: Page, from: Spot, to: Spot): Promise<void> {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // Stops 20 pixels short and then covers the rest in small moves, so the page sees a gradual drag
  // and not one jump.
  await page.mouse.move(to.x - 20, to.y, { steps: 4 });
  await page.mouse.move(to.x, to.y, { steps: 4 });
  await page.mouse.up();
}

test("the selected place is dragged, and traders are put on pitches by mouse and by keyboard", async () => {
  const page = await dashboard.openSignedIn("/event/101/management/site-map", { width: 1440 });
  const yard = await spotOf(page, [300, 440]);
  await page.mouse.click(yard.x, yard.y);
  await page.getByRole("heading", { name: "Selected place" }).waitFor();
  // What is drawn over a place later doesn't take it out of the hand.
  const { points, eventId } = placeNamed("Food yard");
  const cover = { ...mapPlaceFields, name: "Cover", kind: "area" as const, points, eventId };
  const { id } = enter(dashboard.server.world, "site_map_item", mapPlaces, cover);
  await page.locator(`[data-site-map-item="${id}"]`).waitFor();
  await drag(page, yard, await spotOf(page, [324, 440]));
  // From 300 to 324 is 24 units, and 0.02 for them makes the full width 1200.
  await expect.poll(() => placeNamed("Food yard").points[0]![0] - points[0]![0], soon).toBeCloseTo(0.02);

  const bar = await spotOf(page, [300, 290]);
  await page.mouse.click(bar.x, bar.y);
  await drag(page, bar, await spotOf(page, [420, 210]));
  // The 120 units to the right are 0.1 of the width, so this point starts from 0.25.
  await expect.poll(() => placeNamed("Long bar").points[0]![0], soon).toBeCloseTo(0.35);
  expect(placeNamed("Long bar").points[0]![1]).toBeCloseTo(0.2625);

  const grip = async (name: string) => {
    const handle = page.getByRole("button", { name: `Drag ${name} onto a booth` });
    // The mouse works in window coordinates and can't grip what is scrolled out of sight, so the
    // box is measured after scrolling.
    await handle.scrollIntoViewIfNeeded();
    const { x, y } = (await handle.boundingBox())!;
    return { handle, spot: { x: x + 8, y: y + 8 } };
  };
  const { spot } = await grip("Churro Club");
  await drag(page, spot, await spotOf(page, [160, 485]));
  await page.getByRole("dialog", { name: "Pitch A1 is taken" }).getByRole("button", { name: "Put them there" }).click();
  await expect.poll(() => placeNamed("Pitch A1").sales_vendor_id, soon).toBe(9);

  const { handle } = await grip("Green Pan");
  await handle.press("Space");
  // The pitches, which take it once they have been measured.
  await page.locator("foreignObject").first().waitFor({ state: "attached" });
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
  await page.keyboard.press("ArrowLeft");
  await page.getByText(/^Green Pan.*Pitch D4/).waitFor({ state: "attached" });
  await page.keyboard.press("Space");
  await expect.poll(() => placeNamed("Pitch D4").sales_vendor_id, soon).toBe(10);

  // A key's move waits for more, but not beyond the page.
  await page.getByRole("application", { name: "Site map" }).press("ArrowRight");
  await page.reload();
  // One key press adds 0.002 to the 0.35 from the drag. Four digits are needed, as the default of
  // two would accept 0.35 unchanged.
  await expect.poll(() => placeNamed("Long bar").points[0]![0], soon).toBeCloseTo(0.352, 4);
});
