/*
 * Plays through the rota's screens as a user does and checks both what they show and what the
 * local API's world holds. A test either prepares a world and opens the screen on it, or takes the
 * one that openScreen returns. Colleagues act through a second sign-in on the same world, often
 * followed by an invalidation of the queries, so that the screen loads their change. The tests
 * lean on the ids, names and counts that a new world starts with.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { changeLanguage } from "@/i18n/config";
import { queryClient } from "@/kernel/cache/query-client";
import { shiftClock } from "@/kernel/format/wall-clock";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { staffRequirements } from "../../../local-api/artists/requests/staff-documents.ts";
import { DAY, MINUTE } from "../../../local-api/clock.ts";
import { crew } from "../../../local-api/people/crew.ts";
import { availability, shiftOffers } from "../../../local-api/people/offers.ts";
import { acceptOffer, clockOf, declineOffer, putOnShift } from "../../../local-api/people/rota/staffing.ts";
import { organisations } from "../../../local-api/people/organisations.ts";
import { namedIn } from "../../../local-api/people/passes.ts";
import { personOf } from "../../../local-api/people/person.ts";
import { isHeld, shiftPlaces } from "../../../local-api/people/shift-places.ts";
import { shifts } from "../../../local-api/people/shifts.ts";
import { volunteers } from "../../../local-api/people/volunteers.ts";
import { USERS } from "../../../local-api/seed.ts";
import { gateMovements } from "../../../local-api/site/gate-movements.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { fromApiTime, toIso } from "../../../local-api/times.ts";
import { amend, enter } from "../../../local-api/workspace/collection.ts";
import { World } from "../../../local-api/world.ts";

const ROTA = "/event/101/management/shifts";
/**
 * A number, as places refer to their shift by number; most lookups of the shift itself turn it
 * into text.
 */
const STEWARDS = 4;
/**
 * Looks the places up anew on each call, so calls before and after a step can be compared. Places
 * that were taken off the shift don't count.
 */
const heldOn = (world: World, shift: number) =>
  shiftPlaces(world).all((place) => place.shift_id === shift && isHeld(place));

test("somebody without a certificate is put on a shift only with a reason, which the team sees there", async () => {
  const { world, user } = await openScreen(`${ROTA}?shift=${STEWARDS}`);
  await press("Add people");
  await user.click(await screen.findByRole("checkbox", { name: /Ellie Marsden/ }));
  await press("Add 1 person");
  await screen.findByText("1 person lacks a document for this shift");
  const question = await findDialog();
  within(question).getByText("Steward's licence (Missing)");
  // Spaces alone are no reason: the button has to stay disabled.
  await fill({ "Reason for adding them anyway": "   " }, question);
  expect(within(question).getByRole<HTMLButtonElement>("button", { name: "Add anyway" }).disabled).toBe(true);
  // Still the two from before, so the first press only raised the question and added nobody.
  expect(heldOn(world, STEWARDS)).toHaveLength(2);
  await fill({ "Reason for adding them anyway": "The licence is in the post" }, question);
  await press("Add anyway", question);
  await screen.findByText("Lacks a document: The licence is in the post");
  expect(heldOn(world, STEWARDS)).toHaveLength(3);
});

test("a postponed event's first shift is on its new day, though buyers may not know that yet", async () => {
  const world = new World();
  // The new day is hidden from buyers, but the form for a new shift has to start on it all the
  // same.
  const to = { flagPostponed: true, postponedStart: "2027-03-12 20:00:00", flagPostponedDateHidden: true };
  world.events.change("102", to);
  await openScreen("/event/102/management/shifts", { world });
  await press("Add shift");
  expect(within(await findDialog()).getByLabelText<HTMLInputElement>(/^Day/).value).toBe("12 Mar 2027");
});

