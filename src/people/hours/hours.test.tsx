/*
 * Tests the hours view of one event at three levels: pure functions called directly, the local
 * API's own list of lines, and the whole screen opened against a World that plays the server.
 * State lives in that World, so opening the screen a second time with the same one acts as a
 * reload: what the server keeps is still there, what the page remembered is gone. Background work
 * finishes when the world's clock is advanced, and the page then finds out by asking again. The
 * screen tests therefore wait for a text before they look at the data.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { linesAt } from "../../../local-api/people/hours/lines.ts";
import { volunteers } from "../../../local-api/people/volunteers.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { canApprove } from "../hours-lines";
import { workedTimes } from "./worked-times";

const HOURS = "/event/108/management/shifts?view=hours";
/**
 * Lists the lines afresh on each call, so a count taken before an action can be compared with one
 * taken after it.
 */
const approvedIn = (world: World) => linesAt(world, "108").filter(({ state }) => state === "approved").length;

// For the shift at 00:30 on the 13th, a check-in at 23:50 could be on the 12th, 13th or 14th. The
// 12th is 40 minutes away and wins; 04:00 on the 12th would lie before the check-in, so the
// check-out moves to the 13th. Equal times stay on one day and give a length of zero, not 24
// hours.
test.each([
  ["2027-06-12 18:00:00", "18:05", "23:10", "2027-06-12 18:05:00", "2027-06-12 23:10:00"],
  ["2027-06-12 22:00:00", "21:55", "06:00", "2027-06-12 21:55:00", "2027-06-13 06:00:00"],
  ["2027-06-13 00:30:00", "23:50", "04:00", "2027-06-12 23:50:00", "2027-06-13 04:00:00"],
  ["2027-06-12 18:00:00", "18:05", "18:05", "2027-06-12 18:05:00", "2027-06-12 18:05:00"],
  ["2027-06-12 23:45:00", "00:10", "04:00", "2027-06-13 00:10:00", "2027-06-13 04:00:00"],
])("for a shift at %s, %s to %s is from %s to %s", (startsAt, checkedIn, checkedOut, from, to) => {
  expect(workedTimes({ checkedIn, checkedOut }, { startsAt })).toEqual({ checkedInAt: from, checkedOutAt: to });
});

// Approval needs both a fitting state and a check-out: each row is tried with one and without, and
// without one even "waiting" and "submitted" are refused.
test.each([
  ["waiting", true],
  ["submitted", true],
  ["on_shift", false],
  ["approved", false],
  ["no_show", false],
])("hours that are %s can be approved: %s", (state, can) => {
  expect(canApprove({ state, checkedOutAt: "2026-06-15 22:00:00" })).toBe(can);
  expect(canApprove({ state, checkedOutAt: null })).toBe(false);
});

test("all waiting hours are approved by one run, also after a reload and from a second tab", async () => {
  const { world } = await openScreen(HOURS);
  // With the clock standing still the run can't end by itself, so it is still open for the reload
  // and for the second request.
  world.clock.stop();
  // Counted before the run starts, because some lines may be approved already; the end of the test
  // compares with this number plus 29.
  const before = approvedIn(world);
  await press("Approve everything that's ready");
  await screen.findByText("Getting ready to approve…");

  // The new page knows no run id and has to learn from the server that a run is going.
  await openScreen(HOURS, { world });
  await screen.findByText("Getting ready to approve…");
  // Posts straight to the API as another session in the same world, so it is the server's refusal
  // that is tested and not a hidden button.
  const second = await signIn(undefined, world).post("event/108/hours/runs", {});
  expect([second.status, second.body.code]).toEqual([409, "run_in_progress"]);

  world.clock.advance(5 * SECOND);
  await screen.findByText(/^29 lines approved/);
  screen.getByText("2 have something to check");
  expect(approvedIn(world)).toBe(before + 29);

  // A new search text changes the filters, and with them the scope of the run, so the page looks
  // for a run once more. An outcome that was closed must not come back through that search.
  await press("Close");
  await fill({ "Search by name": "Ifan" });
  await waitFor(() => expect(screen.queryByText("Saoirse Flynn")).toBeNull());
  expect(screen.queryByText(/lines approved/)).toBeNull();
});

