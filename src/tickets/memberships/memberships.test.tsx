/*
 * Runs the membership screens against a local API whose records live in a `World`. The tests act
 * through the page as a user would, and play a colleague by changing the world's records directly
 * between two steps. Results are read from the screen, from the stored records or from both. The
 * order of steps matters: a colleague's change has to come after the screen has loaded the old
 * state and before the save that should meet it. The selectors are checked before and after a
 * screen has filled the query cache.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { memberships, visits } from "../../../local-api/tickets/passes/memberships.ts";
import { World } from "../../../local-api/world.ts";
import * as selectors from "./membership-selectors";

// Goes through both kinds of row dialog and then saves the whole form, as the rows reach the API
// just with the membership itself.
test("a new membership gets its tickets and its numbered items from their dialogs", async () => {
  const { world, user } = await openScreen("/event/104/membership/new");
  await screen.findByRole("button", { name: "Add Ticket Type" });
  await fill({ Name: "Potters", "Face Value": "30" });
  await press("Add Ticket Type");
  // The dialog is passed along because the form behind it has a Save button too.
  await press("Save", await findDialog());
  // A new ticket row starts with an empty type and a null count, hence one message for each of the
  // two fields.
  expect(await screen.findAllByText("Required")).toHaveLength(2);
  await choose(/^Ticket type/i, "Pottery Wheel", await findDialog());
  await fill({ Quantity: "2" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByRole("cell", { name: "Pottery Wheel" });
  // Two items are needed, so that removing the first shows whether the second is numbered anew.
  for (const name of ["Clay", "Glaze"]) {
    await press("Add Additional Item");
    await fill({ Name: name }, await findDialog());
    await choose("Type", "Physical item", await findDialog());
    await press("Save", await findDialog());
    await screen.findByText(name);
  }
  await press(/actions.*Clay|Clay.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: "Remove" }));
  await press("Save");

  await screen.findByRole("link", { name: "Potters" });
  // The 30 that was typed is stored as 3000 minor units. Glaze was second when it was added and
  // has `sortOrder` 1 once Clay is gone.
  expect(memberships(world).all().at(-1)).toMatchObject({
    faceValue: 3000,
    base: [{ ticketTypeGroupId: "300", count: 2 }],
    additionalItems: [{ name: "Glaze", type: "physical-item", sortOrder: 1 }],
  });
});

test("an item is changed where it stands by now, once a colleague has removed the one before it", async () => {
  const world = new World();
  // Numbers the items by their place, as the form does.
  const itemsOf = (...names: string[]) =>
    names.map((name, place) => ({ name, type: "physical-item", quantity: 1, sortOrder: place + 1 }));
  memberships(world).change("1", { additionalItems: itemsOf("Tea", "Cake", "Badge") });
  const { user } = await openScreen("/event/101/membership/1/edit", { world });
  await press(/actions.*Cake/i);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  await fill({ Name: "Scone" }, await findDialog());
  // Cake moves from index 1 to index 0 while its dialog is open.
  memberships(world).change("1", { additionalItems: itemsOf("Cake", "Badge"), version: 2 });
  await act(() => queryClient.invalidateQueries());
  // Saving has to wait until the form shows the colleague's list, or the row would be put into the
  // old one and the move would go untested.
  await waitFor(() => expect(screen.queryByText("Tea")).toBeNull());

  // Badge now stands at the index that Cake had on opening. Its presence beside Scone, with Cake
  // gone, shows that the right row was replaced.
  await press("Save", await findDialog());
  await screen.findByText("Scone");
  screen.getByText("Badge");
  expect(screen.queryByText("Cake")).toBeNull();
});

/**
 * Brings the form to the message about someone else's save. The form is loaded and edited before
 * the record changes, so it still holds the earlier version when it saves. Callers read `plan`
 * after later saves, so they count on it being the stored record and not a copy.
 */
async function saveOverAColleague() {
  const opened = await openScreen("/event/101/membership/1/edit");
  await screen.findByDisplayValue("Friend of the Lantern");
  await fill({ Name: "Mine" });
  const theirs = { name: "Theirs", description: "Now with tea", faceValue: 5000, version: 2 };
  const plan = memberships(opened.world).change("1", theirs);
  await press("Save");
  await screen.findByText(/^Someone else saved this membership/);
  return { ...opened, plan };
}

