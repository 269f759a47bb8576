/*
 * Checks what users see and what the server's table ends up with when workspace records are
 * written and the answers come late, get lost, come empty or are refused. The tests open a screen
 * on a World of their own, write through writesOf or through the form, and compare the page with
 * the World. An answer can be held back until it is let go, or made to fail, with isCarriedOut
 * after the server has done its work.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { stages } from "@/artists/stages";
import { removeCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { unansweredLetters } from "@/kernel/api/letters";
import { parse } from "@/kernel/api/record";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { stageFields, stages as stageTable } from "../../local-api/artists/stages.ts";
import { USERS } from "../../local-api/seed.ts";
import { tasks as taskTable } from "../../local-api/workspace/tasks.ts";
import { World } from "../../local-api/world.ts";
import { writesOf } from "./collection-writes";
import { tasks } from "./tasks";

const STAGES = "/event/101/management/stages";
const PATCH = "PATCH /api/event/101/stages";

function worldWithStage() {
  const world = new World();
  const at = "2027-01-01T00:00:00Z";
  const row = {
    ...stageFields,
    name: "Harbour",
    capacity: 900,
    color: "#112233",
    version: 1,
    created_at: at,
    updated_at: at,
  };
  // Without the stages that the World starts with, the tests can compare whole lists and exact
  // counts.
  for (const { id } of stageTable(world).all()) stageTable(world).remove(id);
  stageTable(world).add({ id: "71", eventId: "101", ...row });
  return world;
}
/**
 * The record as the page first saw it. It stays at version 1 whatever is saved meanwhile, so
 * passing it again shows how a write finds the version to expect.
 */
const harbour = parse(stages.of, { id: "71", name: "Harbour", capacity: 900, color: "#112233", version: 1 });
/**
 * Two calls give two objects, yet their writes still go in turn: the queue hangs on the list's
 * query and the record's id, not on what writesOf returns.
 */
const ofEvent = () => writesOf(stages, "101");
/**
 * The first row holds the column headings and is left out.
 */
const names = () =>
  screen
    .getAllByRole("row")
    .slice(1)
    .map((row) => row.textContent);

async function edit(row: HTMLElement) {
  await press(/actions/i, row);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Edit" }));
}

test("quick edits of one record go in turn, each on the version that the last one brought", async () => {
  const { world, sent, hold } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  const answer = hold(PATCH);
  const first = ofEvent().change(harbour, { name: "Harbour stage" });
  const second = ofEvent().change(harbour, { capacity: 950 });
  await screen.findByText("Harbour stage");
  // Both changes are laid over the row while the first answer is still held back.
  expect(names()).toEqual([expect.stringContaining("950")]);
  answer();
  await Promise.all([first, second]);
  // Both calls pass version 1. The first answer brings version 2 and sets the record's own range
  // to 1 to 2; the second call's version 1 lies within it, so the last of the range, 2, is
  // expected. Its body has the capacity alone.
  expect(sent(PATCH)).toMatchObject([
    { name: "Harbour stage", expected_version: 1 },
    { capacity: 950, expected_version: 2 },
  ]);
  expect(stageTable(world).find("71")).toMatchObject({ name: "Harbour stage", capacity: 950, version: 3 });
});