test("whoever puts people on a shift reads what these said about their days", async () => {
  const world = new World();
  // The day is taken from the shift itself, so that the answer concerns it. It has a start and no
  // end, which is why the label below reads "18:00–" with nothing after the dash.
  const days = [{ day: shifts(world).find(String(STEWARDS))!.starts_at.slice(0, 10), can_work: true, from: "18:00" }];
  const ellie = { eventId: "101", person_kind: "volunteer" as const, person_id: 1 };
  enter(world, "availability", availability, { ...ellie, days, note: "My brother comes along" });
  await openScreen(`${ROTA}?shift=${STEWARDS}`, { world });
  await press("Add people");
  await screen.findByRole("checkbox", { name: /Ellie Marsden.*They said: "18:00– · My brother comes along"/ });
});

test("whoever puts somebody on a shift reads first that a colleague has just put them on another", async () => {
  const { world, user } = await openScreen(`${ROTA}?shift=5`);
  await press("Add people");
  // Chosen while still free, so that the choice is older than the colleague's change.
  await user.click(await screen.findByRole("checkbox", { name: /^Rosa Lindgren.*Has time/ }));
  const { id } = crew(world).all(({ name }) => name === "Rosa Lindgren")[0]!;
  const people = [{ person_kind: "crew", person_id: Number(id) }];
  await signIn(USERS.admin, world).post("event/101/shifts/3/places", { people });
  // Brings the colleague's change to the screen while the choice in the dialog stays.
  await queryClient.invalidateQueries();
  await press("Add 1 person");
  // The first press after the change adds nobody and shows the warning in two places.
  await waitFor(() => expect(screen.getAllByText("Rosa Lindgren is on another shift at this time.")).toHaveLength(2));
  expect(heldOn(world, 5)).toHaveLength(1);
  // Once the warning has been read, the same button goes through with it.
  await press("Add 1 person");
  await waitFor(() => expect(heldOn(world, 5)).toHaveLength(2));
});

test("whoever fills a shift reads first that a colleague has given its places to others, or has cancelled it", async () => {
  const { world, user } = await openScreen(`${ROTA}?shift=1`);
  const colleague = signIn(USERS.admin, world);
  await press("Add people");
  // One after the other, as each click has to be finished before the next.
  for (const name of [/^Aidan Byrne/, /^Rosa Lindgren/])
    await user.click(await screen.findByRole("checkbox", { name }));
  const people = [{ person_kind: "crew", person_id: 3 }];
  // Takes a place after both people were picked, so the press below asks for more than is left.
  await colleague.post("event/101/shifts/1/places", { people });
  await queryClient.invalidateQueries();
  await press("Add 2 people");
  await screen.findByText(/^Someone else just changed this/);
  // The two who were picked aren't among the three: the refused request adds neither of them.
  expect(heldOn(world, 1)).toHaveLength(3);
  await colleague.post("event/101/shifts/1/cancel");
  await queryClient.invalidateQueries();
  // Once the shift is cancelled, the button to add people has to go, so the check waits for the
  // new state to arrive.
  await waitFor(() => expect(screen.queryByRole("button", { name: /^Add \d/ })).toBeNull());
});

test("whoever cancels a shift reads first that a colleague has just put somebody on it", async () => {
  const { world } = await openScreen(`${ROTA}?shift=5`);
  // Opens the menu and returns the question without answering it. It is used twice, because the
  // refused attempt needs a fresh question afterwards.
  const cancel = async () => {
    await press(/^More actions: Cloakroom/);
    (await screen.findByRole("menuitem", { name: "Cancel shift" })).click();
    return screen.findByRole("dialog", { name: "Cancel this shift?" });
  };
  const question = await cancel();
  const people = [{ person_kind: "volunteer", person_id: 1 }];
  // Happens while the question is open, and the queries aren't invalidated by the test, so the
  // answer below rests on the state before it.
  await signIn(USERS.admin, world).post("event/101/shifts/5/places", { people });
  await press("Cancel shift", question);
  await screen.findByText(/^Someone else just changed this/);
  // The refused attempt must leave the shift as it was; only the second question cancels it.
  expect(shifts(world).find("5")?.cancelled).toBe(false);
  await press("Cancel shift", await cancel());
  await waitFor(() => expect(shifts(world).find("5")?.cancelled).toBe(true));
  await press(/^More actions: Cloakroom/);
  (await screen.findByRole("menuitem", { name: "Put back on the rota" })).click();
  // Putting the shift back reminds the user to send the shifts again.
  await screen.findByText("Send everyone their shifts again.");
});

