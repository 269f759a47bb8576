/*
 * Runs the geographics page of one event in a real browser. It first waits for a cluster of more
 * than 1000, then narrows the map to Japan and checks that the cluster counts add up to the buyers
 * in Japan's table row.
 */
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("buyers cluster on a map that needs no key, and 'View' moves it to a city", { timeout: 90_000 }, async () => {
  const page = await dashboard.openSignedIn("/event/108/geographics");
  const clusters = page.getByRole("button", { name: /^Zoom in on/ });
  // A title may read "1,234", and Number gives NaN for text with a comma in it.
  const counts = () =>
    clusters.evaluateAll((all) => all.map((one) => Number(one.getAttribute("title")!.replace(",", ""))));
  await expect.poll(async () => Math.max(...(await counts())), { timeout: 30_000 }).toBeGreaterThan(1000);

  const japan = page.getByRole("row", { name: /^Japan/ });
  const buyers = Number(await japan.getByRole("cell").nth(1).textContent());
  await japan.getByRole("button", { name: "View Japan on map" }).click();
  await page.locator(".mapNarrator.ani", { hasText: "Japan" }).waitFor();
  // The clusters regroup while the map moves, so the sum is polled until it settles on the row's
  // number.
  await expect.poll(async () => (await counts()).reduce((total, count) => total + count, 0)).toBe(buyers);

  // The venue search takes a maps script with places for the real service.
  expect(await page.evaluate("'places' in google.maps")).toBe(false);
  expect(dashboard.problems).toEqual([]);
});