test("kept changes go over a colleague's with the next save, even after a failed load", async () => {
  const { plan, failNext } = await saveOverAColleague();
  // The first press has to use up both failures, since the second one is expected to load the
  // latest version.
  failNext("GET /api/event/101/memberships/1", { status: 500, times: 2 });
  await press("Keep my changes");
  await screen.findByText(/^We could not load the latest version/);
  await press("Keep my changes");
  await screen.findByText(/^Your changes are still here/);
  // Keeping the changes alters the form alone; nothing is stored until the next save.
  expect(plan.name).toBe("Theirs");
  // The price that the user first saw.
  await fill({ "Face Value": "45" });
  // 45 equals the value the form first opened with. It is saved because it differs from the
  // colleague's 5000, which shows that changes are now measured against the newer version.
  await press("Save");
  await screen.findByRole("link", { name: "Mine" });
  expect(plan).toMatchObject({ description: "Now with tea", faceValue: 4500 });
});

test("kept changes stay the user's after a reload, also once a third person has saved", async () => {
  const { plan, world } = await saveOverAColleague();
  await press("Keep my changes");
  await screen.findByText(/^Your changes are still here/);
  await fill({ "Face Value": "45" });
  // The storage is copied at this point, and `before` puts the entries back for the second screen,
  // which then starts as a reloaded tab would.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen("/event/101/membership/1/edit", { world, before });
  await screen.findByDisplayValue("Mine");
  // Changes a field that neither the user nor the first colleague has touched, so that its origin
  // can be told in the final check.
  memberships(world).change("1", { duration: 6, version: 3 });
  await press("Save");
  await press("Keep my changes");
  await screen.findByText(/^Your changes are still here/);
  await press("Save");
  await screen.findByRole("link", { name: "Mine" });
  // Each value has another source: the description is the first colleague's, the face value the
  // user's and the duration the third person's.
  expect(plan).toMatchObject({ description: "Now with tea", faceValue: 4500, duration: 6 });
});

test("a reload shows the colleague's version, and one that is deleted meanwhile leads back", async () => {
  const { world } = await saveOverAColleague();
  await press("Reload membership");
  await screen.findByDisplayValue("Theirs");
  await fill({ Name: "Mine again" });
  // The record disappears after the form has been edited again, so the save finds nothing to
  // update. The page then offers a way back and still shows what was typed.
  memberships(world).remove("1");
  await press("Save");
  await screen.findByRole("link", { name: "Go to the Membership page" });
  screen.getByDisplayValue("Mine again");
});