test("whoever moves or cancels an outside firm's shift, or gives it to another, is told to let the firm know", async () => {
  const world = new World();
  const firm = organisations(world).all(({ eventId }) => eventId === "101")[0]!;
  // Copies the hours and the rest of an existing shift, but needs six people, so that the number
  // can be lowered further down.
  const { headcount_needed, ...times } = { ...shifts(world).find("5")!, headcount_needed: 6 };
  // With its own role and no zone, the shift goes by "Guard" alone, which the names of the menu
  // and its button rely on.
  const guards = { ...times, headcount_needed, role: "Guard", zone: null, organisation_id: Number(firm.id) };
  const { id } = enter(world, "shift", shifts, guards);
  const { user } = await openScreen(`${ROTA}?shift=${id}`, { world });
  const told = `Let ${firm.name} know, too.`;
  await press("More actions: Guard");
  await user.click(await screen.findByRole("menuitem", { name: "Cancel shift" }));
  const question = await screen.findByRole("dialog", { name: "Cancel this shift?" });
  within(question).getByText(new RegExp(told));
  // Leaves the shift uncancelled, so that the same one can be edited next.
  await press("Keep shift", question);
  await press("Edit", await findDialog());
  const form = await findDialog();
  // An unchanged form has nothing to tell the firm.
  expect(within(form).queryByText(told)).toBeNull();
  await fill({ Zone: "North gate" }, form);
  await within(form).findByText(told);
  // An emptied zone equals the missing one that was saved, so the hint goes again. The form is
  // compared with the saved shift and not merely marked as touched.
  await fill({ Zone: "" }, form);
  expect(within(form).queryByText(told)).toBeNull();
  await fill({ "People needed": "2" }, form);
  await within(form).findByText(told);
  // Back at the saved number, the hint goes, so what follows shows it for the change of firm
  // alone.
  await fill({ "People needed": "6" }, form);
  expect(within(form).queryByText(told)).toBeNull();
  // Taking the firm off has to name it still, although the form no longer has it chosen.
  await choose("Supplied by", "None");
  await within(form).findByText(told);
});

test("whoever deletes the only shift of a day can still tell its people", async () => {
  await openScreen(`${ROTA}?shift=1`);
  await press("More actions: Stagehand · Yard gate");
  (await screen.findByRole("menuitem", { name: "Delete shift" })).click();
  await press("Delete shift", await screen.findByRole("dialog", { name: "Delete this shift?" }));
  // Waits until no dialog is left, as the button to send is on the page behind them.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await press("Send everyone their shifts");
  // The deleted shift was the day's only one, yet its two people still have to be counted.
  await screen.findByText("2 people each get an email with their own shifts.");
});

test("a refused change of a place shows the old state again", async () => {
  const { failNext, user } = await openScreen(`${ROTA}?shift=${STEWARDS}`);
  await press(/More actions: Sofia Reyes/);
  // Set once the screen has loaded, so that it meets the change of the place and nothing before
  // it.
  failNext("PATCH /api/event/101/shifts/places", { status: 403 });
  await user.click(await screen.findByText("Mark as not arrived"));
  await screen.findByText("Only the event's owners, admins and producers can change this.");
  // The new state may be on screen before the refusal comes, so the check waits for it to go.
  await waitFor(() => expect(within(document.body).queryByText("Didn't arrive")).toBeNull());
});

