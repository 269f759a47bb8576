/*
 * These tests drive the work list of brand 10 through the rendered screen, against a local World
 * that stands behind its requests. They open the page on a world cut down by fewItems, so that a
 * title such as "The comment" leads to one row. A test keeps hold of that world where it must move
 * the clock, read an item's id and version, or post as another signed-in person while the screen
 * stays open.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { choose, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { workItems } from "../../../local-api/social/network/work-items.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/work";
/**
 * The menu item is sought on the whole screen instead of within the row, and awaited, because it
 * appears only after the press.
 */
async function chooseInMenu(action: string, row: HTMLElement) {
  await press(/More actions/, row);
  await userEvent.click(await screen.findByRole("menuitem", { name: action }));
}

/** One open item of each kind, so that each has its own words. */
function fewItems(): World {
  const world = new World();
  const seen = new Set<string>();
  // The first item met of a kind stays and is renamed, and later ones go. Kinds comment, dm,
  // comment would leave "The comment" and "The dm".
  for (const { id, kind } of workItems(world).all()) {
    if (seen.has(kind)) workItems(world).remove(id);
    else workItems(world).change(id, { title: `The ${kind}` });
    seen.add(kind);
  }
  return world;
}

test("an item is given to somebody, snoozed, and comes back by itself", async () => {
  const { world } = await openScreen(PAGE, { world: fewItems() });
  await chooseInMenu("Assign", await rowOf("The comment"));
  const dialog = await findDialog();
  await choose("Search your team", /Noor Rahman/, dialog);
  await press("Assign", dialog);
  await screen.findByText("Assigned to Noor Rahman.");
  await within(await rowOf("The comment")).findByText("Noor Rahman");

  await chooseInMenu("Snooze", await rowOf("The comment"));
  await press("In 3 hours", await findDialog());
  await waitFor(() => expect(screen.queryByText("The comment")).toBeNull());
  // Three hours are 3 × 3,600,000 = 10,800,000 ms on the world's own clock, so the test doesn't
  // wait for real. Nothing is pressed afterwards: the row has to return unprompted.
  world.clock.advance(3 * 3_600_000);
  await rowOf("The comment");
});

test("a post to approve isn't done before it is approved", async () => {
  const { world } = await openScreen(PAGE, { world: fewItems() });
  const row = within(await rowOf("The approval"));
  row.getByText("Open");
  // The absence is checked only after "Open" was found in the row, so a row that hasn't loaded
  // can't pass.
  expect(row.queryByText("Mark as done")).toBeNull();
  const [item] = workItems(world).all(({ kind }) => kind === "approval");
  // The request goes past the screen and carries the item's current version, so that the refusal
  // isn't owed to a stale one.
  const path = `brand/10/social/work-items/${item!.id}/done`;
  expect((await signIn(USERS.owner, world).post(path, { lock_version: item!.lock_version })).status).toBe(422);
});

test("of two people who change one item the second is told, and sees the first's change", async () => {
  const { world } = await openScreen(PAGE, { world: fewItems() });
  const row = await rowOf("The mention");
  const [item] = workItems(world).all(({ kind }) => kind === "mention");
  const path = `brand/10/social/work-items/${item!.id}/assign`;
  // This write must come after the row is on screen. Made earlier, the screen would load the newer
  // version, and pressing "Mark as done" would meet no conflict.
  await signIn(USERS.socialSupport, world).post(path, { lock_version: 1, assignee_customer_id: 82 });
  await press("Mark as done", row);
  await screen.findByText("Someone else changed this item first. You now see the latest version.");
  await within(await rowOf("The mention")).findByText("Oskar Lind");
});

// Each entry holds a role, an item with the words its row must show, then a second item with its
// words, which that role can't mark as done.
test.each([
  ["socialSupport", "The dm", "Open", "The approval", "Needs an owner or admin"],
  ["socialCurator", "The mention", "Open", "The dm", "Needs the support role"],
  ["socialStats", "The comment", "Your role only lets you view this", "The dm", "Your role only lets you view this"],
] as const)("the %s finds %s with “%s”, and %s with “%s”", async (role, first, word, second, otherWord) => {
  await openScreen(PAGE, { as: USERS[role], world: fewItems() });
  await within(await rowOf(first)).findByText(word);
  const other = await rowOf(second);
  await within(other).findByText(otherWord);
  expect(within(other).queryByText("Mark as done")).toBeNull();
});
