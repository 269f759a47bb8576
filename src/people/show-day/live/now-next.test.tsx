/*
 * Runs the now-and-next page against a local world of records and checks what show callers,
 * colleagues and the public's schedule mean for it. A test makes or gets a World, opens the page
 * on it with openScreen, presses what a user would, and then reads both the page and the records.
 * Changes made straight to the world stand for what others do in the meantime. What has to be
 * there when the page first loads must be changed before openScreen.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { stages } from "../../../../local-api/artists/stages.ts";
import { clockAt } from "../../../../local-api/events/event-rules.ts";
import { cues } from "../../../../local-api/people/cues.ts";
import { incidents } from "../../../../local-api/people/incidents.ts";
import { USERS } from "../../../../local-api/seed.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { fromApiTime, toApiTime } from "../../../../local-api/times.ts";
import { workspaceRoles } from "../../../../local-api/teams.ts";
import { World } from "../../../../local-api/world.ts";

/**
 * There is no day in the address, so the page chooses one itself. Tests that need a certain day
 * add it as a parameter.
 */
const SHOW = "/event/101/management/now-and-next";
const mainHall = () => screen.findByRole("region", { name: "Main Hall" });

test.each([false, true])(
  "a show caller calls a cue on their phone, takes a call back and corrects a time (named fields only: %s)",
  async (sendsNamedOnly) => {
    const world = new World();
    // A function, so that each check reads the record as it is by then.
    const rehearsal = () => cues(world).all(({ title }) => title === "Dress rehearsal")[0]!;
    // It opens on the day of the rehearsal, which is today.
    await openScreen(SHOW, { as: USERS.showCaller, world, sendsNamedOnly });
    // Whatever the time of day, the cue is among the stage's.
    const stage = await mainHall();
    // Looked up when it is called, as the card may be inside the section of other cues, which is
    // opened first.
    const card = () => within(stage).findByRole("article", { name: "Dress rehearsal" });
    if (!within(stage).queryByRole("article", { name: "Dress rehearsal" }))
      await press(/other cues? of the day/, stage);

    await press("Standby", await card());
    // A cue that is called moves to the top of its stage.
    await press("Go live", stage);
    await press("Done", stage);
    await waitFor(() => expect(rehearsal().status).toBe("done"));
    // Where the next cue's button would be: the one that was pressed has gone.
    await waitFor(() => expect(document.activeElement?.textContent).toContain("Nothing more today"));
    await press("Undo for Dress rehearsal", stage);
    // Taking back Done returns the cue to live and clears its finish, so that it counts as running
    // again.
    await waitFor(() => expect(rehearsal()).toMatchObject({ status: "live", actual_finish: null }));

    await press("Correct the time", stage);
    await fill({ "Started at": "14:07" }, await findDialog());
    await press("Save", await findDialog());
    // Seven minutes after 14:00, the planned start. As it is the one cue timed, the same 7 is the
    // average and the longest delay in the report.
    await within(stage).findByText("Started 14:07, 7 min late");
    await screen.findByText(
      /1 cue timed, 1 started late, on average 7 min late · Most delayed: Dress rehearsal, by 7 minutes/,
    );
    // A show caller gets neither of these buttons, even now that a cue has started late.
    // queryByRole gives null where findByRole would fail.
    expect(screen.queryByRole("button", { name: /report an incident|move the rest/i })).toBeNull();
  },
);

