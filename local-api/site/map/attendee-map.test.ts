/*
 * Checks that the event's page shows a published copy of the map, which later edits reach only by
 * publishing again.
 */
import { expect, test } from "vitest";
import { signIn } from "../../test-client.ts";
import { mapPlaces, siteMaps } from "../map-places.ts";

test("the event's page has the places for attendees as they were published, until the map is taken down", async () => {
  const { world, get, post } = signIn();
  const page = async () => (await get("/_outside/shop/event/winter-lights-opening-night")).body as string;
  // The version is read anew for each act, as an earlier one may have moved it on.
  const act = (name: string) =>
    post(`event/101/site-map/${name}`, { expected_version: siteMaps(world).find("1")!.version });
  expect(await page()).not.toContain("Site map");

  await act("publish");
  // Renames the row in the table itself, leaving the published copy alone.
  mapPlaces(world).all(({ name }) => name === "Long bar")[0]!.name = "Short bar";
  expect(await page()).toContain("Long bar");
  expect(await page()).not.toContain("Generator");
  await act("publish");
  expect(await page()).toContain("Short bar");
  await act("take-down");
  expect(await page()).not.toContain("Site map");
});
