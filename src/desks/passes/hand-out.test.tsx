/*
 * Plays a day at the hand-out desk through the rendered screen, against a local server whose world
 * the tests can read and change directly. A scan is typed text followed by Enter; the lookup
 * answers with a card, and its buttons write hand-overs that are then checked on the screen or in
 * the world. Changes made straight in the world stand for a colleague's work elsewhere, which the
 * open screen hasn't heard of yet. The awaited texts keep the steps in order: each shows that an
 * answer has arrived before the next step builds on it.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeAll, expect, test, vi } from "vitest";
import { fill, findDialog, loseConnection, openScreen, press } from "@/test/screen";
import { deskLinks } from "../../../local-api/desks/desks.ts";
import { handOvers } from "../../../local-api/desks/hand-overs.ts";
import { holderOf } from "../../../local-api/desks/pass-card.ts";
import { foodNeedsOf, recordFoodNeeds } from "../../../local-api/people/food-needs.ts";
import { passes } from "../../../local-api/people/passes.ts";
import { links, stopLink } from "../../../local-api/portals/links.ts";
import { World } from "../../../local-api/world.ts";

// Files of one worker share the browser's databases.
beforeAll(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

const field = () => screen.findByLabelText("Scan a code or enter a name");
/** As a handheld scanner does it. */
const scan = async (text: string) => userEvent.type(await field(), `${text}{Enter}`, { delay: null });
/**
 * Waits for the lookup's answer, and fails if two cards carry the same name.
 */
const card = (name: string) => screen.findByRole("article", { name });

test("passes are handed to their holders, to colleagues, and with a reason where something is missing", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  await scan("PASS-101-31");
  await screen.findByText("Give Ada Birch their pass.");
  await press("Hand over", await card("Ada Birch"));
  await screen.findByText("Ada Birch has their pass.");

  await scan("PASS-101-32");
  const ben = await card("Ben Carver");
  await press("Someone else", ben);
  // Scanned by habit, the badge of whoever collects it isn't their name, and the name typed next takes its place.
  await userEvent.keyboard("PASS-101-31{Enter}Duncan Rhee");
  // Still Ada's alone: the Enter at the end of the scanned badge must not have handed over Ben's
  // pass.
  expect(handOvers(world).all()).toHaveLength(1);
  await press("Hand over", ben);
  await screen.findByText("Duncan Rhee has taken the pass for Ben Carver.");
  await press("Undo hand-over", ben);
  await fill({ Reason: "Wrong person" }, await findDialog());
  await press("Undo", await findDialog());
  await screen.findByText("Give Ben Carver their pass.");

  // Part of a name is enough here, because Enter picks a lone match even when it isn't exact.
  await scan("ellie");
  const ellie = await card("Ellie Marsden");
  await within(ellie).findByText("No safety induction yet");
  // A missing induction isn't among the blockers that stop a hand-over, so a reason gets past it.
  await fill({ "Why are you handing it over anyway?": "Induction at six" }, ellie);
  await press("Hand over", ellie);
  await screen.findByText("Ellie Marsden has their pass.");
  // The array has to match in length and order, so an undone hand-over must stay on record with
  // its reason instead of vanishing.
  expect(handOvers(world).all()).toMatchObject([
    { passId: "31", by: "Stage door", collectedBy: null, overrideReason: null },
    { passId: "32", collectedBy: "Duncan Rhee", undone: { reason: "Wrong person" } },
    { passId: "51", overrideReason: "Induction at six" },
  ]);

  // The same world is passed on, so the management table reads what the desk has just written.
  await openScreen("/event/101/management/accreditation", { world });
  await within(await screen.findByRole("row", { name: /Ada Birch/ })).findByText("Handed over");
  // Undoing put Ben's pass back to issued. No waiting is needed, as Ada's row shows that the table
  // has loaded.
  within(screen.getByRole("row", { name: /Ben Carver/ })).getByText("Issued");
});

test("while the next pass is looked for, nothing is left of the one before", async () => {
  const { hold } = await openScreen("/desk/demo", { as: "visitor" });
  await scan("PASS-101-32");
  await press("Hand over", await card("Ben Carver"));
  await screen.findByText("Ben Carver has their pass.");
  // Keeps back the answer to this one search until `release` is called; otherwise the state in
  // between could pass too quickly to be checked.
  const release = hold("search=PASS-101-31");
  await scan("PASS-101-31");
  await screen.findByText("Searching…");
  // Looks at the whole page, so card, verdict and messages must all have let go of the name.
  expect(document.body.textContent).not.toContain("Ben Carver");
  release();
  await screen.findByText("Give Ada Birch their pass.");
});