test("whoever was taken off a shift can be put back on it, but not once they have lost their pass", async () => {
  const world = new World();
  const [comes, gone] = namedIn(world, "2");
  // Two volunteers and two holders of passes, so that each kind has one who may come back and one
  // who may not.
  const people = [
    ...[1, 2].map((person_id) => ({ person_kind: "volunteer" as const, person_id })),
    ...[comes, gone].map((pass) => ({ person_kind: "pass" as const, person_id: Number(pass!.id) })),
  ];
  // Each place is a copy of an existing one with another person, shift and status, which fills in
  // the fields that don't matter here.
  for (const person of people)
    shiftPlaces(world).create({
      ...shiftPlaces(world).all()[0]!,
      ...person,
      shift_id: STEWARDS,
      status: "removed",
    });
  // From here on, the first volunteer and the second pass no longer let anybody in, while the
  // other two are unchanged.
  amend(world, "volunteer", volunteers(world).find("1")!, { status: "declined" });
  amend(world, "pass", gone!, { status: "revoked" });
  const { user } = await openScreen(`${ROTA}?shift=${STEWARDS}`, { world });
  // The second press on the same button closes the menu again before the next person's is opened.
  for (const name of ["Kwame Boateng", comes!.person_name]) {
    await press(`More actions: ${name}`);
    await screen.findByRole("menuitem", { name: "Put back on the shift" });
    await press(`More actions: ${name}`);
  }
  // They stay on the list by name, but have no menu at all, and so no way back onto the shift.
  for (const name of ["Ellie Marsden", gone!.person_name]) {
    screen.getByText(name);
    expect(screen.queryByRole("button", { name: `More actions: ${name}` })).toBeNull();
  }
  await press("More actions: Kwame Boateng");
  await user.click(await screen.findByRole("menuitem", { name: "Put back on the shift" }));
  await screen.findByText("1 person lacks a document for this shift");
  // Putting somebody back asks for the same reason as adding them, and until it is given the place
  // isn't held.
  expect(heldOn(world, STEWARDS)).toHaveLength(2);
  await fill({ "Reason for adding them anyway": "The licence is in the post" }, await findDialog());
  await press("Add anyway", await findDialog());
  await waitFor(() => expect(heldOn(world, STEWARDS)).toHaveLength(3));
});

test.each([false, true])(
  "a place that is offered to several people goes to the first who accepts (named fields only: %s)",
  async (sendsNamedOnly) => {
    // Runs the same steps for both ways in which the local API can send its fields.
    const { world, user } = await openScreen(`${ROTA}?shift=5`, { sendsNamedOnly });
    await press("Offer this shift");
    const dialog = await findDialog();
    for (const name of [/Kit Adeyemi/, /Paula Wren/, /Stefan Gruber/])
      await user.click(await within(dialog).findByRole("checkbox", { name }));
    await press("Offer it to 3 people", dialog);
    await screen.findByText("Shift offered to 3 people.");
    // A function, so that the statuses are read again after the answers below.
    const offers = () => shiftOffers(world).all(({ shift_id }) => shift_id === 5);
    const [first, second, third] = offers();
    // The order matters: one declines, another accepts, and only then does the first try, who
    // finds the place gone.
    declineOffer(world, third!);
    acceptOffer(world, second!);
    expect(() => acceptOffer(world, first!)).toThrow("Somebody else took this shift");
    // The first offer is closed as filled without an answer from its person, while the declined
    // one keeps its own status.
    expect(offers().map(({ status }) => status)).toEqual(["filled", "accepted", "declined"]);
    await screen.findByText("Someone else took it");
    // The shift had one place held before, so exactly one of the three people was added.
    expect(heldOn(world, 5)).toHaveLength(2);
  },
);

test("whoever doesn't arrive loses the place, and it can be offered at once", async () => {
  const world = new World();
  // The default is there for the type; the shift exists in a new world.
  const { starts_at = "" } = shifts(world).find(STEWARDS) ?? {};
  // In January, London's clocks show UTC.
  world.clock.moveTo(new Date(fromApiTime(starts_at) + 10 * MINUTE));
  await openScreen(`${ROTA}?view=offers`, { world });
  const name = await screen.findByText("Sofia Reyes");
  // The person's row has a telephone link, so that somebody can ring before giving the place away.
  await within(name.closest("li")!).findByRole("link", { name: /^\+44/ });
  await press("Mark as not arrived and find cover", name.closest("li")!);
  await press("Mark as not arrived", await findDialog());
  await screen.findByText("Choose who gets the offer. The first person to accept gets the place.");
  const cover = within(await findDialog());
  // Waits for the list to be filled. Without it, the next check could pass simply because nobody
  // is shown yet.
  await cover.findByText(/^Left out/);
  expect(cover.queryByText("Sofia Reyes")).toBeNull();
  // One of the two places is free as soon as the person is marked, before anybody has accepted the
  // offer.
  expect(heldOn(world, STEWARDS)).toHaveLength(1);
});

