/*
 * Plays through accepting an invitation with a mailed code when the last answer gets lost, against
 * the local API.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";

test("who has joined a team although the answer was lost isn't asked for the code again", async () => {
  const { world, user, failNext } = await openScreen("/", { as: USERS.promoter });
  const invitations = await screen.findByRole("region", { name: "Your invitations" });
  // This code is not among the known ones, so the 403 is taken as a request for proof and opens
  // the dialog.
  failNext(/^POST .*accept/, { status: 403, code: "address_unproved" });
  await user.click(within(invitations).getByRole("button", { name: "Accept" }));
  const dialog = await findDialog();
  // The message is sent by a separate request, so it may arrive after the dialog.
  await waitFor(() => expect(lastMessageTo(world, "ines@promoters.example")?.code).toBeTruthy());
  await user.type(within(dialog).getByRole("textbox"), lastMessageTo(world, "ines@promoters.example")!.code!);
  // The acceptance takes effect although the client sees a failure; only the refreshed list can
  // then remove the section.
  failNext(/^POST .*accept/, { status: 0, isCarriedOut: true });
  await press("Accept", dialog);
  await waitFor(() => expect(screen.queryByRole("region", { name: "Your invitations" })).toBeNull());
});