test("whoever goes back to the old value at once after a lost answer has it, and clashes with nobody", async () => {
  const { world, failNext } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  failNext(PATCH, { isCarriedOut: true });
  const lost = ofEvent().change(harbour, { name: "Quay" });
  // The second change must be queued before the first has failed. Its name equals the one first
  // shown, but the unanswered "Quay" is remembered, so "Harbour" still counts as a change. Version
  // 1 is refused; the server's copy matches the unanswered try, so the patch goes again with
  // version 2 and makes version 3, without a question to the user.
  await Promise.allSettled([lost, ofEvent().change(harbour, { name: "Harbour" })]);
  expect(stageTable(world).find("71")).toMatchObject({ name: "Harbour", capacity: 900, version: 3 });
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("a change leaves alone what the page doesn't know of the record", async () => {
  const { world } = await openScreen(STAGES, { world: worldWithStage() });
  const [task] = taskTable(world).all(({ eventId }) => eventId === "101");
  const unknown = { subject_kind: "venue", subject_id: "7", module: "marketing" };
  // The status has to differ from "done": where nothing differs and the list isn't held, change
  // sends the whole body, and the page's fallbacks would overwrite these fields.
  Object.assign(task!, unknown, { status: "open" });
  await writesOf(tasks, "101").change(parse(tasks.of, task), { status: "done" });
  expect(taskTable(world).find(task!.id)).toMatchObject({ ...unknown, status: "done" });
});

test("a record can be changed before the server knows it", async () => {
  const { world, hold } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  const answer = hold("POST /api/event/101/stages");
  void ofEvent().add({ name: "Dock", capacity: 100 });
  const row = await screen.findByRole("row", { name: /Dock/ });
  await edit(row);
  await fill({ Name: "Dry dock" }, await findDialog());
  await press("Save", await findDialog());
  // The new name shows although the creation is unanswered. The edit bears the temporary id, so it
  // waits in the same queue and is sent under the server's id once that is known.
  await screen.findByText("Dry dock");
  answer();
  await waitFor(() =>
    expect(
      stageTable(world)
        .all()
        .map(({ name }) => name),
    ).toEqual(["Harbour", "Dry dock"]),
  );
  // The saved row is taken in before the draft laid over the list is dropped, so the two may
  // overlap for a moment.
  await waitFor(() => expect(names()).toHaveLength(2));
});

test("what lost its answer is added once, and the same in a new form an hour later is another one", async () => {
  const { world, failNext } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  const docks = () => stageTable(world).all(({ name }) => name === "Dock").length;
  const save = async () => press("Save", await findDialog());
  const add = async () => {
    await press("Add stage");
    await fill({ Name: "Dock", Capacity: "100" }, await findDialog());
    await save();
  };
  failNext("POST /api/event/101/stages", { isCarriedOut: true });
  await add();
  await within(await findDialog()).findByRole("alert");
  // This try is carried out as well, so only the repeated request key keeps a second Dock from
  // being made.
  failNext("POST /api/event/101/stages", { isCarriedOut: true });
  await save();
  await within(await findDialog()).findByRole("alert");
  expect(docks()).toBe(1);
  await press("Cancel", await findDialog());
  await press("Leave", await findDialog());
  // Sets the clock 3,600,000 ms ahead, which is one hour, and stops it there. The same values then
  // no longer count as the same wish, and a new key goes out.
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 3_600_000);
  await add();
  await waitFor(() => expect(docks()).toBe(2));
});

test("what lost its answer is added once, also where the next try is refused as if the session had ended", async () => {
  const { world, failNext } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  const add = () => ofEvent().add({ name: "Dock", capacity: 100 });
  failNext("POST /api/event/101/stages", { isCarriedOut: true });
  await Promise.allSettled([add()]);
  // A refusal of this try says nothing about the earlier one. If it made add forget the key, the
  // third try would create a second Dock.
  failNext("POST /api/event/101/stages", { status: 401 });
  await Promise.allSettled([add()]);
  await add();
  expect(stageTable(world).all(({ name }) => name === "Dock")).toHaveLength(1);
});

test("a letter that lost its answer is another one once a list was changed", async () => {
  await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  unansweredLetters.keep("to every lead", { key: "first" });
  // Any write that was sent ends in noteChange, whether it succeeded or not; the kept key is
  // expected to be gone after it.
  await ofEvent().change(harbour, { name: "Quay" });
  expect(unansweredLetters.keyOf("to every lead")).toBeUndefined();
});

test("what is answered without a body is saved, also after a lost answer, and can be changed again", async () => {
  const { world, failNext } = await openScreen(STAGES, { world: worldWithStage(), answersWritesEmpty: true });
  await screen.findByText("Harbour");
  await ofEvent().change(harbour, { name: "Quay" });
  // With an empty answer the list is read again to find the saved row, which is at version 2 by
  // now.
  await ofEvent().change({ ...harbour, name: "Quay", version: 2 }, { capacity: 950 });
  failNext("POST /api/event/101/stages", { isCarriedOut: true });
  await Promise.allSettled([ofEvent().add({ name: "Dock", capacity: 100 })]);
  await screen.findByText("Dock");
  // Dock is already in the list, so this retry relies on the ids noted at the first try: against
  // those, it still counts as new. Pier is told from Dock by its values.
  const [dock, pier] = await Promise.all(["Dock", "Pier"].map((name) => ofEvent().add({ name, capacity: 100 })));
  await ofEvent().change(dock!, { capacity: 200 });
  expect(pier).toMatchObject({ name: "Pier", version: 1 });
  const kept = stageTable(world).all();
  expect(kept.map(({ name, capacity }) => [name, capacity])).toEqual([
    ["Quay", 950],
    ["Dock", 200],
    ["Pier", 100],
  ]);
  await waitFor(() => expect(names()).toHaveLength(3));
  // Both tries of Dock share one name for their notices, so the success of the second ends the
  // doubt about the first.
  await waitFor(() => expect(screen.queryByText(/may have been saved/)).toBeNull());
});

test("a refused change is taken back, with the reason", async () => {
  const { failNext } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  failNext(PATCH, { status: 403 });
  void ofEvent().change(harbour, { name: "Mine" });
  await screen.findByText(/You don't have permission to do this/);
  // Only the overlay is dropped; the server's row beneath was never altered.
  expect(screen.getByText("Harbour")).toBeTruthy();
});

test("whoever loses a race sees the other version, and can lay their own change over it", async () => {
  const { world } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  stageTable(world).change("71", { name: "Pier", capacity: 1200, version: 2 });
  void ofEvent().change(harbour, { name: "Quay" });
  const dialog = await findDialog();
  within(dialog).getByRole("heading", { name: "Stage changed while you were editing" });
  expect(screen.getByText("Pier")).toBeTruthy();
  await press("Re-apply my changes", dialog);
  // The change is laid over the server's copy at version 2 and sends the name alone, so the other
  // user's capacity of 1200 stays.
  await waitFor(() => expect(stageTable(world).find("71")).toMatchObject({ name: "Quay", capacity: 1200, version: 3 }));
});

// The last value is the number of dialogs expected after signing in again.
test.each([
  ["waits for its user, whose session has ended", USERS.owner, STAGES, 1],
  ["isn't put to somebody else who signs in", USERS.producer, "/", 0],
])("the question after a lost race %s", async (_, { id: userId }, start, count) => {
  const { world } = await openScreen(STAGES, { world: worldWithStage() });
  await screen.findByText("Harbour");
  stageTable(world).change("71", { name: "Pier", version: 2 });
  void ofEvent().change(harbour, { name: "Quay" });
  await findDialog();
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: false }).id);
  await waitFor(() => expect(location.pathname).toBe(start));
  history.pushState(null, "", `${STAGES}?view=list`);
  // pushState fires no popstate event by itself, so it is dispatched by hand.
  act(() => void dispatchEvent(new PopStateEvent("popstate")));
  await screen.findByText("Pier");
  expect(screen.queryAllByRole("dialog")).toHaveLength(count);
});

test("an open form follows what others change", async () => {
  await openScreen(STAGES, { world: worldWithStage() });
  await edit(await screen.findByRole("row", { name: /Harbour/ }));
  const dialog = await findDialog();
  void ofEvent().change(harbour, { name: "Pier" });
  await within(dialog).findByDisplayValue("Pier");
});

test("a form that waits tells of the conflict itself", async () => {
  const { world } = await openScreen(STAGES, { world: worldWithStage() });
  await edit(await screen.findByRole("row", { name: /Harbour/ }));
  const dialog = await findDialog();
  await fill({ Name: "Quay" }, dialog);
  stageTable(world).change("71", { name: "Pier", capacity: 1200, version: 2 });
  await press("Save", dialog);
  await within(dialog).findByRole("alert");
  // The form claims the failure and shows it as an alert, so no conflict dialog opens beside it.
  expect(screen.getAllByRole("dialog")).toHaveLength(1);
  await press("Keep my changes", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(stageTable(world).find("71")).toMatchObject({ name: "Quay", capacity: 1200 });
});