test("whoever has signed in on paper, or by a scan, keeps their place", async () => {
  const world = new World();
  const now = clockOf(world, "101");
  // Puts the shift around the event's present time: at 18:00 it would run from 17:30 to 19:30, so
  // whoever isn't in by now is late.
  Object.assign(shifts(world).find(String(STEWARDS))!, {
    starts_at: shiftClock(now, { minutes: -30 }),
    ends_at: shiftClock(now, { minutes: 90 }),
  });
  const [first, second] = heldOn(world, STEWARDS);
  // A third person on the shift, whose pass has been scanned at the gate.
  const ellie = putOnShift(world, shifts(world).find(String(STEWARDS))!, { person_kind: "volunteer", person_id: 1 });
  const { user } = await openScreen(`${ROTA}?view=offers`, { world });
  // Three places are held but only two people are missing, because the scan counts as arriving.
  await screen.findByText("2 people haven't arrived for their shifts");
  await press("They're here", (await screen.findByText("Sofia Reyes")).closest("li")!);
  await screen.findByText("1 person hasn't arrived for their shift");
  // Only the day and the hour are compared, as "2027-01-16 18" would be, so a few seconds between
  // the steps don't matter.
  expect(first).toMatchObject({ status: "checked_in", checked_in_at: expect.stringContaining(now.slice(0, 13)) });
  const scan = gateMovements(world).all(({ passId }) => passId === "51")[0]!;
  // A scan from a day earlier says nothing about this shift, so its person has to turn up among
  // the missing.
  scan.at = toIso(Date.parse(scan.at) - DAY);
  await queryClient.invalidateQueries();
  await screen.findByText("Ellie Marsden");
  // The scan has only kept the person off the list: neither status was changed by it.
  expect([second, ellie].map((place) => place!.status)).toEqual(["confirmed", "invited"]);

  await openScreen(`${ROTA}?shift=${STEWARDS}`, { world });
  await press("More actions: Joel Hartnett");
  await user.click(await screen.findByRole("menuitem", { name: "They're here" }));
  // Waits for the change to be stored, so that the menu opened next is for somebody who is here.
  await waitFor(() => expect(second).toMatchObject({ status: "checked_in" }));
  await press("More actions: Joel Hartnett");
  await user.click(await screen.findByRole("menuitem", { name: "Mark as not arrived" }));
  // Marking somebody as not arrived also takes back the time at which they signed in.
  await waitFor(() => expect(second).toMatchObject({ status: "no_show", checked_in_at: null }));
});

test("two people of one name are told apart by their addresses, also where one of them can't be chosen", async () => {
  const world = new World();
  // Gives a second volunteer the first one's name and no email address, so that only a telephone
  // number can tell the two apart.
  amend(world, "volunteer", volunteers(world).find("2")!, { full_name: "Ellie Marsden", email: null });
  const { email } = volunteers(world).find("1")!;
  await openScreen(`${ROTA}?shift=1`, { world });
  await press("Add people");
  await screen.findByRole("checkbox", { name: new RegExp(`^Ellie Marsden.*${email}`) });
  await screen.findByRole("checkbox", { name: /^Ellie Marsden.*\+44/ });
  // Somebody whose name is unique is listed without an email address.
  expect(screen.getByRole("checkbox", { name: /^Rosa Lindgren/ }).closest("li")!.textContent).not.toContain("@");
  await press("Cancel", await findDialog());
  await press("Offer this shift");
  // The list for offers has to tell them apart as well, not only the one for adding people.
  await screen.findByRole("checkbox", { name: new RegExp(`^Ellie Marsden.*${email}`) });
});

