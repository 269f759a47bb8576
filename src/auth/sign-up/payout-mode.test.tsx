/*
 * Drives the payout step of brand set-up through the rendered screens, against an in-memory
 * `World` that stands for the server. The first two tests enter through `openPayoutStep`, which
 * creates a brand and remembers it before the page opens. The last one walks in from a set-up link
 * and checks that the tab keeps to its own brand.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { prepareOrganiserSetup } from "../../../local-api/auth/organiser-setup.ts";
import { createBrand } from "../../../local-api/brands/brands.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { stripHandoffFromUrl } from "../handoff/setup-handoff";
import { rememberSignupBrand, SET_HAS_TEAM_INVITATION } from "./signup-progress";

/**
 * The brand is remembered in `before`, since the route has no brand in its path and the page looks
 * it up in storage. The screen comes back with bank transfer already chosen.
 */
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
  // `toBe(false)` also demands that the slice exists: without it the optional chain would give
  // undefined and the test would fail.
  expect(store.getState().signup?.hasPayoutMode).toBe(false);
});

test("whoever goes to invite their team with a bank account typed is asked first", async () => {
  const { user } = await openPayoutStep();
  await user.type(await screen.findByLabelText("Account Number"), "12345678");
  await user.click(screen.getByRole("link", { name: "Invite your team" }));
  await press("Stay");
  screen.getByDisplayValue("12345678");
});

// Writing "10" to local storage plays the other tab, which shares that storage but not this tab's
// own. The dispatch then makes the page render again, and the invitations text proves that it did,
// so a brand read afresh from the wrong storage would show. At the end the account number must be
// found in the "Pier Nights" record.
test("a set-up link's payout step stays with its brand, and names it, while another tab sets up the next", async () => {
  const world = new World();
  const link = prepareOrganiserSetup(world, USERS.owner.email, "Pier Nights");
  const { store, user } = await openScreen(link, { world, before: () => void stripHandoffFromUrl(link) });
  await press("Continue");
  await screen.findByText(/^Your account is ready/);
  await press("Continue");
  await user.click(await screen.findByRole("radio", { name: /By bank transfer/ }));
  localStorage.setItem("signUpBrandId", "10");
  act(() => void store.dispatch(SET_HAS_TEAM_INVITATION(true)));
  await screen.findByText("Your invitations are on their way.");
  await screen.findByText("Pier Nights");
  await fill({ "Account Number": "12345678" });
  await press("Save and finish");
  await waitFor(() => expect(location.pathname).not.toBe("/welcome/payout-mode"));
  const [brand] = world.brands.all(({ displayName }) => displayName === "Pier Nights");
  expect(JSON.stringify(brand)).toContain("12345678");
});
