/*
 * Checks the two ways of being kept out of the website builder: the brand lacks it, or the user
 * may not manage the brand.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

test("a brand without the website builder reads so, and who may not manage a brand is refused", async () => {
  const world = new World();
  // Must be exactly false. `useWebsiteBuilderAccess` lets a brand through whose flag is missing.
  world.brands.change("10", { flagEnableWebsiteBuilder: false });
  await openScreen("/brand/10/websites/1", { world });
  await screen.findByText(/isn’t enabled for this brand yet/);
  await openScreen("/brand/10/websites", { as: USERS.stats });
  expect(screen.getByRole("heading", { level: 1 }).textContent).toMatch(/access|allowed|permission/i);
});
