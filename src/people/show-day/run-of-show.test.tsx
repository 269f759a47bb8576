/*
 * Drives the run-of-show screen as a user would, against a World that holds the server's rows in
 * memory. The checks look at what the screen says, at the rows themselves, or at the requests that
 * were sent. A colleague is played by a second signed-in client on the same World, mostly while a
 * dialog is open, so that the dialog holds values that are no longer current. Lost, refused or odd
 * answers are arranged through failNext and answerWith.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { eventDays } from "../../../local-api/artists/programme.ts";
import { pickSession, sessions } from "../../../local-api/artists/sessions.ts";
import { stages } from "../../../local-api/artists/stages.ts";
import { DAY } from "../../../local-api/clock.ts";
import { cues } from "../../../local-api/people/cues.ts";
import { departments } from "../../../local-api/people/departments.ts";
import { roomBookings } from "../../../local-api/people/show-day/dressing-rooms.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { permissions, workspaceRoles } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiDay } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Event 101 comes with a filled plan. Tests that need an event without any days open 105 instead.
 */
const PLAN = "/event/101/management/run-of-show";

/**
 * The menu item is looked for on the whole screen, not within `inside`, so it is found wherever
 * the menu is drawn. Only the button that opens the menu is narrowed down.
 */
async function chooseAction(name: RegExp, action: string, inside?: HTMLElement) {
  await press(name, inside);
  (await screen.findByRole("menuitem", { name: action })).click();
}

test("a new event gets a build day with its usual cues, and Orin's draft without what was unticked", async () => {
  const { world, user } = await openScreen("/event/105/management/run-of-show");
  await press("Add build or break day");
  await press("Save day", await findDialog());
  await screen.findByText("Day saved with 3 production cues");
  await rowOf("Rig");

  await press("Let Orin draft it");
  const dialog = await findDialog();
  // This first lookup waits for the draft to arrive; the next checkbox is then there at once.
  await user.click(await within(dialog).findByRole("checkbox", { name: /Last entry/ }));
  await user.click(within(dialog).getByRole("checkbox", { name: /Safety announcement/ }));
  await press("Save the ticked cues", dialog);
  await rowOf("Curfew");
  expect(screen.queryByText("A department that was removed")).toBeNull();
  const planned = cues(world).all(({ eventId }) => eventId === "105");
  // Three of these five came with the build day, as the toast said, which leaves two from the
  // draft. Had an unticked cue been saved as well, the list would be longer.
  expect(planned.map(({ kind }) => kind)).toEqual(["load_in", "rig", "sound_check", "doors", "curfew"]);
});

test("a build day gets another date together with its cues, and can be deleted", async () => {
  const { world } = await openScreen("/event/105/management/run-of-show");
  await press("Add build or break day");
  await press("Save day", await findDialog());
  await rowOf("Rig");
  // A function rather than a value, so that each check reads the rows as they are by then.
  const days = () => eventDays(world).all(({ eventId }) => eventId === "105");
  const { date } = days()[0]!;
  const earlier = toApiDay(+new Date(date) - DAY);
  // Cues have action buttons too, so the presses below are kept to the card that lists the days.
  const card = (await screen.findByText("Days on site")).closest<HTMLElement>("section")!;

  await chooseAction(/actions/, "Edit event day", card);
  const dialog = await findDialog();
  await fill({ Date: earlier }, dialog);
  await press("Save", dialog);
  await waitFor(() => expect(days()).toMatchObject([{ date: earlier }]));
  // The set folds equal dates into one. A single cue left behind would add the old date and fail
  // the check.
  expect(
    new Set(
      cues(world)
        .all(({ eventId }) => eventId === "105")
        .map(({ day_date }) => day_date),
    ),
  ).toEqual(new Set([earlier]));

  await chooseAction(/actions/, "Delete event day", card);
  await press("Delete event day", await findDialog());
  await waitFor(() => expect(days()).toEqual([]));
});

test("when the stages can't be read, that is said, and none is called removed", async () => {
  const world = new World();
  // Ties a show caller to a stage, so that the page has a stage to name while the stages can't be
  // read. Without it, the check for a removed stage could pass for want of anything to name.
  Object.assign(workspaceRoles(world).all(({ role }) => role === "show_caller")[0]!, { stageId: "1" });
  await openScreen(PLAN, {
    world,
    before: ({ failNext }) => failNext("GET /api/event/101/stages", { status: 422 }),
  });
  const retry = await screen.findByRole("button", { name: "Try again" });
  // Waits for the caller's name first: a check that something is absent would also pass on a page
  // that is still loading.
  await screen.findByText("Talia Monroe");
  expect(screen.queryByText("A stage that was removed")).toBeNull();
  retry.click();
  await screen.findByRole("region", { name: "Main Hall" });
});