test("whoever leaves the desk is asked while something waits for the connection", async () => {
  const { world, user } = await openScreen("/event/101/management/accreditation?desk=hand-out");
  // The screen has to be loaded before the connection goes, or there would be no field to scan
  // into.
  await field();
  loseConnection();
  await scan("PASS-101-31");
  await screen.findByText("Code PASS-101-31 saved for later");
  await screen.findByText("Waiting to send 1");
  // Several links can bear this name, and the last one is followed. It is looked up at each call
  // because the page changes between the two attempts to leave.
  const leave = () => user.click(screen.getAllByRole("link", { name: "Accreditation" }).at(-1)!);
  await leave();
  const dialog = await screen.findByRole("dialog", { name: "Waiting to send 1" });
  within(dialog).getByText(/Keep this page open until everything is sent/);
  await press("Stay", dialog);
  loseConnection(false);
  await screen.findByText("All sent: 1. Nothing is waiting.");
  // The code was saved without its card ever being seen, and still became a hand-over of pass 31.
  expect(passes(world).find("31")?.handed_over_at).toBeTruthy();
  // With nothing left to send, the same link now leads straight to the table.
  await leave();
  await screen.findByRole("table");
});

test("who isn't found is found once a colleague has added them", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  await scan("wanda");
  await screen.findByText("Nobody matches");
  // Changes the name behind the screen's back, after "wanda" has already been answered with no
  // match.
  passes(world).find("31")!.person_name = "Wanda Worker";
  // Types nothing but Enter: "wanda" still stands in the field, since a search without a match
  // doesn't empty it, and has to be looked up afresh.
  await scan("");
  await card("Wanda Worker");
});

test("a photo taken at the desk needs no reason, and a pass that a colleague has just changed isn't handed over unseen", async () => {
  const { world, user } = await openScreen("/event/101/management/accreditation?desk=hand-out");
  await scan("PASS-101-1");
  const aidan = await card("Aidan Byrne");
  await within(aidan).findByLabelText("Why are you handing it over anyway?");
  const takePhoto = await within(aidan).findByRole("button", { name: "Take a photo" });
  // The file input is the element right after the button. The file goes straight to it, as a test
  // can't use the system's file picker.
  await user.upload(
    takePhoto.nextElementSibling as HTMLInputElement,
    new File(["…"], "aidan.png", { type: "image/png" }),
  );
  await waitFor(() => expect(within(aidan).queryByText("No photo for the pass")).toBeNull());
  // The photo was all that needed a reason, so the field for it goes too.
  expect(within(aidan).queryByLabelText("Why are you handing it over anyway?")).toBeNull();

  await press("Someone else", aidan);
  await fill({ "Name of the person collecting": "Femi Grant" }, aidan);
  // A higher version makes the card on the screen outdated, so the next hand-over is refused and
  // brings the current pass.
  passes(world).find("1")!.version += 1;
  await press("Hand over", aidan);
  await screen.findByText("Someone else just changed this pass. The card now shows it as it is.");
  // Nothing is filled in again: the collector's name has to survive the refusal.
  await press("Hand over", aidan);
  await screen.findByText("Femi Grant has taken the pass for Aidan Byrne.");
});

test("an allergy that the team has noted shows also before the person has answered", async () => {
  const world = new World();
  const ada = holderOf(passes(world).find("31")!);
  recordFoodNeeds(world, "101", ada, { note: "Nut allergy" });
  // For such a holder `hasSaidNeeds` is false in spite of the note, and the note has to show all
  // the same.
  foodNeedsOf(world, ada)!.answered = false;
  await openScreen("/desk/demo", { as: "visitor", world });
  await scan("PASS-101-31");
  await within(await card("Ada Birch")).findByText("Food note: Nut allergy");
});

// Without a note, all three needs are spelled out. "No coriander" takes the place of the vague
// "Other food need", while the last note already names both needs, whatever its capitals and
// hyphens, so nothing is put in twice.
test.each([
  [null, "Nut allergy, Gluten free, Other food need"],
  ["No coriander", "Nut allergy, Gluten free, No coriander"],
  ["Gluten-free, NUT ALLERGY: carries a pen", "Gluten-free, NUT ALLERGY: carries a pen"],
])("adding to food needs whose note is %j keeps them all", async (note, shown) => {
  const world = new World();
  const ada = holderOf(passes(world).find("31")!);
  recordFoodNeeds(world, "101", ada, { note: "Nut allergy" });
  // Sets needs and note directly on the entry that the line before has made sure exists.
  Object.assign(foodNeedsOf(world, ada)!, { needs: ["nut_allergy", "gluten_free", "other"], note });
  await openScreen("/desk/demo", { as: "visitor", world });
  await scan("PASS-101-31");
  await press("Change food needs", await card("Ada Birch"));
  await within(await findDialog()).findByDisplayValue(shown);
});

test("what a colleague has just noted of somebody's food isn't overwritten unseen", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  const ada = holderOf(passes(world).find("31")!);
  await scan("PASS-101-31");
  await press("Record food needs", await card("Ada Birch"));
  const dialog = await findDialog();
  await fill({ "What should the kitchen know?": "Vegan" }, dialog);
  // Recorded while the dialog is open, so what the dialog started from is now out of date.
  recordFoodNeeds(world, "101", ada, { note: "Nut allergy" });
  // Pressing Save again must not count as consent: the second refusal has to hold like the first,
  // until the colleague's note is knowingly replaced.
  for (const _ of ["once", "and again"]) {
    await press("Save", dialog);
    await within(dialog).findByRole("button", { name: "Keep my changes" });
  }
  expect(foodNeedsOf(world, ada)).toMatchObject({ note: "Nut allergy" });
  await press("Keep my changes", dialog);
  await screen.findByText("Ada Birch's food needs are saved.");
  expect(foodNeedsOf(world, ada)).toMatchObject({ note: "Vegan" });
});