test("another day says that it isn't today, and only another day is in the address", async () => {
  const world = new World();
  // Written as the choices of the Day field are, from the date of the cue, so the test holds on
  // whatever date it runs.
  const labelOf = (title: string) =>
    new Date(cues(world).all((cue) => cue.title === title)[0]!.day_date).toLocaleDateString("en-GB", {
      weekday: "short",
      day: "numeric",
      month: "short",
    });
  await openScreen(SHOW, { as: USERS.showCaller, world });
  await mainHall();
  expect(screen.queryByText(/not today/)).toBeNull();
  // Two ways back to today: choosing its day, and the button. They are functions because each may
  // run only after another day has been chosen.
  for (const goBack of [() => choose("Day", labelOf("Dress rehearsal")), () => press("Show today")]) {
    await choose("Day", labelOf("Doors"));
    await screen.findByText(/^This is \w+day \d+ \w+, not today\.$/);
    expect(location.search).toContain("day=");
    await goBack();
    await waitFor(() => expect(screen.queryByText(/not today/)).toBeNull());
    // Today leaves no parameter behind, so a page kept open or bookmarked isn't tied to a date.
    expect(location.search).toBe("");
  }
});

test("an incident that was entered late says when it happened, and a new one shows at once", async () => {
  const world = new World();
  const [known] = incidents(world).all(({ eventId }) => eventId === "101");
  // 140 minutes before the report, far beyond the ten after which the list adds when it happened.
  // A report at 16:00 gets 13:40.
  const occurred_at = toApiTime(fromApiTime(known!.reported_at!) - 140 * 60_000);
  incidents(world).change(known!.id, { occurred_at });
  const { sent } = await openScreen(SHOW, { world });
  const time = clockAt(world.events.find("101")!, new Date(fromApiTime(occurred_at))).slice(11, 16);
  await screen.findByText(new RegExp(`When: ${time}`));
  // The page has read the list once by now, however many of its parts show incidents.
  expect(sent("GET /api/event/101/incidents").length).toBe(1);
  await press("Report an incident");
  const dialog = await findDialog();
  await fill({ "What happened?": "Smoke at gate C" }, dialog);
  await press("Low", dialog);
  await press("Report incident", dialog);
  await screen.findByRole("link", { name: "Smoke at gate C" });
});

test("an incident that a colleague reports shows on an open page, though nothing tells of it", async () => {
  // Just the intervals are faked, so the timeouts that the waiting helpers use stay real. It has
  // to come before the page opens, or its intervals would be real ones.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"], shouldAdvanceTime: true });
  // Registered at once, so that real timers come back even if the test fails halfway.
  onTestFinished(() => void vi.useRealTimers());
  const { world } = await openScreen(SHOW);
  const [known] = incidents(world).all(({ eventId }) => eventId === "101");
  await screen.findByRole("link", { name: known!.summary });
  // Put straight into the records, so the page can learn of it only by reading again.
  incidents(world).add({ ...known!, summary: "Smoke at gate B" });
  // Half a minute is the longest that the page may take to read the list again. The act lets React
  // finish the updates that follow.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  await screen.findByRole("link", { name: "Smoke at gate B" });
});

test("a colleague's call leaves no other button under a tap that is on its way", async () => {
  const { world } = await openScreen(SHOW);
  const [cue] = cues(world).all(({ title }) => title === "Dress rehearsal");
  const stage = await mainHall();
  await within(stage).findAllByRole("button", { name: "Standby" });
  // Sent by another signed-in user, so this page hasn't pressed anything when its button changes.
  await signIn(USERS.admin, world).post(`event/101/show-day/cues/${cue!.id}/status`, { status: "standby" });
  const goLive = await within(stage).findByRole("button", { name: "Go live" });
  // Go live takes the place of Standby, so it starts out disabled: a tap meant for Standby mustn't
  // put the cue live. The press below shows that this passes.
  expect(goLive).toHaveProperty("disabled", true);
  await press("Go live", stage);
  await waitFor(() => expect(cues(world).find(cue!.id)?.status).toBe("live"));
});

test("a tap on a phone that is behind doesn't undo what a colleague has called", async () => {
  const { world } = await openScreen(SHOW);
  const [cue] = cues(world).all(({ title }) => title === "Dress rehearsal");
  const stage = await mainHall();
  const card = await within(stage).findByRole("article", { name: "Dress rehearsal" });
  // Changed behind the page, whose card still offers Standby for a cue that is already live.
  cue!.status = "live";
  await press("Standby", card);
  await screen.findByText("Someone else changed this first. The latest version is showing now.");
  await within(stage).findByRole("button", { name: "Done" });
  // The late tap was refused: the record is still live and hasn't gone back to standby.
  expect(cues(world).find(cue!.id)?.status).toBe("live");
});

