/*
 * Runs the meals screens against a local world of data, pressing what a user would press and then
 * reading the screen or the world. The three tests cover suggested meal times, the kitchen sheet
 * with the list of who ate, and charges to teams. IndexedDB is replaced by an in-memory one, made
 * anew before the tests.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { screen, waitFor, within } from "@testing-library/react";
import { beforeAll, expect, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { recordFoodNeeds } from "../../../local-api/people/food-needs.ts";
import { mealsGiven } from "../../../local-api/site/meals-given.ts";
import { mealTimes } from "../../../local-api/site/meals/meal-times.ts";
import { World } from "../../../local-api/world.ts";

// Files of one worker share the browser's databases.
beforeAll(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

const MEALS = "/event/101/management/meals";

test("meal times come from the shifts, without those that were unticked", async () => {
  const { world, user } = await openScreen(`${MEALS}?view=times`);
  await press("Suggest times from the shifts");
  const dialog = await findDialog();
  // The first suggestion gets unticked; the count of the others is what the button and the message
  // must name.
  const [first, ...others] = await within(dialog).findAllByRole("checkbox");
  await user.click(first!);
  await press(`Add ${others.length} meal times`, dialog);
  await screen.findByText(`${others.length} meal times added.`);
  // One more than were added, as the world already holds a meal time.
  expect(mealTimes(world).all()).toHaveLength(others.length + 1);
  await press("Suggest times from the shifts");
  // What was added isn't suggested again, so just the unticked one is left.
  await within(await findDialog()).findByRole("button", { name: "Add 1 meal time" });
});

test("the kitchen sheet holds the day's counts, and the list of who ate names extra meals with their reason", async () => {
  const world = new World();
  const [first] = mealsGiven(world).all(({ overrideReason }) => overrideReason === "Works a double shift");
  // With the original that makes at least 61 meals, which fill three pages of 25. The copies have
  // no reason, so the text looked for below can come from the original alone.
  for (let more = 0; more < 60; more++) mealsGiven(world).create({ ...first!, overrideReason: null });
  const { user } = await openScreen(`${MEALS}?view=summary`, { world });
  await screen.findAllByText(/Nut allergy: 1/);
  // Recorded after the screen has shown a count of 1, so the sheet must pick up the change to
  // reach 2.
  recordFoodNeeds(world, "101", { person_kind: "crew", person_id: 1 }, { note: "No nuts, no sesame" });
  await press("Kitchen sheet");
  const sheet = await within(await findDialog()).findByTitle<HTMLIFrameElement>("Preview");
  // The preview is a document of its own inside a frame, which `screen` doesn't search, so its
  // text is read directly.
  await waitFor(() => expect(sheet.contentDocument?.body.textContent).toContain("Nut allergy: 2"));
  expect(sheet.contentDocument?.body.textContent).toContain("No nuts, no sesame");
  expect(sheet.contentDocument?.body.textContent).toMatch(/Winter Lights.* · Printed \d/);
  await user.keyboard("{Escape}");
  await user.click(await screen.findByRole("row", { name: /Quayside Security/ }));
  const list = await findDialog();
  await press("3", list);
  await within(list).findByText("Reason: Works a double shift");
  await press("Download", list);
  // The pattern accepts 60 to 69 rows, far more than one page holds: the file covers the whole
  // list.
  await screen.findByText(/^The file holds the 6\d rows/);
});

test("a team's meals are charged once, and the charge is sent", async () => {
  await openScreen(`${MEALS}?view=charges`);
  await press("Raise a charge");
  const form = await findDialog();
  await choose("Team", /Quayside Security/, form);
  await fill({ "Price of a meal": "7.50" }, form);
  await press("Raise charge", form);
  // Four meals at 7.50 come to 30.00.
  await screen.findByText("£30.00");
  await press(/More actions/);
  (await screen.findByRole("menuitem", { name: "Send to the team" })).click();
  await screen.findByText("Charge sent to the team.");
  await press(/More actions/);
  (await screen.findByRole("menuitem", { name: "Resend" })).click();
  await press("Raise a charge");
  // The one charge took in all the meals there were, so a second form has nothing left to offer.
  await within(await findDialog()).findByText("Every meal that outside teams have had is already charged for.");
});