// The server may send the run bare or under "run", and may say that there is none with null in
// either place; all four have to be understood.
test.each([
  [{ id: 5, status: "queued" }, true],
  [{ run: { id: 5, status: "queued" } }, true],
  [{ run: null }, false],
  [null, false],
])("whoever comes back finds the run that is going: %j", async (data, isFound) => {
  await openScreen(HOURS, { before: (to) => to.answerWith("GET /api/event/108/hours/runs", { data }) });
  if (isFound) await screen.findByText("Getting ready to approve…");
  else await screen.findByRole("button", { name: "Approve everything that's ready" });
});

test("the file keeps a name that looks like a formula as text, and says to whoever finds it later that it is older", async () => {
  const world = new World();
  // Set before the screen opens and the file is made. A spreadsheet would work out a cell that
  // begins with an equals sign.
  volunteers(world).find("101")!.full_name = "=1+1";
  // The finished file passes through this call as a Blob, which lets the test read its text.
  const save = vi.spyOn(URL, "createObjectURL");
  await openScreen(HOURS, { world });
  await press("Download");
  await screen.findByText("We're preparing your file…");
  world.clock.advance(5 * SECOND);
  await press("Download the file");
  await waitFor(() => expect(save).toHaveBeenCalled());
  // The apostrophe in front makes the cell text: =1+1 is written as '=1+1 within quotes.
  expect(await (save.mock.lastCall![0] as Blob).text()).toContain(`"'=1+1",`);

  // The note is for a file that was already finished when the page found it. Here the page has
  // watched it being made, so the note appears only after the screen is opened again.
  expect(screen.queryByText(/changed after it was made/)).toBeNull();
  await openScreen(HOURS, { world });
  await screen.findByText(/^Hours that were changed after it was made aren't in it\./);
});

test("the file of all teams has everybody, also after a look at one team", async () => {
  const world = new World();
  const [line] = linesAt(world, "108");
  // Gives the shift to an outside organisation, so that the view by teams has a row to click.
  line!.shift.organisation_id = 1;
  const { user } = await openScreen(`${HOURS}&by=teams`, { world });
  await user.click(await screen.findByText("Severn Gazette"));
  await fill({ "Search by name": line!.person_name });
  // Going back to the teams has to drop the chosen team. The row count at the end equals all lines
  // of the event, so neither that team nor the typed name may narrow the file.
  await press("By outside team");
  await press("Download");
  await screen.findByText("We're preparing your file…");
  world.clock.advance(5 * SECOND);
  await screen.findByText(`Your file is ready: ${linesAt(world, "108").length} rows.`);
});

test("what a team's hours cost is in the event's currency where none is named", async () => {
  const world = new World();
  world.events.change("108", { currency: { currency: "JPY", decimal_places: 0, symbol: "¥" } });
  // The amount comes without a currency, so the event's has to step in. Yen has no decimal places
  // here, so 15,000 is shown undivided.
  const team = { organisation: null, people: 2, lines: 2, approved_minutes: 600, approved_cost: [{ amount: 15_000 }] };
  await openScreen(`${HOURS}&by=teams`, {
    world,
    before: ({ answerWith }) => answerWith("/hours/teams", { data: [team] }),
  });
  await screen.findByText(/¥15,000$/);
});

test("hours without a check-out are approved once somebody has said when they ended", async () => {
  const { world, user } = await openScreen(HOURS);
  await user.click(await screen.findByText("No check-out"));
  await press("Change these hours", await findDialog());
  const form = await findDialog();
  // The first attempt has no reason and must be held back with a message; the same form is then
  // saved with one.
  await press("Save", form);
  await screen.findByText("Enter a reason.");
  await fill({ Reason: "Left with the others" }, form);
  await press("Save", form);
  await screen.findByText("Hours changed.");
  // Counted after the correction, so the one line more can only come from pressing Approve.
  const before = approvedIn(world);
  await press("Approve", await findDialog());
  await waitFor(() => expect(approvedIn(world)).toBe(before + 1));
});

test("who had come before a shift was called off still has their hours", () => {
  const world = new World();
  const worked = linesAt(world, "108").find(({ checked_out_at }) => checked_out_at)!;
  // Changed before the lines are listed again, so the second list is built with the shift called
  // off.
  worked.shift.cancelled = true;
  expect(linesAt(world, "108").map(({ assignment_id }) => assignment_id)).toContain(worked.assignment_id);
});
