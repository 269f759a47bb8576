import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { createBrand } from "../../../local-api/brands/brands.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { rememberSignupBrand } from "./signup-progress";

async function openPayoutStep() {
  const world = new World();
  const values = { displayName: "Side Room", slug: "side-room", country: "uk", currency: "GBP", imageURL: null };
  const brand = createBrand(world, world.users.find(USERS.owner.id)!, values);
  const before = () => rememberSignupBrand(brand.id);
  const opened = await openScreen("/brand/new/payout-mode", { world, before });
  await opened.user.click(await screen.findByRole("radio", { name: /By bank transfer/ }));
  return opened;
}

test("an empty bank form is accepted, but payouts don't count as set up", async () => {
  const { store } = await openPayoutStep();
  await press("Save and finish");
  await screen.findByText(/^Your bank account is still missing/);
  expect(store.getState().signup?.hasPayoutMode).toBe(false);
});

test("whoever goes to invite their team with a bank account typed is asked first", async () => {
  const { user } = await openPayoutStep();
  await user.type(await screen.findByLabelText("Account Number"), "12345678");
  await user.click(screen.getByRole("link", { name: "Invite your team" }));
  await press("Stay");
  screen.getByDisplayValue("12345678");
});