test("a link that may not go past a refusal asks for a supervisor, not for a reason", async () => {
  const world = new World();
  // Has to happen before the screen opens, so that the desk starts with the restricted link.
  for (const desk of deskLinks(world).all()) desk.can_override = false;
  await openScreen("/desk/demo", { as: "visitor", world });
  await scan("ellie");
  const ellie = await card("Ellie Marsden");
  await within(ellie).findByText("This link cannot go past a refusal. Ask a supervisor.");
  expect(within(ellie).queryByRole("button", { name: "Hand over" })).toBeNull();
});

test("one person collects for their group, whose list nobody else's verdict stands under", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  await scan("PASS-101-31");
  await card("Ada Birch");
  // No Enter this time: the search runs after a pause in typing. Two characters are enough to hide
  // Ada's card, which is why the next check needn't wait.
  await userEvent.type(await field(), "quayside");
  expect(screen.queryByText("Give Ada Birch their pass.")).toBeNull();
  expect(await screen.findAllByText("Not issued yet")).toHaveLength(2);
  for (const name of ["Cleo Dunn", "Dev Ellery"])
    await userEvent.click(await screen.findByLabelText(`Hand over ${name}'s pass with the group`));
  await fill({ "Who is collecting for the group?": "Duncan Rhee" });
  await press("Hand over 2 passes");
  await screen.findByText("Duncan Rhee has taken 2 passes");
  // Ada's pass was looked at but not handed over, so the group's two are the whole record.
  expect(handOvers(world).all()).toMatchObject([{ passId: "33" }, { passId: "34" }]);
});

test("without a connection scans are kept and sent later; one that is taken back isn't", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  await scan("PASS-101-35");
  // The card must have arrived before the connection is lost; its hand-over can then be queued
  // from what is on the screen.
  await card("Esme Frost");
  loseConnection();
  await press("Hand over", await card("Esme Frost"));
  await screen.findByText("Esme Frost is sent when the connection is back.");
  // The space marks this as a name, which can't be looked up now, so the desk asks for the code
  // and queues nothing.
  await scan("Femi Grant");
  await screen.findByText("Scan the code instead");
  // A single word can't be told from a code, so it is queued, with a hint and a way to take it
  // back.
  await scan("Byrne");
  await screen.findByText(/^If this is a name, take it back and scan the code instead./);
  await press("Take this back");
  await scan("PASS-101-36");
  await screen.findByText("Code PASS-101-36 saved for later");
  expect(screen.queryByText(/If this is a name/)).toBeNull();
  // A repeated scan must not wait twice: 35, 36 and 37 make the three counted below.
  await scan("PASS-101-36");
  await scan("PASS-101-37");
  await screen.findByText("Code PASS-101-37 saved for later");
  await screen.findByText("Waiting to send 3");
  // Takes back the latest, 37, which leaves 35 and 36 to be sent.
  await press("Take this back");
  await screen.findByText("Waiting to send 2");
  loseConnection(false);
  await screen.findByText("All sent: 2. Nothing is waiting.");
  expect(handOvers(world).all()).toMatchObject([{ passId: "35" }, { passId: "36" }]);
});

test("a scan is taken wherever the focus is and replaces the last code, and what the server may have recorded can't be taken back", async () => {
  const { failNext } = await openScreen("/desk/demo", { as: "visitor" });
  // Matches nothing, so the code stays in the field. The next scan has to replace it rather than
  // be added to its end.
  await scan("PASS-101-999");
  await screen.findByText("Nobody matches");
  await userEvent.keyboard("PASS-101-31{Enter}");
  // Moves the focus off the search field, so the next scan starts from a button on the card.
  await press("The pass holder", await card("Ada Birch"));
  await userEvent.keyboard("PASS-101-32{Enter}");
  // The server carries out the action but its answer is lost, so the desk can't know whether the
  // hand-over was recorded.
  failNext("/actions", { status: 0, isCarriedOut: true });
  await press("Hand over", await card("Ben Carver"));
  await screen.findByText("Ben Carver is sent when the connection is back.");
  expect(screen.queryByRole("button", { name: "Take this back" })).toBeNull();
});

test("a stopped link names what it can't send any more", async () => {
  const { world } = await openScreen("/desk/demo", { as: "visitor" });
  await field();
  loseConnection();
  await scan("PASS-101-38");
  await screen.findByText("Code PASS-101-38 saved for later");
  // Stopped while the code is still waiting, so sending fails for good once the connection is
  // back.
  stopLink(world, links(world).find("desk/demo")!);
  loseConnection(false);
  await screen.findByRole("heading", { name: "This link was stopped" });
  await screen.findByText("Hand-over for PASS-101-38");
  await press("Dismiss PASS-101-38");
  await waitFor(() => expect(screen.queryByText("Hand-over for PASS-101-38")).toBeNull());
});
