/*
 * Drives the meal point, the management meals screen and the kitchen desk through the interface,
 * against a local server whose records live in a `World`. A test types pass codes and presses
 * buttons, then checks the texts on the screen, the requests sent or the rows the world holds.
 * Where the starting records matter, a test builds and changes its own world before it opens the
 * screen. Where the server's answer matters, `answerWith` replaces it and the world records
 * nothing for that request. Losing and regaining the connection is simulated as well.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeAll, expect, test, vi } from "vitest";
import { fill, findDialog, loseConnection, openScreen, press } from "@/test/screen";
import { advances } from "../../../local-api/artists/advances.ts";
import { deskLinks } from "../../../local-api/desks/desks.ts";
import { drinksGiven } from "../../../local-api/desks/drinks.ts";
import { holderOf } from "../../../local-api/desks/pass-card.ts";
import { recordFoodNeeds } from "../../../local-api/people/food-needs.ts";
import { passes } from "../../../local-api/people/passes.ts";
import { mealsGiven } from "../../../local-api/site/meals-given.ts";
import { eatersByMeal, mealTimes } from "../../../local-api/site/meals/meal-times.ts";
import { World } from "../../../local-api/world.ts";

// Files of one worker share the browser's databases.
beforeAll(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

/**
 * The closing Enter submits the code, as a scanner would. `delay: null` types without pauses
 * between the keys.
 */
const scan = async (code: string) =>
  userEvent.type(await screen.findByLabelText("Scan a code or enter a name"), `${code}{Enter}`, { delay: null });

/**
 * Reduces the meals of one pass to pairs of reason and whether it was taken back, so `[null,
 * false]` is an ordinary meal that still stands.
 */
const mealsOf = (world: World, pass: string) =>
  mealsGiven(world)
    .all(({ passId }) => passId === pass)
    .map(({ overrideReason, undone }) => [overrideReason, !!undone]);

test("a meal is given and taken back, and one beyond the allowance needs a reason", async () => {
  const { world } = await openScreen("/event/101/management/meals");
  await scan("PASS-101-31");
  await screen.findByText("Ada Birch has 1 of 1 meals left today.");
  await press("Give a meal");
  await screen.findByText("Ada Birch has 0 of 1 meals left today.");
  await press("Take this meal back");
  await screen.findByText("Ada Birch can have it again.");
  await press("Give a meal");
  await screen.findByText("Meal given");
  await scan("PASS-101-31");
  await press("Give an extra meal");
  await fill({ "Why do they get one more?": "Stays for the night" }, await findDialog());
  await press("Give a meal", await findDialog());
  await screen.findByText("Meal given");
  // A meal taken back stays as a row marked undone. Of the three rows two meals stand, and just
  // the one beyond the allowance of 1 carries a reason.
  expect(mealsOf(world, "31")).toEqual([
    [null, true],
    [null, false],
    ["Stays for the night", false],
  ]);
});

test.each([
  ["nothing", {}],
  ["the meal's own record", { data: { id: 77, person_name: "Ada Birch" } }],
])("a meal that is answered with %s is that of the pass", async (_, answer) => {
  const { answerWith, sent } = await openScreen("/event/101/management/meals");
  // The pattern catches both the giving and the taking back, as both are posted to a path ending
  // in "actions". The world therefore never hears of the meal.
  answerWith(/^POST .*actions$/, answer);
  await scan("PASS-101-31");
  await press("Give a meal");
  // This server has given none.
  await within(await screen.findByRole("status")).findByText("Ada Birch has 1 of 1 meals left today.");
  await press("Take this meal back");
  await screen.findByText("Ada Birch can have it again.");
  // Matching an array also fixes its length: exactly two requests went out. The second names the
  // pass again, so taking back works although the first answer held no usable meal, or one with no
  // pass id.
  expect(sent(/^POST .*actions$/)).toMatchObject([{ pass_id: "31" }, { action: "undo_meal", pass_id: "31" }]);
});

