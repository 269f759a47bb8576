/*
 * Checks through the account screen that repeating a token creation whose answer got lost doesn't
 * make a second token.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";

test("a token whose answer was lost is made once, and shown by the next try", async () => {
  const { failNext, sent } = await openScreen("/account");
  await press("New token");
  const dialog = await findDialog();
  await fill({ Name: "Door lists" }, dialog);
  // The request is carried out although its answer fails, so the token already exists when the
  // button is pressed again.
  failNext("POST /api/user/personal-access-tokens", { status: 0, isCarriedOut: true });
  await press("Create token", dialog);
  await within(dialog).findByRole("alert");
  await press("Create token", dialog);
  await screen.findByText(/Copy this token now/);
  expect(sent("POST /api/user/personal-access-tokens")).toHaveLength(2);
  expect(await screen.findAllByRole("button", { name: "Revoke" })).toHaveLength(1);
});