test("a plan that comes as a plain list is shown, and an answer without one isn't taken for an empty day", async () => {
  // Carries just a few of a cue's fields, and below it is sent in a bare list instead of under
  // `cues`. The rest has to be read as missing without the whole answer being refused.
  const cue = { id: 1, title: "Third set", starts_at: "2027-01-08 14:00", ends_at: "2027-01-08 14:45", kind: "set" };
  const { answerWith } = await openScreen(PLAN, {
    before: (network) => network.answerWith(/run-of-show\?/, { data: [cue] }),
  });
  await rowOf("Third set");
  // A proposed cue has no id before it is saved, hence the null, which a draft has to accept.
  answerWith("run-of-show/draft", { data: [{ ...cue, id: null }] });
  await press("Let Orin draft it");
  await within(await findDialog()).findByRole("checkbox", { name: /Third set/ });

  // An object with no list of cues in it has to end in an error with a retry. Read as an empty
  // list, it would tell the user that nothing is planned.
  await openScreen(PLAN, { before: (network) => network.answerWith(/run-of-show\?/, { data: { day: "2027-01-08" } }) });
  await screen.findByRole("button", { name: "Try again" });
  expect(screen.queryByText("Nothing is planned on this day yet")).toBeNull();
});

test("a new title leaves a cue at the time to which a colleague has moved it", async () => {
  const { world, sent } = await openScreen(PLAN);
  const mainHall = await screen.findByRole("region", { name: "Main Hall" });
  await chooseAction(/actions.*The Saltmarsh Choir/, "Edit", mainHall);
  const dialog = await findDialog();
  await fill({ "What happens": "The Choir" }, dialog);
  const cue = cues(world).all(({ title }) => title === "The Saltmarsh Choir")[0]!;
  // Moves the cue from 19:30 to 20:15 behind the open dialog, which still holds the old start and
  // version.
  await signIn(USERS.admin, world).post(`event/101/show-day/cues/${cue.id}/shift`, { minutes: 45, reflow: false });
  await within(mainHall).findByText("20:15 – 21:00");
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await screen.findByText("Cue saved");
  // The first save expects version 1 and is refused; "Keep my changes" sends it again with version
  // 2. Both carry the title alone, since changesOf drops what the user left as it was. A start
  // time in there would put the cue back to 19:30.
  expect(sent(/PATCH .*\/cues\//)).toEqual(
    [1, 2].map((expected_version) => ({ title: "The Choir", expected_version })),
  );
  expect(cue).toMatchObject({ title: "The Choir", starts_at: expect.stringContaining("20:15") });
});

test("whoever leaves the event's team calls no cues any more", async () => {
  const api = signIn();
  const callers = async () =>
    (await api.get("event/101/show-day/show-callers")).data.map(({ name }: { name: string }) => name);
  expect(await callers()).toEqual(["Talia Monroe"]);
  // The caller's place in the team is a permission whose scope is the event. Deleting that one row
  // has to be enough to take the name off the list.
  const [place] = permissions(api.world).all((row) => row.userId === USERS.showCaller.id && row.scopeId === "101");
  await api.delete(`permissions/${place!.id}`);
  expect(await callers()).toEqual([]);
});

test("a sound check is its act's, who reads it on their day sheet", async () => {
  const { world } = await openScreen(PLAN);
  await press("Add cue");
  const dialog = await findDialog();
  await choose("Performer", "Juniper Vale", dialog);
  await fill({ "What happens": "Sound check", "Start time": "16:00" }, dialog);
  await press("Add cue", dialog);
  // The title doesn't name the act, so the link to booking 2 can only come from the chosen
  // performer.
  await waitFor(() =>
    expect(cues(world).all(({ title }) => title === "Sound check")).toMatchObject([{ talent_booking_id: 2 }]),
  );
});

test("a cue moves with those after it, until its stage's day is locked", async () => {
  const { world } = await openScreen(PLAN);
  // Asks for the kind as well, so that a cue of another kind with the same title isn't taken for
  // the set.
  const startOf = (title: string) => cues(world).all((cue) => cue.title === title && cue.kind === "set")[0]!.starts_at;
  const mainHall = await screen.findByRole("region", { name: "Main Hall" });
  await chooseAction(/actions.*The Saltmarsh Choir/, "Move", mainHall);
  const dialog = await findDialog();
  await fill({ "Minutes to move it": "0" }, dialog);
  // A move by 0 minutes would change nothing, so the button stays off and the allowed range is
  // shown.
  expect(within(dialog).getByRole<HTMLButtonElement>("button", { name: "Move" }).disabled).toBe(true);
  within(dialog).getByText(/whole minutes from -720 to 720/);
  await fill({ "Minutes to move it": "20" }, dialog);
  within(dialog).getByText("New start time: 19:50");
  await press("Move", dialog);
  await screen.findByText("19:50 – 20:35");
  await screen.findByText(/^3 changes aren't public yet/);
  // Characters 11 to 16 of a stored time are its clock: "2027-01-08 21:50" gives "21:50". Only
  // later cues of the same stage go along with a move, so a set on another stage keeps its time.
  expect([startOf("Orchid & Iron"), startOf("Tin Harbour")].map((time) => time.slice(11, 16))).toEqual([
    "21:50",
    "20:00",
  ]);

  await press("Lock the day for Main Hall");
  await screen.findByText("Day locked for Main Hall");
  await screen.findByText("Locked");
  // Looks inside Main Hall alone, because the lock is for one stage and cues elsewhere may still
  // have their actions.
  expect(within(mainHall).queryByRole("button", { name: /actions/ })).toBeNull();
});

test("whoever moves a cue, or one before it, reads that those who picked it as a session see its old time", async () => {
  const { world, user } = await openScreen(PLAN);
  const session = sessions(world).find("1")!;
  // Links the session to Juniper Vale's place in the programme, and the next line lets a ticket
  // pick it. Both are needed before a move can leave a ticket holder with an old time.
  session.programming_item_id = cues(world).all(({ title }) => title === "Juniper Vale")[0]!.programming_item_id;
  pickSession(world, session, salesOf(world, "101").orders[0]!.tickets[0]!.id);
  // Moves the act before the picked one. The warning is due because Juniper Vale would move along.
  await chooseAction(/actions.*The Saltmarsh Choir/, "Move", await screen.findByRole("region", { name: "Main Hall" }));
  const dialog = await findDialog();
  await within(dialog).findByText(/Ticket holders have picked a session/);
  // Unticks the only checkbox, so that the later cues stay where they are. The picked session then
  // keeps its time, and the warning has to go.
  await user.click(within(dialog).getByRole("checkbox"));
  expect(within(dialog).queryByText(/Ticket holders have picked a session/)).toBeNull();
  await press("Cancel", dialog);

  // The same by one press, under the problems.
  await press(/^Move Juniper Vale and all that follows/);
  await within(await findDialog()).findByText(/Ticket holders have picked a session/);
});

test("whoever moves the doors reads that ticket holders still see them at the old time", async () => {
  const world = new World();
  const [doors] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "doors");
  // Makes the event's own check-in time equal to the doors cue. The move changes the cue only, so
  // ticket holders would go on seeing 18:00.
  world.events.find("101")!.checkInStart = doors!.starts_at;
  await openScreen(PLAN, { world });
  await chooseAction(/actions.*Doors/, "Move");
  await within(await findDialog()).findByText(/^Ticket holders still see doors at 18:00/);
});

test("the curfew stays when the doors and what follows them move", async () => {
  const world = new World();
  const timeOf = (title: string) =>
    cues(world)
      .all((cue) => cue.title === title)[0]!
      .starts_at.slice(11, 16);
  // Without a stage the welcome belongs to the whole site, as the doors do. On a stage of its own
  // it would not follow them, since only cues with the same stageId move together.
  cues(world).all(({ title }) => title === "Welcome from the stage")[0]!.stage_id = null;
  await openScreen(PLAN, { world });
  await chooseAction(/actions.*Doors/, "Move");
  await press("Move", await findDialog());
  // No minutes were typed, so this is the dialog's own proposal of 5: 18:00 becomes 18:05.
  await waitFor(() => expect(timeOf("Doors")).toBe("18:05"));
  // The welcome has gone along by the same 5 minutes, while the curfew stays at 23:00 although it
  // comes later.
  expect([timeOf("Welcome from the stage"), timeOf("Curfew")]).toEqual(["19:30", "23:00"]);
});

test("a move whose answer was lost is the same move when it is pressed again", async () => {
  const { world, failNext } = await openScreen(PLAN);
  const mainHall = await screen.findByRole("region", { name: "Main Hall" });
  await chooseAction(/actions.*The Saltmarsh Choir/, "Move", mainHall);
  const dialog = await findDialog();
  // The server carries out the move, but the answer never arrives, so the dialog can't know
  // whether it worked.
  failNext(/\/shift$/, { status: 0, isCarriedOut: true });
  await press("Move", dialog);
  await within(dialog).findByText(/no answer from the server/);
  await within(mainHall).findByText("19:35 – 20:20");
  // The plan behind already shows 19:35. The dialog must not count another 5 minutes on top and
  // offer 19:40, as the user still means the first move.
  within(dialog).getByText("New start time: 19:35");
  await press("Move", dialog);
  // The dialog closes only when the repeated move is accepted. The cue is read after that, so a
  // second shift to 19:40 would be noticed.
  await waitFor(() => expect(dialog.isConnected).toBe(false));
  expect(cues(world).all(({ title }) => title === "The Saltmarsh Choir")[0]!.starts_at).toMatch(/19:35/);
});

test("two who move a late cue at the same moment move it once", async () => {
  const { world } = await openScreen(PLAN);
  const mainHall = await screen.findByRole("region", { name: "Main Hall" });
  await chooseAction(/actions.*The Saltmarsh Choir/, "Move", mainHall);
  const dialog = await findDialog();
  const cue = cues(world).all(({ title }) => title === "The Saltmarsh Choir")[0]!;
  // The colleague makes the very move that the open dialog proposes, from 19:30 to 19:35.
  await signIn(USERS.admin, world).post(`event/101/show-day/cues/${cue.id}/shift`, { minutes: 5, reflow: true });
  await within(mainHall).findByText("19:35 – 20:20");
  await press("Move", dialog);
  // The shift is sent with the version the dialog was opened on, so it is refused instead of
  // adding another 5 minutes.
  await within(dialog).findByText(/Someone else changed this first/);
  expect(cue.starts_at).toMatch(/19:35/);
  // From here the dialog counts from the new start, 19:35 plus 5. Whoever presses again does so
  // knowing that it is a further move.
  within(dialog).getByText("New start time: 19:40");
});

test("one press mends a problem, and all that follow from it", async () => {
  await openScreen(PLAN);
  await press("3 problems");
  await press("Move Juniper Vale and all that follows 5 minutes later");
  await screen.findByRole("button", { name: "2 problems" });
  await screen.findByText("20:35 – 21:20");
});

test("a stage's rule that can't be read stops the save, also when its part is folded away", async () => {
  const { world } = await openScreen(PLAN);
  await press("Settings", await screen.findByRole("main"));
  const dialog = await findDialog();
  await press("Quay Room", dialog);
  // The label appears twice once the stage's part is open: first for the whole event, then for the
  // stage.
  const [, ofStage] = await within(dialog).findAllByLabelText("Shortest changeover in minutes");
  fireEvent.change(ofStage!, { target: { value: "soon" } });
  // A second press folds the part away, with the unreadable value still in it. The save has to be
  // stopped all the same, and the message has to be visible.
  await press("Quay Room", dialog);
  await press("Save", dialog);
  await within(dialog).findByText(/whole number/i);
  fireEvent.change(ofStage!, { target: { value: "10" } });
  await press("Save", dialog);
  await screen.findByText("Running order settings saved");
  expect(stages(world).find("2")).toMatchObject({ min_changeover_minutes: 10, version: 2 });
  // A changeover of 10 minutes on this stage settles one of the three problems the plan starts
  // with.
  await screen.findByRole("button", { name: "2 problems" });
});

test("new settings for the event leave a stage's hours that a colleague has set meanwhile", async () => {
  const { world } = await openScreen(PLAN);
  await press("Settings", await screen.findByRole("main"));
  const dialog = await findDialog();
  await fill({ "Time an act needs between stages, in minutes": "45" }, dialog);
  // Saved after the dialog was opened, so the dialog still holds the stage's earlier hours and
  // changeover.
  await signIn(USERS.producer, world).patch("event/101/stages/1", { opens_at: "16:00", min_changeover_minutes: 12 });
  await press("Save", dialog);
  await screen.findByText("Running order settings saved");
  // Saving has to leave out the stage fields nobody touched, or the dialog's older values would
  // overwrite these.
  expect(stages(world).find("1")).toMatchObject({ opens_at: "16:00", min_changeover_minutes: 12 });
});

test("two who describe one department are asked whose words hold, and a new member is no reason to ask", async () => {
  const { world } = await openScreen(PLAN);
  const [sound] = departments(world).all(({ eventId, key }) => eventId === "101" && key === "sound");
  // Types a description, lets a colleague save `theirs` in the meantime and then presses Save. The
  // dialog is returned because it may now be asking a question.
  const describe = async (text: string, theirs: object) => {
    await chooseAction(/actions.*Sound$/, "Edit");
    const dialog = await findDialog();
    await fill({ "What they do": text }, dialog);
    await signIn(USERS.producer, world).patch(`event/101/show-day/departments/${sound!.id}`, theirs);
    await press("Save", dialog);
    return dialog;
  };
  // The two changed different fields, so both are kept and nobody is asked.
  await describe("Monitors", { colour: "#112233" });
  await waitFor(() => expect(sound).toMatchObject({ description: "Monitors", colour: "#112233" }));
  // The first dialog has to be gone before the next edit, or findDialog could pick up the old one.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // The argument runs first: describe edits and saves, and only then is the question in its dialog
  // answered. Here both have changed the description, so one has to give way.
  await press("Keep my changes", await describe("Front of house", { description: "Theirs" }));
  await waitFor(() => expect(sound).toMatchObject({ description: "Front of house" }));
});

test("a new colour doesn't rename a built-in department for every language", async () => {
  const { world } = await openScreen(PLAN);
  const [sound] = departments(world).all(({ eventId, key }) => eventId === "101" && key === "sound");
  // The stored name now differs from what the screen shows: the action below is still found under
  // "Sound", since the pattern minds capitals.
  Object.assign(sound!, { name: "SOUND-1" });
  await openScreen(PLAN, { world });
  await chooseAction(/actions.*Sound$/, "Edit");
  const dialog = await findDialog();
  await fill({ "What they do": "Front of house and monitors" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Department saved");
  // The shown name must not be sent along with the other changes, or it would replace the stored
  // one.
  expect(sound).toMatchObject({ name: "SOUND-1", description: "Front of house and monitors" });
});

test("a room that is taken says by whom, and an act gets it around its set", async () => {
  const { world } = await openScreen(PLAN);
  const [first] = await screen.findAllByRole("button", { name: "Book this room" });
  first!.click();
  const dialog = await findDialog();
  await choose("Performer", "Juniper Vale", dialog);
  await press("Book this room", dialog);
  await within(dialog).findByText(/Somebody has the room at that time/);
  // The refusal names the occupant and the time, so that the user can see what to plan around.
  within(dialog).getByText("Orchid & Iron: 19:30 – 23:59");
  await choose("Performer", "DJ Marigold", dialog);
  // Choosing another performer also replaces the name of who has the room. Waiting for that keeps
  // the next save from going out with the previous act's name.
  await waitFor(() =>
    expect(within(dialog).getByLabelText<HTMLInputElement>(/Who has the room/).value).toBe("DJ Marigold"),
  );
  await press("Book this room", dialog);
  await within(dialog).findByText(/Somebody has the room at that time/);
  // Only the booking that was there before remains; neither of the two refused attempts has left a
  // row.
  expect(roomBookings(world).all(({ room_id }) => room_id === 1)).toHaveLength(1);
});

test("a room that an act has from the morning on is booked for the day of its set", async () => {
  await openScreen(PLAN);
  const room = await rowOf("Green room");
  await press("Book this room", room);
  const dialog = await findDialog();
  await choose("Performer", "Orchid & Iron", dialog);
  // Replaces the proposed start, which would be two hours before the set. The date has to remain
  // that of the set, even though the room is taken so much earlier.
  await fill({ From: "09:00" }, dialog);
  await press("Book this room", dialog);
  await within(room).findByText(/^09:00/);
});

test("the crew reads the plan and can't change it", async () => {
  await openScreen(PLAN, { as: USERS.crew });
  // Both the plan and the callers have to be on screen first; on a page still loading, the missing
  // buttons would prove nothing.
  await rowOf("Juniper Vale");
  await screen.findByText("Talia Monroe");
  expect(screen.queryByRole("button", { name: /add|lock|draft|book|more actions/i })).toBeNull();
});