test("without a connection two scans in a row are one meal, and what another desk has given is named later", async () => {
  const { world } = await openScreen("/desk/demo-meal-point", { as: "visitor" });
  await screen.findByLabelText("Scan a code or enter a name");
  // From here the scans can't reach the server and are kept on the device, which the text "saved
  // for later" confirms after each.
  loseConnection();
  for (const code of ["PASS-101-32", "PASS-101-32", "PASS-101-35"]) {
    await scan(code);
    await screen.findByText(`Code ${code} saved for later`);
  }
  // Regaining the connection sends what was kept, and the outcome of each scan is known only now.
  loseConnection(false);
  await screen.findByText(/^Esme Frost had already had today's meals/);
  // Pass 32 was scanned twice but has one row without a reason, so the repeated scan became
  // neither a second nor an extra meal.
  expect(mealsOf(world, "32")).toEqual([[null, false]]);
  expect(mealsOf(world, "35")).toEqual([[null, false]]);
});

test("one person collects the meals of a team", async () => {
  const world = new World();
  // The note has to be recorded before the screen opens, since the dialog is expected to show it
  // beside Ben Carver's name.
  recordFoodNeeds(world, "101", holderOf(passes(world).find("32")!), { note: "Nut allergy" });
  const { user } = await openScreen("/desk/demo-meal-point", { as: "visitor", world });
  await press("Collect meals for a team");
  const dialog = await findDialog();
  await press(/Quayside Security/, dialog);
  await fill({ "Who is collecting?": "Duncan Rhee" }, dialog);
  // Everybody starts ticked, so this click takes Ada Birch out and the button goes from 7 meals to
  // 6. The next test leaves her in and presses "Give 7 meals".
  await user.click(within(dialog).getByLabelText("Ada Birch"));
  within(dialog).getByLabelText(/^Ben Carver.*Nut allergy/);
  await press("Give 6 meals", dialog);
  await within(dialog).findByText("6 meals for Quayside Security given to Duncan Rhee.");
  // Whoever was unticked gets no row at all, while a ticked member gets an ordinary meal.
  expect(mealsOf(world, "31")).toEqual([]);
  expect(mealsOf(world, "32")).toEqual([[null, false]]);
});

test("whoever collects for a team reads that somebody got no meal, whatever the server says of them", async () => {
  const { answerWith } = await openScreen("/desk/demo-meal-point", { as: "visitor" });
  const collection = { team: { name: "Quayside Security" }, collected_by_name: "Duncan Rhee" };
  // Seven are asked for, but the answer says 6 given and one skipped, with a name and no reason
  // why. The dialog must still report that 1 person went without.
  answerWith(/\/collect$/, { data: { given: 6, skipped: [{ person_name: "Ada Birch" }], collection } });
  await press("Collect meals for a team");
  const dialog = await findDialog();
  await press(/Quayside Security/, dialog);
  await fill({ "Who is collecting?": "Duncan Rhee" }, dialog);
  await press("Give 7 meals", dialog);
  await within(dialog).findByText(/^1 person/);
});

test("the kitchen sees numbers and needs, and no names", async () => {
  const world = new World();
  // The rest relies on the world having exactly one kitchen link, so that is settled first.
  expect(deskLinks(world).all(({ desk_kind }) => desk_kind === "kitchen")).toHaveLength(1);
  const [lunch] = eatersByMeal(world, "101", mealTimes(world).find("1")!.event_day);
  // The note goes to the first eater of the day's first meal, so it must turn up among the needs
  // the kitchen reads for that meal.
  recordFoodNeeds(world, "101", lunch![0]!, { note: "Severe sesame allergy" });
  await openScreen("/desk/demo-kitchen", { as: "visitor", world });
  await screen.findByText("Lunch");
  screen.getByText("Severe sesame allergy");
  await screen.findByText("2 people");
  loseConnection();
  await screen.findByText("We can't reach the server, so this may be out of date.");
});

test("the kitchen cooks also for meals that the server gives no id", async () => {
  // Besides the id, this meal lacks any word on other needs or on people who haven't answered. It
  // must be listed all the same.
  const meals = [{ name: "Late supper", starts_time: "22:00", ends_time: "23:00", people: 7, needs: { vegan: 2 } }];
  await openScreen("/desk/demo-kitchen", {
    as: "visitor",
    // The answer has to be in place before the desk opens, as the kitchen asks for its meals
    // straight away.
    before: ({ answerWith }) => answerWith(/\/kitchen/, { data: { days: ["2027-01-09"], day: "2027-01-09", meals } }),
  });
  await screen.findByText("Late supper");
  screen.getByText("7 people");
});

test("a performer's party has the drinks that their advance allows", async () => {
  const world = new World();
  const [advance] = advances(world).all(({ eventId }) => eventId === "101");
  advance!.allowances = [{ kind: "drinks", quantity: 1, source: "organiser", version: 1 }];
  // This ties the pass to the act's advance, and with it to the one drink allowed above. Passes
  // without such a tie don't draw on that allowance.
  passes(world).find("31")!.party_person = `${advance!.id}/1`;
  await openScreen("/event/101/management/meals", { world });
  await scan("PASS-101-31");
  await press("Give a drink");
  await screen.findByText("Drinks today: 0 of 1 left");
  await press("Give a drink");
  await fill({ "Why do they get one more?": "Headliner" }, await findDialog());
  await press("Give a drink", await findDialog());
  // The empty object matches whatever the first drink holds, so what is checked is that there are
  // two drinks and that the second carries the reason.
  await waitFor(() => expect(drinksGiven(world).all()).toMatchObject([{}, { overrideReason: "Headliner" }]));
});

test("where an act has no limit on meals, its people get one after the other, on the days of their pass", async () => {
  const world = new World();
  const [advance] = advances(world).all(({ eventId }) => eventId === "101");
  // A quantity of null stands for no limit, unlike a number, which is counted down.
  advance!.allowances = [{ kind: "meals", quantity: null, source: "organiser", version: 1 }];
  passes(world).find("31")!.party_person = `${advance!.id}/1`;
  await openScreen("/event/101/management/meals", { world });
  // With no limit the total grows with what was given, so one meal is always left: 1 of 1 at
  // first, 1 of 2 after one meal, 1 of 3 after two. None of them asks for a reason.
  for (const entitled of [1, 2, 3]) {
    await scan("PASS-101-31");
    await screen.findByText(`Ada Birch has 1 of ${entitled} meals left today.`);
    await press("Give a meal");
    await screen.findByText("Meal given");
  }
  expect(mealsOf(world, "31")).toEqual([1, 2, 3].map(() => [null, false]));
  // Having no limit doesn't widen the days of the pass: once its single valid day isn't today, the
  // same code gets no meal.
  passes(world).find("31")!.valid_dates = ["2026-01-01"];
  await scan("PASS-101-31");
  await screen.findByText("No meals with this pass today");
});

test("where an act has no limit on drinks, each is given without a reason, and can be taken back", async () => {
  const world = new World();
  const [advance] = advances(world).all(({ eventId }) => eventId === "101");
  advance!.allowances = [{ kind: "drinks", quantity: null, source: "organiser", version: 1 }];
  passes(world).find("31")!.party_person = `${advance!.id}/1`;
  await openScreen("/desk/demo-meal-point", { as: "visitor", world });
  await scan("PASS-101-31");
  await press("Give a drink");
  await press("Take a drink back");
  await waitFor(() => expect(screen.queryByText("Take a drink back")).toBeNull());
  // Unlike a meal, a drink taken back leaves no row behind.
  expect(drinksGiven(world).all()).toEqual([]);
  // Without a limit there is nothing to count down, so no line about drinks left appears.
  expect(screen.queryByText(/^Drinks today/)).toBeNull();
});
