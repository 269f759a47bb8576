/*
 * Runs the accounts page against a local World that plays the server. The tests cover connecting
 * through the network's consent page, saving over somebody else's change, and disconnecting
 * together with the editions of a series. State lives in the World, so a screen opened again on
 * the same one sees what happened before.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/accounts";

/**
 * Goes the whole way out and back. The stubbed location.assign catches the address instead of
 * leaving the page; the choice is then posted to it, and the screen is opened again where the
 * answer redirects to.
 */
async function connectForVenue(world: World, choice: "allow" | "decline") {
  const leave = vi.spyOn(location, "assign").mockImplementation(() => {});
  const { user } = await openScreen(PAGE, { world });
  await press("Connect account");
  await press(/^Instagram ?Post/, await findDialog());
  await press("Next");
  await user.click(await screen.findByRole("radio", { name: "A venue" }));
  await choose("A venue", "Lantern Hall · Bristol");
  await press("Continue to Instagram");
  await waitFor(() => expect(leave).toHaveBeenCalledOnce());
  const { app } = signIn(undefined, world);
  const answer = await app.request(String(leave.mock.lastCall?.[0]), { method: "POST", body: `choice=${choice}` });
  // Restored before the next run, so that a second call in the same test counts its own single
  // departure.
  leave.mockRestore();
  await openScreen(answer.headers.get("Location")!, { world });
}

test("an account is connected for a venue once the network's user allows it", async () => {
  // Shared by both rounds: declining must leave no venue account behind, or the check before the
  // second round would find one.
  const world = new World();
  await connectForVenue(world, "decline");
  await screen.findByText("The account isn't connected: you declined.");
  expect(screen.queryByText("For a venue")).toBeNull();
  await connectForVenue(world, "allow");
  await screen.findByText("Your account is connected.");
  await screen.findByText("For a venue");
});

test("settings that somebody else has changed meanwhile are saved on top of theirs", async () => {
  const { world, user } = await openScreen(PAGE);
  await user.click(await screen.findByText("@lanternhall · Instagram"));
  const dialog = await findDialog();
  await user.click(within(dialog).getByRole("switch", { name: "Posts need approval" }));
  const path = "brand/10/social/accounts/1";
  // Changes the account behind the open dialog's back, so the version that the dialog loaded is
  // out of date by the time Save is pressed.
  await signIn(undefined, world).patch(path, { lock_version: 1, inbox_settings: { auto_reply_mode: "draft" } });
  await press("Save", dialog);
  // The save meets the newer version and asks what to do; this choice sends the dialog's change
  // again.
  await press("Keep my changes", dialog);
  await screen.findByText("Settings saved");
  // Both changes have to survive: approval switched off in the dialog, and the draft mode set from
  // outside.
  expect((await signIn(undefined, world).get(path)).data).toMatchObject({
    requires_approval: false,
    inbox_settings: { auto_reply_mode: "draft" },
  });
});

test("a disconnected account stays in the list, and the series of another shows its editions", async () => {
  const { user } = await openScreen(PAGE);
  // The menu button has the same name in other rows, so the search is narrowed to the row around
  // the account's name.
  await press(/More actions/i, (await screen.findByText("Winter Lights")).closest<HTMLElement>("tr, [role=row]")!);
  await user.click(await screen.findByRole("menuitem", { name: "Disconnect" }));
  await press("Disconnect", await findDialog());
  await screen.findByText("Account disconnected. Your history is kept.");
  // Pressing the badge opens the editions, not the settings that a press on the row would open.
  await press("For Lantern Hall nights");
  await press(/The Velvet Foxes/, await findDialog());
  await waitFor(() => expect(location.pathname).toMatch(/^\/event\/102/));
});
