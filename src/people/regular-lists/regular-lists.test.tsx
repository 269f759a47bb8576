/*
 * Runs the regular lists through the accommodation page against the local API, from the first
 * schedule to the downloaded file. The tests press what a user would press, then check either the
 * screen or the request bodies that were sent. Where a test needs time to pass or data to exist
 * beforehand, it works on the `world` that the page shares with the local API.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { saveDownload } from "@/kernel/downloads/save-file";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

// Only `saveDownload` is replaced, so the rest of the module still works and the test can read the
// file that would have been saved.
vi.mock("@/kernel/downloads/save-file", async (load) => ({ ...(await load<object>()), saveDownload: vi.fn() }));

const SECTION = "/event/101/management/accommodation";

async function openDialog() {
  await press("Send regularly");
  return findDialog();
}

test("a list is scheduled, e-mailed when it is due, and downloaded from the e-mail's link", async () => {
  const { world } = await openScreen(SECTION);
  const dialog = await openDialog();
  // Nobody is chosen yet, so this first press has to be stopped by the form's own message.
  await press("Schedule", dialog);
  await within(dialog).findByText("Choose who gets the email.");
  await choose(/Who gets the email/, /Tobias Okafor/, dialog);
  await press("Schedule", dialog);
  await within(dialog).findByText("Every Monday at 08:00");

  // Seven days always include one Monday at 08:00, so the weekly list falls due whatever day the
  // clock began on.
  world.clock.advance(7 * DAY);
  const message = lastMessageTo(world, USERS.admin.email);
  // The same `world` is passed on, since a fresh one would know neither the schedule nor the file
  // behind the link.
  await openScreen(message!.link!.path, { as: USERS.admin, world });
  const ready = await screen.findByRole("dialog", { name: "Your file is ready" });
  await within(ready).findByText(/It has everything up to .+, 08:00/);
  await press("Download", ready);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  const [{ data }] = vi.mocked(saveDownload).mock.lastCall!;
  expect(await data.text()).toMatch(
    /^\ufeffHotel,Group,Room,Name,Arrives,Leaves,People,Rooms,Notes\r\nMooring House Hotel,,,Aidan Byrne,/,
  );
});

test("a schedule is paused, changed and stopped", async () => {
  const { sent } = await openScreen(SECTION);
  const dialog = await openDialog();
  await choose(/Who gets the email/, /Tobias Okafor/, dialog);
  await press("Schedule", dialog);
  await press("Pause", dialog);
  await press("Turn back on", dialog);
  await press("Edit", dialog);
  await choose(/How often/, "Every day", await findDialog());
  await press("Save", await findDialog());
  await within(dialog).findByText("Every day at 08:00");
  // The match needs exactly three bodies in this order. Each carries the version that the change
  // before it left, so 1, 2, 3, and the change to daily sends null in place of the weekday.
  expect(sent("PATCH /api/event/101/scheduled-exports")).toMatchObject([
    { is_paused: true, expected_version: 1 },
    { is_paused: false, expected_version: 2 },
    { frequency: "daily", weekday: null, recipient_ids: [2], expected_version: 3 },
  ]);
  await press("Stop", dialog);
  await press("Stop", await screen.findByRole("dialog", { name: "Stop sending this list?" }));
  await within(dialog).findByText("Nothing scheduled yet.");
});

test("whoever may not have a list any more doesn't stay chosen", async () => {
  const { world, post } = signIn();
  // Posted straight to the API because the dialog doesn't offer person 21. Saving unchanged must
  // then ask for a recipient, which shows that the stored 21 was dropped from the choice.
  const schedule = { kind: "rooming_list", frequency: "daily", time: "08:00", recipient_ids: [21] };
  await post("event/101/scheduled-exports", schedule);
  const { sent } = await openScreen(SECTION, { world });
  await press("Edit", await openDialog());
  const dialog = await findDialog();
  await press("Save", dialog);
  await within(dialog).findByText("Choose who gets the email.");
  await choose(/Who gets the email/, /Tobias Okafor/, dialog);
  await press("Save", dialog);
  // One body in spite of two presses on Save: the first was stopped in the form, and the second
  // sends 2 without 21.
  await waitFor(() => expect(sent("PATCH /api/event/101")).toMatchObject([{ recipient_ids: [2] }]));
});

test("a file made by hand says until when it can be had", async () => {
  await openScreen(SECTION);
  const dialog = await openDialog();
  await press("Make the file now", dialog);
  await within(dialog).findByText(/made by hand/);
  within(dialog).getByText(/^Rows: 30 · can be downloaded until/);
});

test("producers can't have lists with people's names", async () => {
  await openScreen(SECTION, { as: USERS.producer });
  await within(await openDialog()).findByText(/Only the event's owners and admins can export lists/);
});
