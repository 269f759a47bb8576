/*
 * Runs the day sheets end to end against the local API, from the team's section and from the
 * public link page. Most tests open a screen, change something in the world behind it, and then
 * check what a reader sees. Handing the same world to a second openScreen is what lets a visitor
 * and the team look at the same data, so a test that switches sides has to pass it on.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { shiftClock } from "@/kernel/format/wall-clock";
import type { Network } from "@/test/network";
import { findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../../local-api/outside/messages.ts";
import { crew } from "../../../../local-api/people/crew.ts";
import { actsOf, cues } from "../../../../local-api/people/cues.ts";
import { travelReservations } from "../../../../local-api/travel/reservations.ts";
import { amend } from "../../../../local-api/workspace/collection.ts";
import { World } from "../../../../local-api/world.ts";

/**
 * The section's address without filters. Tests add day, kind and who to it, as the pickers would.
 */
const SHEETS = "/event/101/management/day-sheets";

test("a performer's sheet is shared without contacts, stays when the connection goes, and ends when it is turned off", async () => {
  // Opens the sheet directly through the address, without touching the pickers.
  const { world } = await openScreen(`${SHEETS}?kind=performer&who=4`);
  await screen.findByRole("article", { name: "Mira Solberg" });
  await press("Share");
  // The form is sent with its defaults, and those leave the contacts out.
  await press("Make link", await findDialog());
  // The address is shown in full, but openScreen takes a path, so the rest is cut off.
  const { pathname } = new URL((await screen.findByText(/\/day-sheet\//)).textContent);

  const { failNext } = await openScreen(pathname, { as: "visitor", world });
  const sheet = await screen.findByRole("article", { name: "Mira Solberg" });
  within(sheet).getByText("Flight NV418");
  // The start of a phone number stands for the contacts as a whole: none may reach a sheet that
  // was shared without them.
  expect(sheet.textContent).not.toContain("+44");
  // Five failures in a row, so that a retry doesn't quietly bring the sheet back before the note
  // appears.
  failNext("GET /api/day-sheets", { status: 0, times: 5 });
  // Forces a fetch now, as the page's own interval is a minute long.
  act(() => void refresh({ path: "day-sheets" }));
  await screen.findByText(/this may be out of date/);
  screen.getByText("Flight NV418");

  await openScreen(SHEETS, { world });
  // Takes the first button, so this relies on the new link being the first one in the list.
  const [turnOff] = await screen.findAllByRole("button", { name: "Turn off" });
  turnOff!.click();
  await screen.findByText("Link turned off");
  // The same path as before now has to lead to the closed text instead of the sheet.
  await openScreen(pathname, { as: "visitor", world });
  await screen.findByRole("heading", { name: "This link no longer works" });
});

test("a link names its performer on every day, also where they don't play", async () => {
  // A day on which the act has no set, so its name can't come from that day's options and has to
  // come from the list of artists.
  await openScreen(`${SHEETS}?day=2026-12-29`);
  await screen.findByText(/^Mira Solberg · /);
});

test("an act that plays twice reads both sets at the top of its day, and on which date one after midnight is", async () => {
  const world = new World();
  const first = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set")[0]!;
  // The act is taken from the cue itself, so the test doesn't depend on who plays first.
  const [who] = actsOf(world, first);
  const day = first.day_date;
  // The copy keeps its day_date but starts ten minutes past midnight on the next date. It
  // therefore belongs to the same show day while its calendar date is another, which is the case
  // the sheet has to spell out.
  cues(world).create({ ...first, starts_at: `${shiftClock(day, { days: 1 })} 00:10:00`, title: "Encore" });
  await openScreen(`${SHEETS}?kind=performer&who=${who}&day=${day}`, { world });
  // The heading is found by its text, and the section around it then limits the checks to that
  // card.
  const [card] = (await screen.findAllByRole("heading", { name: "Your day" })).map((each) => each.closest("section"));
  // Asks for a date in front of the time, which the set after midnight needs in order to be
  // understood.
  await within(card!).findByText(/^Set: .+ \d+ \w+, 00:10 to/);
  expect(within(card!).getAllByText(/^Set: /)).toHaveLength(2);
});

test("the team sees what an act hasn't seen of its stay, and the act is told", async () => {
  const { world } = await openScreen(`${SHEETS}?kind=performer&who=4`);
  await screen.findByText("The act hasn't opened this yet.");
  await openScreen("/day-sheet/demo", { as: "visitor", world });
  // Waiting for the sheet makes sure the act's visit has taken place, as later changes are
  // measured against it.
  await screen.findByText("Flight NV418");
  // Comes after the visit, so the new driver counts as something the act hasn't seen.
  amend(world, "travel_reservation", travelReservations(world).find("1")!, { pickup_driver_name: "Lars Winther" });
  await openScreen(`${SHEETS}?kind=performer&who=4`, { world });
  await screen.findByText("Changed: Pickup (driver from Donna Marsh to Lars Winther)");
  // Puts an hour between the change and the act's second visit.
  world.clock.advance(3_600_000);
  await openScreen("/day-sheet/demo", { as: "visitor", world });
  await screen.findByText(/^Changed since you last looked/);
  // Skipping the cue takes the set out of the stay, so the team reads it as removed. The line
  // still has its time, which must come from the change, as the item is gone.
  cues(world).all((cue) => actsOf(world, cue).includes(4))[0]!.status = "skipped";
  await openScreen(`${SHEETS}?kind=performer&who=4`, { world });
  await screen.findByText(/^Removed: Set, .+ 19:00$/);
});

test("whoever takes out their phone reads at once where their set has moved", async () => {
  const { world } = await openScreen("/day-sheet/demo", { as: "visitor" });
  const sheet = await screen.findByRole("article", { name: "Mira Solberg" });
  within(sheet).getByText(/^Set: .+ 19:00 to/);
  const set = cues(world).all((cue) => cue.kind === "set" && actsOf(world, cue).includes(4))[0]!;
  // Changed straight in the world, so nothing tells the open page about it.
  set.starts_at = set.starts_at.replace("19:00", "18:15");
  // Makes the loaded sheet 40 seconds old. That is short of the page's one-minute interval, so the
  // new time has to come from the return to the window.
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 40_000);
  // React Query listens for this event on the window and takes it as a sign that the page is
  // looked at again.
  act(() => void window.dispatchEvent(new Event("visibilitychange")));
  await within(sheet).findByText(/^Set: .+ 18:15 to/);
});

test("a colleague's new number for somebody reaches an open sheet before it is printed", async () => {
  const { world } = await openScreen(SHEETS);
  // Keeps the element itself, so the last check proves that the open sheet was updated in place,
  // without a reload.
  const number = await screen.findByText(/900111/);
  amend(world, "crew", crew(world).find("2")!, { phone: "+44 7700 900999" });
  await waitFor(() => expect(number.textContent).toContain("900999"));
});

// Runs twice, with sendsNamedOnly off and on, and expects the same outcome from both.
test.each([false, true])(
  "each lead is sent their department's sheet, and a department without one is counted (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { world, user } = await openScreen(SHEETS, { sendsNamedOnly });
    await press("Send to every lead");
    const dialog = await findDialog();
    // Security has no lead and so starts unticked. This click adds it, which is where the one left
    // out in the message comes from.
    await user.click(await within(dialog).findByRole("checkbox", { name: /Security/ }));
    await press("Send", dialog);
    await screen.findByText("Day sheets sent to 6 leads. Left out: 1.");
    // Counts the messages that really went out, so the toast's number isn't taken at its word.
    await waitFor(() => expect(messagesOf(world).all(({ subject }) => subject.includes("day sheet"))).toHaveLength(6));
  },
);

test("an act's sheet has its day and its stay, also where the server doesn't repeat what was asked for", async () => {
  const stay = { items: [{ key: "1", kind: "flight", details: { flight_number: "NV418" } }], changes: [] };
  // Leaves out the day, the kind and the name that were asked for, so the page has to supply them
  // itself.
  const data = {
    cues: [],
    set_starts_at: "2027-01-29 19:00",
    set_ends_at: "2027-01-29 19:45",
    stage_name: "Quay Room",
    hotel: { name: "Harbour Hotel", address: "1 Quay Street" },
    whole_stay: stay,
  };
  // One pattern matches both the team's request and the one behind a link, so both screens get the
  // same answer. It is handed over as "before" so that it is in place when the screen first loads.
  const before = ({ answerWith }: Network) => answerWith(/day-sheet\?|api\/day-sheets\//, { data });
  await openScreen(`${SHEETS}?kind=performer&who=4&day=2027-01-29`, { before });
  // The answer holds no name, so the sheet can be found by one only if the chosen label was put
  // in.
  const sheet = await screen.findByRole("article", { name: "Mira Solberg" });
  await within(sheet).findByText(/^Set: Quay Room 19:00 to 19:45/);
  await within(sheet).findByText("Flight NV418");

  // The link page reads the answer through its own record, so it is checked separately.
  await openScreen("/day-sheet/demo", { as: "visitor", before });
  await screen.findByText("Hotel: Harbour Hotel · 1 Quay Street");
  screen.getByText("Flight NV418");
});
