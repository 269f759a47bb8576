import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { createBrand } from "../../../local-api/brands/brands.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { rememberSignupBrand } from "./signup-progress";

test("an empty bank form is accepted, but payouts don't count as set up", async () => {
  const world = new World();
  const values = { displayName: "Side Room", slug: "side-room", country: "uk", currency: "GBP", imageURL: null };
  const brand = createBrand(world, world.users.find(USERS.owner.id)!, values);
  const before = () => rememberSignupBrand(brand.id);
  const { store, user } = await openScreen("/brand/new/payout-mode", { world, before });
  await user.click(await screen.findByRole("radio", { name: /By bank transfer/ }));
  await press("Save and finish");
  await screen.findByText(/^Your bank account is still missing/);
  expect(store.getState().signup?.hasPayoutMode).toBe(false);
});