test("on a bad line a cue is called, and shows it, before the day can be read again", async () => {
  const { world, hold } = await openScreen(SHOW);
  const [cue] = cues(world).all(({ title }) => title === "Dress rehearsal");
  const stage = await mainHall();
  const card = await within(stage).findByRole("article", { name: "Dress rehearsal" });
  // Held before the press, so the new button can't come from reading the day again. It has to come
  // from the call itself.
  hold("show-day/live");
  await press("Standby", card);
  await within(stage).findByRole("button", { name: "Go live" }, { timeout: 4000 });
  expect(cues(world).find(cue!.id)?.status).toBe("standby");
});

test("whoever skips a set reads that the public still sees it", async () => {
  const world = new World();
  // The day is taken from the cue's own record, so it needn't be today.
  await openScreen(`${SHOW}?day=${cues(world).find("10112")!.day_date}`, { world });
  const stage = await mainHall();
  await press(/other cues? of the day/, stage);
  // Looked for inside the card, since other cards can have a Skip of their own.
  await press("Skip", await within(stage).findByRole("article", { name: "Orchid & Iron" }));
  await within(stage).findByText(/^Skipping a set doesn't take it off/);
});

test("who calls one stage has no buttons on the others", async () => {
  const { world } = await openScreen(SHOW, { as: USERS.showCaller });
  const [role] = workspaceRoles(world).all((row) => row.userId === USERS.showCaller.id && row.eventId === "101");
  // Narrows the caller to one stage. The page is then opened again on the same world, so that it
  // loads with the changed role.
  role!.stageId = "2";
  await openScreen(`${SHOW}?day=${cues(world).find("10111")!.day_date}`, { as: USERS.showCaller, world });
  await within(await screen.findByRole("region", { name: "Quay Room" })).findAllByRole("button", { name: "Standby" });
  // Checked after the buttons of the other stage have appeared. Before that, a page still loading
  // would pass too.
  expect(within(await mainHall()).queryByRole("button", { name: "Standby" })).toBeNull();
});

test("a day that is over has nothing on, also where its last cue was never called", async () => {
  const world = new World();
  // Sorted from the latest start to the earliest, so the first one is the last cue of the event.
  const [last] = cues(world)
    .all(({ eventId }) => eventId === "108")
    .toSorted((one, other) => other.starts_at.localeCompare(one.starts_at));
  const isOfStage = (cue: typeof last) => cue!.day_date === last!.day_date && cue!.stage_id === last!.stage_id;
  // The whole stage is set back for that day, not just its last cue, so no record of a call is
  // left to show that the day is over.
  for (const cue of cues(world).all(isOfStage))
    Object.assign(cue, { status: "planned", actual_start: null, actual_finish: null });
  await openScreen(`/event/108/management/now-and-next?day=${last!.day_date}`, { world });
  const stage = await screen.findByRole("region", { name: stages(world).find(last!.stage_id!)!.name });
  within(stage).getByText("Nothing on right now");
});

test("the show goes by the event's clock, however wrong the caller's is", async () => {
  const world = new World();
  // Puts the world 25 minutes ahead of the clock of the machine that runs the test. A page going
  // by its own clock would be that far behind.
  world.clock.advance(25 * 60_000);
  await openScreen(SHOW, { world });
  await mainHall();
  const atEvent = () => clockAt(world.events.find("101")!, world.now()).slice(11, 16);
  // The expected time is worked out again at each try, so a minute that turns while waiting does
  // no harm.
  await waitFor(() => expect(screen.getByLabelText("Time at the event").textContent).toBe(atEvent()));
});