test("the hours of a day say how many of their places nobody has confirmed", async () => {
  // A separate new world serves only to read the day, before the screen with its own world is
  // opened.
  const day = shifts(new World()).find(String(STEWARDS))!.starts_at.slice(0, 10);
  const { world } = await openScreen(`${ROTA}?day=${day}`);
  // Fits one place and several, so the last check also catches a sentence with another number.
  const told = /of these places (isn't|aren't) confirmed yet/;
  expect((await screen.findByText(told)).textContent).toMatch(/ 1 of these places isn't/);
  // Confirms every invited place directly in the world; the invalidation after it brings the new
  // count to the screen.
  for (const place of shiftPlaces(world).all()) if (place.status === "invited") place.status = "confirmed";
  await queryClient.invalidateQueries();
  await waitFor(() => expect(screen.queryByText(told)).toBeNull());
});

test("nobody is missed at a cancelled event, and whoever offers its shifts reads first that it is off", async () => {
  const world = new World();
  // Ten minutes into the shift, people would be reported as missing if the event weren't
  // cancelled.
  world.clock.moveTo(new Date(fromApiTime(shifts(world).find(String(STEWARDS))!.starts_at) + 10 * MINUTE));
  world.events.change("101", { flagCancelled: true });
  await openScreen(`${ROTA}?view=offers`, { world });
  await press(/^Offer this shift: Stewards/);
  await within(await findDialog()).findByText("Your event is cancelled");
  // Checked after the dialog has loaded, so that the absence isn't merely that of an unfinished
  // screen.
  expect(screen.queryByText(/arrived for their shift/)).toBeNull();
  const { navigation } = (await signIn(USERS.owner, world).get("event/101/workspace")).data;
  // The badge in the navigation has to agree with the panel: the shifts are still counted, but
  // none needs attention.
  expect(navigation.sections.rota).toMatchObject({ count: 6, total: null, needs_attention: 0 });
});

test("whoever staffs the rota sees who hasn't said that they come, and who asks to drop a shift", async () => {
  const world = new World();
  const [place] = heldOn(world, STEWARDS);
  const { name } = personOf(world, place!)!;
  // Meets each condition for being listed as silent: a confirmed place, a time of asking and no
  // answer.
  Object.assign(place!, { status: "confirmed", still_coming: { asked_at: "2027-01-01 10:00:00", answer: null } });
  const { user } = await openScreen(`${ROTA}?view=offers`, { world });
  await press("Review requests");
  await within(await findDialog()).findByText(/^Wants to drop/);
  // Closes the requests first, as the link is on the page behind them.
  await user.keyboard("{Escape}");
  (await screen.findByRole("link", { name })).click();
  await within(await findDialog()).findByText(name);
});

test("a spreadsheet's good rows are added, and the others say what is wrong", async () => {
  const { world } = await openScreen("/event/105/management/shifts");
  await press("Import shifts");
  // Spreads 295 rows over ten days, 10 to 19 June. Each ends at 02:00, before its start at 18:00,
  // and so on the next day.
  const good = Array.from({ length: 295 }, (_, at) => `2027-06-${10 + (at % 10)},18:00,02:00,Entry,Scanner ${at},3`);
  // A start of 24:30 stands for half past midnight of the following day.
  good.push("2027-06-10,24:30,02:00,Entry,Cloakroom,1");
  // Each row fails for a reason of its own: a day that June doesn't have, no start, an end equal
  // to the start, and a number of people that isn't one.
  const bad = [
    "31/06/2027,10:00,12:00,Entry,A,1",
    "2027-06-10,,12:00,,B,1",
    "2027-06-10,9,9,,C,1",
    "2027-06-10,9,10,,D,x",
  ];
  await chooseFile("rota.csv", ["Date,From,Until,Crew type,Job,People", ...bad, ...good].join("\n"));
  await screen.findByText(/^4 rows can't be added/);
  // This heading isn't matched to a field by itself, so the user says which one it is, and the
  // rows are read anew.
  await choose("Crew type", "Team");
  // The 295 rows and the one after midnight; the four bad ones don't hold them back.
  await press("Add 296 shifts");
  await screen.findByText("296 shifts added");
  const added = shifts(world).all(({ eventId }) => eventId === "105");
  expect(added).toHaveLength(296);
  expect(added[0]).toMatchObject({
    starts_at: "2027-06-10 18:00:00",
    ends_at: "2027-06-11 02:00:00",
    department: "Entry",
    headcount_needed: 3,
  });
  // Both times have moved to 11 June, although the row says the 10th.
  expect(added.at(-1)).toMatchObject({ starts_at: "2027-06-11 00:30:00", ends_at: "2027-06-11 02:00:00" });

  // Even cancelled and moved to a stage, the shift counts as being on the rota, so the same row of
  // the file doesn't add it again.
  Object.assign(added[0]!, { cancelled: true, stage_id: 1 });
  await press("Import shifts");
  // One row that was imported before and one new one, so that a single shift is left to add.
  await chooseFile("rota.csv", ["Date,From,Until,Team,Job,People", good[0], "2027-06-10,9,10,Entry,E,1"].join("\n"));
  await screen.findByText(/^The rota has this shift already/);
  screen.getByText(/changed in the file is added as a new one/);
  await press("Add 1 shift");
  await screen.findByText("1 shift added");
});

test("whoever imports last year's rota reads that its days have passed", async () => {
  await openScreen(ROTA);
  await press("Import shifts");
  const day = shifts(new World()).find("5")!.starts_at.slice(0, 10);
  // Two days that have passed and one of the event's own, which mustn't be counted with them.
  const rows = ["2025-07-31", "2025-08-01", day].map((each) => `${each},18:00,22:00,Bar`);
  await chooseFile("rota.csv", ["Date,From,Until,Team", ...rows].join("\n"));
  await screen.findByText("2 shifts are on days that have passed.");
  screen.getByText(/31 Jul 2025, 18:00–22:00/);
  // Passed days only bring a warning: all three rows can still be added.
  await screen.findByRole("button", { name: "Add 3 shifts" });
});

test("a shift past midnight is added on several days at once", async () => {
  const { world, user } = await openScreen(ROTA);
  await press("Add shift");
  const dialog = await findDialog();
  await fill({ Team: "Night watch", Starts: "22:00", Ends: "06:00" }, dialog);
  // Leaves the last field, after which the form says that the shift ends on the next day.
  await user.tab();
  await within(dialog).findByText("Ends the next day");
  await user.click(within(dialog).getByRole("switch", { name: "Repeat on other days" }));
  // Takes the first of the other days on offer, which with the shift's own day makes two.
  const [next] = await within(dialog).findAllByRole("checkbox");
  await user.click(next!);
  await press("Add 2 shifts", dialog);
  await screen.findByText("2 shifts added");
  const added = shifts(world).all(({ department }) => department === "Night watch");
  expect(added).toHaveLength(2);
  // Each copy has to end on the day after its own start, not on a day shared by both.
  for (const { starts_at, ends_at } of added) expect(ends_at > starts_at).toBe(true);
});

test("the rota tells shifts of the same hours and role apart by their stage", async () => {
  const world = new World();
  // Only the stage is changed, and the name of the row has to show it.
  shifts(world).find(String(STEWARDS))!.stage_id = 2;
  await openScreen(`${ROTA}?day=${shifts(world).find(String(STEWARDS))!.starts_at.slice(0, 10)}`, { world });
  await screen.findByRole("row", { name: /Steward.* · Quay Room/ });
});

test("a day without anybody of the chosen team shows all its shifts", async () => {
  // No shift has this team, so the filter has to give way instead of leaving the day empty.
  await openScreen(`${ROTA}?team=Nobody`);
  await screen.findByText("Stagehand · Yard gate");
});

test("whoever moves a shift reads to send its people their shifts again", async () => {
  const { user } = await openScreen("/event/101/management/rota");
  await user.click(await screen.findByText("Stagehand · Yard gate"));
  await press("Edit", await findDialog());
  const form = await findDialog();
  await fill({ Zone: "Blue tent" }, form);
  await within(form).findByText(/send everyone their shifts again/);
  // With the saved zone back in place, there is nothing new to send.
  await fill({ Zone: "Yard gate" }, form);
  expect(within(form).queryByText(/send everyone their shifts again/)).toBeNull();
  await fill({ Notes: "Come by Dock Street" }, form);
  await within(form).findByText(/send everyone their shifts again/);
  // Empties the notes in the same step, so that the hint can only come from the new start.
  await fill({ Notes: "", Starts: "07:00" }, form);
  await user.tab();
  await within(form).findByText(/send everyone their shifts again/);
  await press("Save", form);
  await screen.findByText("Shift saved");
});

test("whoever has moved a shift to another day sends the shifts of that day", async () => {
  const { user } = await openScreen(`${ROTA}?shift=5`);
  await press("Edit", await findDialog());
  const form = await findDialog();
  await fill({ Day: "30 Jan 2027" }, form);
  await user.tab();
  await press("Save", form);
  // Waits for this very form to leave the page, as the shift's own dialog is closed next.
  await waitFor(() => expect(form.isConnected).toBe(false));
  await press("Close", await findDialog());
  await press("Send everyone their shifts");
  // The day on the page has followed the shift, so the dialog is for the new day.
  await screen.findByRole("dialog", { name: "Send everyone their shifts for Sat 30 Jan" });
});

test("the forecast asks for what it lacks, and becomes shifts", async () => {
  // The build days come first, on which no doors open.
  const { world, user } = await openScreen(ROTA);
  // Looks only in the main part of the page, as a button of the same name could be elsewhere.
  await press("More actions", screen.getByRole("main"));
  await user.click(await screen.findByRole("menuitem", { name: "Let Orin suggest shifts" }));
  const dialog = await findDialog();
  await within(dialog).findByText("Orin needs a bit more to go on");
  await fill({ "People at the busiest time": "3000", "Doors open": "12:00", "Last people leave": "23:00" }, dialog);
  await press("Update", dialog);
  await press(/^Add \d+ shifts to the rota$/, await findDialog());
  await screen.findByText(/shifts added$/);
  const firstAid = shifts(world).all(({ department }) => department === "First aid");
  // The last shift of the team ends exactly when the last people leave, as given in the form.
  expect(firstAid.at(-1)?.ends_at).toMatch(/ 23:00:00$/);

  // Whoever asks again isn't offered the same ones a second time.
  await press("More actions", screen.getByRole("main"));
  await user.click(await screen.findByRole("menuitem", { name: "Let Orin suggest shifts" }));
  const again = await findDialog();
  await fill({ "People at the busiest time": "3000", "Doors open": "12:00", "Last people leave": "23:00" }, again);
  await press("Update", again);
  // Waits for the forecast to be there, since a missing button would prove nothing before that.
  await within(again).findByRole("table");
  // The same answers give the same shifts, all of which are on the rota now, so none is left to
  // add.
  expect(within(again).queryByRole("button", { name: /^Add \d+ shift/ })).toBeNull();
});

test("a built-in department that is typed in another language is the same one, on a shift and for a document", async () => {
  const { world } = await openScreen(ROTA);
  await act(() => changeLanguage("de"));
  // The language is shared by all tests, so it is set back even if this one fails.
  onTestFinished(() => changeLanguage("en-GB"));
  await openScreen(`${ROTA}?shift=${STEWARDS}`, { world });
  await press("Bearbeiten", await findDialog());
  await fill({ Team: "Bühne" }, await findDialog());
  await press("Speichern", await findDialog());
  // The shift keeps the English name, whatever language it was typed in, while the dialog shows
  // the German one.
  await waitFor(() => expect(shifts(world).find(String(STEWARDS))?.department).toBe("Stage"));
  await within(await findDialog()).findByText("Bühne");

  await openScreen("/event/101/management/licences?view=people&pane=requirements", { world });
  await press("Dokument verlangen");
  const form = await findDialog();
  await fill({ "Was brauchen Sie?": "Höhentauglichkeit" }, form);
  await choose("Wer braucht es?", "Eine Abteilung", form);
  await fill({ "Welche Abteilung?": "Bühne" }, form);
  await press("Dokument verlangen", form);
  // The requirement is stored under the same name as the shift's department, which lets the two be
  // matched.
  await waitFor(() => expect(staffRequirements(world).all().at(-1)).toMatchObject({ scope_value: "Stage" }));
  await screen.findByText("Bühne");
});
