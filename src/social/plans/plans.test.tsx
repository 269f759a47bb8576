/*
 * Plays through the plan tab on whole screens, with the local API behind them. `openScreen` gives
 * the `world` that holds the stored data, so a test can check what was saved as well as what is
 * shown. A second person acts by signing in to the same `world` and writing straight to the API,
 * which leaves the open screen with an outdated version. Those writes send a `lock_version` that
 * must match the stored one, so their numbers follow the order of the steps.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { planItems } from "../../../local-api/social/plans/plans.ts";
import { signIn } from "../../../local-api/test-client.ts";

const PAGE = "/brand/10/social/publish?tab=plan";
const IDEAS = "brand/10/social/content-plans/3/items";
/**
 * Goes from the heading to its list item, since each idea has buttons of the same names and a
 * press must be kept to one row.
 */
const ideaOf = async (title: string) => (await screen.findByRole("heading", { name: title })).closest("li")!;

test("a plan is made for an event, renamed, filled with ideas, and archived", async () => {
  const { user } = await openScreen(`${PAGE}&plan_status=archived`);
  await screen.findByText("Summer at Lantern Hall");
  await press("New plan");
  const dialog = await findDialog();
  // Days come first: the last day, 9 January, is one before the first, 10 January, so the form
  // must refuse. With 20 January it passes.
  await fill({ Name: "Foxes are back", "First day": "10/01/2027", "Last day": "09/01/2027" }, dialog);
  await choose("Event (optional)", /The Velvet Foxes/, dialog);
  await press("Create plan", dialog);
  // Looked for inside the dialog, which shows that it stayed open with its values; only the last
  // day is filled in again.
  await within(dialog).findByText("The last day can't be before the first.");
  await fill({ "Last day": "20/01/2027" }, dialog);
  await press("Create plan", dialog);
  await screen.findByText("Plan created.");
  await screen.findByText("No ideas in this plan yet.");
  screen.getByText("The Velvet Foxes");

  await press("Edit plan");
  await fill({ Name: "The Foxes are back" }, await findDialog());
  await choose("Status", "Draft", await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Plan saved.");
  await screen.findByRole("heading", { name: "The Foxes are back" });
  screen.getByText("Draft");
  // Saving a new name and status must not lose the event.
  screen.getByText("The Velvet Foxes");

  await press("Add idea");
  await fill({ Title: "A song from the cellar", Idea: "One song, one lamp" }, await findDialog());
  await press("Save idea", await findDialog());
  await screen.findByText("Idea added.");
  await screen.findByRole("heading", { name: "1 idea" });
  await choose(/^Change the status of A song from the cellar/, "Ready");
  await screen.findByText("Status updated.");
  await press("Write post", await ideaOf("A song from the cellar"));
  // The composer starts with the idea's concept as its caption, not with its title.
  await within(await findDialog()).findByDisplayValue("One song, one lamp");
  await press("Cancel", await findDialog());

  await press("Archive plan");
  await press("Archive plan", await findDialog());
  await screen.findByText("Plan archived.");
  await screen.findByText("Winter Lights countdown");
  await user.click(await screen.findByText("The Foxes are back"));
  const idea = await ideaOf("A song from the cellar");
  // An archived plan can be read but not changed: its ideas have no buttons and the status is
  // locked. The selector takes either way of marking a control as disabled.
  expect(within(idea).queryAllByRole("button")).toEqual([]);
  expect(within(idea).getByRole("combobox").matches(":disabled, [aria-disabled=true]")).toBe(true);
});

test("of two people who edit one idea the second gets the first's version, also after a reload, and can take back what was typed", async () => {
  const { world } = await openScreen(`${PAGE}&plan=3&idea_page=2`);
  // `row` follows the store. After the other person's patch `row.title` reads "A night in cups",
  // which is how `ideaOf` finds the idea on the second screen and why the last check sees the
  // saved values.
  const row = planItems(world).find("40")!;
  await press("Edit idea", await ideaOf(row.title));
  await fill({ Idea: "Cups of tea only" }, await findDialog());
  const theirs = { title: "A night in cups", lock_version: 1 };
  // Version 1 is still the stored one, so this goes through and leaves the open form behind.
  await signIn(USERS.admin, world).patch(`${IDEAS}/40`, theirs);
  // Copied before the second screen opens and put back by `before`, so the draft is there as after
  // a reload. The same `world` is passed on to keep the other person's change.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen(`${PAGE}&plan=3&idea_page=2`, { world, before });
  await press("Edit idea", await ideaOf(row.title));
  const dialog = await findDialog();
  await within(dialog).findByDisplayValue("Cups of tea only");
  // This must be refused although the page was loaded after the other change: a restored draft may
  // not pass for an edit of the newest version.
  await press("Save idea", dialog);
  await within(dialog).findByText(/Someone else changed this first/);
  await within(dialog).findByDisplayValue("A night in cups");
  // The form now holds the other person's version; what was typed is set aside until it is asked
  // for.
  expect(within(dialog).queryByDisplayValue("Cups of tea only")).toBeNull();
  await press("Use what I typed", dialog);
  await press("Save idea", dialog);
  await screen.findByText("Idea updated.");
  // Both edits survive: the title is the other person's, as this user never touched it, and the
  // concept is what was typed.
  expect(row).toMatchObject({ title: "A night in cups", concept: "Cups of tea only" });
});

test("what was typed into an idea that somebody else deletes meanwhile can be added as a new one", async () => {
  const { world } = await openScreen(`${PAGE}&plan=3`);
  await press("Edit idea", await ideaOf("The first lantern"));
  const dialog = await findDialog();
  await fill({ Idea: "Cups of tea only" }, dialog);
  // Deleted while the form is open, so saving meets an idea that is gone and not one that has
  // changed.
  await signIn(USERS.admin, world).delete(`${IDEAS}/1`, { lock_version: 1 });
  await press("Save idea", dialog);
  await within(dialog).findByText(/This idea is no longer available/);
  await press("Add as a new idea", dialog);
  await screen.findByText("Idea added.");
  // The new idea is stored last. It carries the old title too, so the whole form was sent and not
  // just the field that was edited.
  expect(planItems(world).all().at(-1)).toMatchObject({ title: "The first lantern", concept: "Cups of tea only" });
});

test("an idea that somebody else has deleted goes from the list, and one that they changed is asked about again", async () => {
  const { world } = await openScreen(`${PAGE}&plan=3`);
  const theirs = signIn(USERS.admin, world);
  await press("Delete idea", await ideaOf("The first lantern"));
  // Comes between opening the question and confirming it. The stored version goes from 1 to 2, so
  // the first confirmation is refused and the question returns with the new title.
  await theirs.patch(`${IDEAS}/1`, { title: "The very first lantern", lock_version: 1 });
  await press("Delete idea", await findDialog());
  await within(await findDialog()).findByText("The very first lantern");
  // Deleted with version 2, the one that the patch made, so the second confirmation finds nothing
  // left to delete.
  await theirs.delete(`${IDEAS}/1`, { lock_version: 2 });
  await press("Delete idea", await findDialog());
  await screen.findByText("This idea is no longer available. Someone may have deleted it.");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // The pattern fits the old title and the new one, so neither may remain.
  expect(screen.queryByRole("heading", { name: /first lantern$/ })).toBeNull();
  // One fewer than the 40 at the start, though this user's own deletion never succeeded.
  await screen.findByRole("heading", { name: "39 ideas" });
});

test("the assistant's ideas come into the plan once the user has chosen among them", async () => {
  const { user } = await openScreen(`${PAGE}&plan=2`);
  await screen.findByText("No ideas in this plan yet.");
  await press("Suggest ideas");
  const dialog = await screen.findByRole("dialog", { name: "Ideas from the assistant" });
  // All five suggestions are chosen at first, so this click takes one away and leaves four.
  await user.click(within(dialog).getAllByRole("checkbox")[0]!);
  await press("Add 4 ideas", dialog);
  await screen.findByText("4 ideas added.");
  await screen.findByRole("heading", { name: "4 ideas" });
});

test("where one of the assistant's ideas can't be added, the others wait, and none comes twice", async () => {
  const { world, failNext } = await openScreen(`${PAGE}&plan=2`);
  // Counts the ideas of the whole `world`, not just of this plan, so it is a difference that the
  // end compares.
  const before = planItems(world).all().length;
  await screen.findByText("No ideas in this plan yet.");
  await press("Suggest ideas");
  const dialog = await screen.findByRole("dialog", { name: "Ideas from the assistant" });
  let sentSoFar = 0;
  // The pattern is tried first, so the counter rises for requests that add an idea and for no
  // others. It is true for the third of them alone.
  const third = (line: string) => /^POST .*\/items$/.test(line) && ++sentSoFar === 3;
  // `failNext` gets a regular expression whose own `test` is replaced by the counting one; the
  // pattern "third" itself is never matched.
  failNext(Object.assign(/third/, { test: third }), { status: 500 });
  await press("Add 5 ideas", dialog);
  // Two were added before the third failed, so that one and the two after it are left: 5 - 2 = 3.
  await press("Add 3 ideas", dialog);
  await screen.findByText("3 ideas added.");
  await screen.findByRole("heading", { name: "5 ideas" });
  // Exactly five more than before: a second sending of the first two would make it seven.
  expect(planItems(world).all()).toHaveLength(before + 5);
});
