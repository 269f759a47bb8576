/*
 * Walks from the home page through the quick action to a brand's invitation form, and checks that
 * the form there knows the brand's current team.
 */
import userEvent from "@testing-library/user-event";
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";

test("the home page, too, invites nobody who is on a brand's team, and no second owner", async () => {
  await openScreen("/");
  await press(/^Invite Team Member/);
  await userEvent.click(await screen.findByRole("tab", { name: /^Brands/ }));
  await press(/^Lantern Hall/, await findDialog());
  await userEvent.type(await screen.findByRole("textbox", { name: /^Email Addresses/ }), "tobias@lanternhall.example ");
  await screen.findByText(/^This person is on the team already/);
  screen.getByText(/^This brand already has an owner/);
  // The absence of the owner choice means something only after the awaited message above, which
  // shows that the team has loaded.
  expect(screen.queryByRole("radio", { name: /^Owner/ })).toBeNull();
});
