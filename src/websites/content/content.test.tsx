/*
 * Plays whole visits to the content panel as a user would, by pressing and filling what is on
 * screen. The outcome is checked on screen or in the records behind the local API, which tests
 * also change directly to act as a colleague. Within a test each step starts from where the last
 * one left the screen, so their order matters.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { collections, items } from "../../../local-api/websites/records.ts";

const CONTENT = "/brand/10/websites/1?panel=content";
/**
 * A function, so that each step finds the panel as it is rendered at that moment.
 */
const panel = () => screen.findByRole("complementary", { name: "Content" });
/**
 * Gives the first record with this title. The "!" only satisfies the type checker: without a match
 * the result is undefined, and a test below waits for that to change.
 */
const entry = (world: Parameters<typeof items>[0], title: string) =>
  items(world).all((item) => item.title === title)[0]!;

test("a list is made and filled, and an entry that isn't saved is left only after a question", async () => {
  const { world } = await openScreen(CONTENT);
  await press("Add content");
  const dialog = await findDialog();
  await fill({ Name: "Crew" }, dialog);
  await choose("What kind of content is it?", "Team", dialog);
  await press("Add content", dialog);

  // This press opens the form. The button that submits it has the same words.
  await press("Add entry", await panel());
  await fill({ Name: "Ada Crane", Role: "Stage manager" }, await panel());
  // Going back to the list with an unsaved entry brings up the question. Cancel stays on the form,
  // so the next press still submits what was filled in.
  await press("Crew", await panel());
  await press("Cancel", await findDialog());
  await press("Add entry", await panel());
  await screen.findByRole("button", { name: "Ada Crane" });
  // toMatchObject compares the length of arrays too, so this also shows that the list was made
  // just once.
  expect(collections(world).all(({ name }) => name === "Crew")).toMatchObject([{ collection_type: "team" }]);
  expect(entry(world, "Ada Crane")).toMatchObject({ status: "published", fields: { role: "Stage manager" } });
});

test("two people change the same entry: both changes stay, or the colleague's is taken", async () => {
  const { world } = await openScreen(CONTENT);
  await press(/^Questions/);
  // Taken once and used throughout: the test changes this record as the colleague and later reads
  // from it what was saved.
  const cloakroom = entry(world, "Is there a cloakroom?");
  const editBesideAColleague = async (category: string) => {
    await press("Is there a cloakroom?", await panel());
    await fill({ Category: category }, await panel());
    // This happens while the form is open. Another field changes and lock_version goes up, so the
    // form then saves with a version that is out of date.
    cloakroom.fields = { ...cloakroom.fields, note: "theirs" };
    cloakroom.lock_version += 1;
    await press("Save changes", await panel());
  };
  await editBesideAColleague("Arrival");
  await press("Keep my version");
  // The form sends only the category it changed, which is why the colleague's note survives.
  await waitFor(() => expect(cloakroom.fields).toEqual({ category: "Arrival", note: "theirs" }));

  await editBesideAColleague("Leaving");
  await press("Reload their version");
  // The list's button is back, so the form has closed without a save.
  await screen.findByRole("button", { name: "Add entry" });
  // "Leaving" was given up, and "Arrival" is still there from the first round.
  expect(cloakroom.fields.category).toBe("Arrival");
});

test("a news post is published at its time, and can be a draft again", async () => {
  const { world, user } = await openScreen(CONTENT);
  await press(/^News/);
  await press("Add entry", await panel());
  const dialog = await findDialog();
  await press("Save as draft", dialog);
  // Even a draft is refused while something required is empty, and the dialog stays open to be
  // filled.
  await within(dialog).findByText("Required");
  await fill({ Title: "Summer season", Author: "Mara" }, dialog);
  await user.type(within(dialog).getByLabelText("Show from"), "01/06/2099 18:00{Enter}");
  await press("Schedule post", dialog);
  await screen.findByText("This takes effect when you next publish");
  // Until the post is there, entry gives undefined, so the record can be taken only after this.
  await waitFor(() => expect(entry(world, "Summer season")).toBeDefined());
  const post = entry(world, "Summer season");
  expect(post).toMatchObject({ status: "published", fields: { author: "Mara" } });
  // The day was typed before the month. The pattern stops short of the hour, which is stored in
  // UTC and so depends on the time zone of the test run.
  expect(post.publish_at).toMatch(/^2099-06-01 /);

  await press(/^Summer season/, await panel());
  await press("Turn back into a draft", await findDialog());
  await waitFor(() => expect(post.status).toBe("draft"));
  // Going back to a draft leaves the post's own fields alone.
  expect(post.fields).toEqual({ author: "Mara" });
});

test("a post that a colleague has deleted keeps what one was typing into it", async () => {
  const { world } = await openScreen(CONTENT);
  await press(/^News/);
  await press(/^The lanterns are back/, await panel());
  await fill({ Title: "The lanterns shine again" }, await findDialog());
  // The post goes while its dialog is open. The invalidation then has the queries load again, so
  // the form has to keep its text although its row is gone.
  items(world).remove(entry(world, "The lanterns are back").id);
  await act(() => queryClient.invalidateQueries());
  await press("Save changes", await findDialog());
  const dialog = await findDialog();
  expect((await within(dialog).findByRole("alert")).textContent).toMatch(/doesn't exist|removed/);
  // getByDisplayValue throws if nothing matches, so the call is itself the check.
  within(dialog).getByDisplayValue("The lanterns shine again");
});

// Each case has a name and the presses that lead to its menu. The first goes into News and opens a
// post's menu, the second opens the menu of the list itself.
test.each([
  ["a public post", [/^News/, "More actions: The lanterns are back"]],
  ["a list", ["More actions: News"]],
])("whoever deletes %s reads that the website has to be published for it", async (_, presses) => {
  await openScreen(CONTENT);
  for (const name of presses) await press(name, await panel());
  (await screen.findByRole("menuitem", { name: "Delete" })).click();
  await press("Delete", await findDialog());
  await screen.findByText("This takes effect when you next publish");
});

test("a section's entries are edited beside it, and show on the canvas", async () => {
  await openScreen("/brand/10/websites/2?shown=202");
  // The page has the same name as its section.
  (await screen.findByRole("button", { name: "Line-up", pressed: false })).click();
  await press("Edit entries");
  await press("Add entry", await findDialog());
  await fill({ Name: "Moth and Moon" }, await findDialog());
  await press("Add entry", await findDialog());
  await press("Manage in Content", await findDialog());
  await within(await panel()).findByRole("button", { name: "Moth and Moon" });
  // Without the section this is undefined, which fails the check as well.
  expect(document.querySelector(".ksw-lineup")?.textContent).toContain("Moth and Moon");
});