test("a visit takes only what the earlier ones have left, and the usage is exported", async () => {
  const { user, world } = await openScreen("/event/104/membership?tab=usage");
  // Opens the dialog for the first member in the table each time, so that the later visits draw on
  // what the first one took.
  const recordVisit = async () => {
    await user.click((await screen.findAllByRole("button", { name: "Record a Visit" }))[0]!);
    return findDialog();
  };
  let dialog = await recordVisit();
  await user.click(within(dialog).getByLabelText("Pottery Wheel 1"));
  await fill({ Apron: "1" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Successfully created!");

  dialog = await recordVisit();
  // The total counts what is still offered, not what the member once had: of 4 tickets one went
  // with the first visit, which leaves 3. The single apron is gone as well, so 1 - 1 leaves 0.
  within(dialog).getByText("0 tickets are checked out of 3");
  within(dialog).getByText("0 left to collect");
  await press("Cancel", dialog);

  // A colleague has taken the apron back.
  const [visit] = visits(world).all(({ eventId }) => eventId === "104");
  // Empties the items but keeps the visit's ticket, so just the apron comes back.
  visits(world).change(visit!.id, { collected: {} });
  dialog = await recordVisit();
  // Waits for the text, as the dialog opens with the rows at hand and shows the returned apron
  // once the refetch is done.
  await within(dialog).findByText("1 left to collect");
  await press("Cancel", dialog);

  await press("Export membership usage");
  await screen.findByText("We are preparing your file.");
  // Moves the local API's clock on, so that the test doesn't have to sit through the preparation.
  world.clock.advance(2000);
  await screen.findByText("Your file is ready.");
});

test("a visit that was recorded by mistake is taken back", async () => {
  await openScreen("/event/101/membership?tab=usage");
  const row = await rowOf("ravi.plaster104@post.example");
  await press("Expand", row);
  await press("Update Visit");
  // Clearing both fields leaves `collected` empty, and the visit holds no tickets. Once it counts
  // as updated, `standingVisits` drops it and the member has no visits to list.
  await fill({ "Tote bag": "", "Interval drink": "" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("No visits yet");
});

test("what a colleague hands out at the same visit stays handed out", async () => {
  const { world } = await openScreen("/event/101/membership?tab=usage");
  await press("Expand", await rowOf("ravi.plaster104@post.example"));
  await press("Update Visit");
  await fill({ "Interval drink": "3" }, await findDialog());
  // Comes after the form is filled in and before it is saved, so the dialog knows nothing of item
  // 3.
  visits(world).change("1", { collected: { 1: 1, 2: 2, 3: 1 } });
  await press("Save", await findDialog());
  await screen.findByText(/3 × Interval drink/);
  // The user's 3 for item 2 is laid over the colleague's 2, while item 3, which the user didn't
  // touch, keeps its 1.
  expect(visits(world).find("1")?.collected).toEqual({ 1: 1, 2: 3, 3: 1 });
});

test("a ticket that a colleague checks in meanwhile can be unticked for another one", async () => {
  const { user, world } = await openScreen("/event/104/membership?tab=usage");
  await user.click((await screen.findAllByRole("button", { name: "Record a Visit" }))[0]!);
  const dialog = await findDialog();
  const tick = (name: string) => user.click(within(dialog).getByLabelText(name));
  await tick("Pottery Wheel 1");
  const createdAt = world.now().toISOString();
  // Another visit takes the ticket that is ticked in the open dialog, and the item that the next
  // check looks for.
  visits(world).add({ id: "9", eventId: "104", memberId: "8", createdAt, ticketIds: ["1"], collected: { 1: 1 } });
  await press("Save", dialog);
  // The save is refused and the dialog stays open; this text shows that the member was loaded
  // again with the colleague's visit.
  await screen.findByText("0 left to collect");
  // The ticket is no longer left, yet it is still offered because it is ticked. Without that it
  // would stay among the values with no box to untick.
  await tick("Pottery Wheel 1");
  await tick("Pottery Wheel 2");
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});

test("the last visit that was added and the last that was changed are told apart, once they are loaded", async () => {
  const { selectMemberships, selectMembershipList, selectVisitAdded, selectVisitUpdated } = selectors;
  // Has to run before a screen opens, while the cache holds nothing for this event.
  expect([selectMemberships("101"), selectMembershipList("101"), selectVisitAdded()]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  const api = signIn();
  const path = "event/101/membership-holders/5/visits";
  // Gives the new visit a later creation time than visit 1, which the selector's sorting depends
  // on.
  api.world.clock.advance(1000);
  // An empty visit stands as long as it hasn't been updated, so it can be the last one added.
  const added = (await api.post(path, {})).data;
  // Updating the older visit makes it the last changed one, so the two selectors must give
  // different answers.
  await api.patch(`${path}/1`, { collected: { 1: 1 } });
  // `selectMembershipList` reads active queries, so the usage tab has to be on screen for it to
  // find the members.
  await openScreen("/event/101/membership?tab=usage", { world: api.world });
  await screen.findAllByRole("button", { name: "Record a Visit" });
  const member = selectMembershipList("101")?.find(({ id }) => id === "5");
  expect([selectVisitAdded(member)?.id, selectVisitUpdated(member)?.id]).toEqual([added.id, "1"]);
});

test("whoever records a visit is told that the membership has expired", async () => {
  const { world } = signIn();
  // A negative duration puts the end of the membership in the past without moving the clock.
  memberships(world).change("2", { duration: -1 });
  const { user } = await openScreen("/event/104/membership?tab=usage", { world });
  await user.click((await screen.findAllByRole("button", { name: "Record a Visit" }))[0]!);
  await screen.findByText(/^This membership expired on /);
});
