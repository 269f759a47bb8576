/*
 * These tests check the fan graph from both ends: its pure helpers are called with small hand-made
 * fans, and the whole screen is driven through clicks and texts. The helper tests expect exact
 * labels, radii, ids and positions, so a change to the drawing's measures shows up here as changed
 * numbers. The screen tests open an address with `openScreen`, act as a user would, and wait for
 * texts to appear.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { hubOf, labelledFans, nodeLabel, nodeRadius, spreadOut } from "./fan-graph";
import { stageOf } from "./friend-groups";

// The label falls back from username to name to the id after a "#". The expected radius goes from
// 6 without a score to 12 at 0.5 and 18 at 1.8.
test.each([
  [{ id: 4, username: "emma", name: "Emma", influenceScore: 1.8 }, "@emma", 18],
  [{ id: 4, username: "", name: "Emma", influenceScore: 0.5 }, "Emma", 12],
  [{ id: 4, username: "", name: "", influenceScore: null }, "#4", 6],
])("the fan %j is drawn as %s with radius %i", (fan, label, radius) => {
  expect([nodeLabel(fan), nodeRadius(fan)]).toEqual([label, radius]);
});

test("a group's hub is its first member with the most ties, and nobody where they aren't known", () => {
  // Each index becomes a `socialUserId`, so members 2 and 3 tie at 0.7 and the earlier one must
  // win. `toBe` asks for the very same object, not an equal one. The slice leaves just the member
  // whose centrality is null, so there is no hub.
  const members = [null, 0.2, 0.7, 0.7].map((centrality, socialUserId) => ({ socialUserId, centrality }) as never);
  expect(hubOf(members)).toBe(members[2]);
  expect(hubOf(members.slice(0, 1))).toBeUndefined();
});

test("a search is over under any word that doesn't say that it goes on", () => {
  // `stageOf` names only "failed" itself and leaves every other word to `isAtWork`, which is why
  // "completed" and "done" both come out as ready.
  const stages = ["queued", "completed", "done", "failed"].map((status) => stageOf({ status }));
  expect([stageOf(undefined), ...stages]).toEqual(["none", "running", "ready", "ready", "failed"]);
});

test("names in the drawing don't cover each other: the most influential fan keeps theirs", () => {
  // Fans 0 and 1 stand 50 apart, too close for two long names, so 0.9 wins over 0.2. Fan 2 stands
  // at 300 and keeps its name although its score is lower than that of fan 1.
  const fans = [0.2, 0.9, 0.4].map((influenceScore, id) => ({ id, username: "a.long.name", name: "", influenceScore }));
  const places = new Map([10, 60, 300].map((x, id) => [id, { x, y: 50 }]));
  expect([...labelledFans(fans, places)]).toEqual([1, 2]);
});

test("circles that would cover the tie between them move apart, and the others stay", () => {
  const fans = [1, 2, 3].map((id) => ({ id, influenceScore: null }));
  // The first two circles start 4 apart around a middle of 52. Each is moved 15 away from it, to
  // 37 and 67, while the one at 300 has room and stays.
  const spread = spreadOut(fans, new Map([50, 54, 300].map((x, at) => [at + 1, { x, y: 50 }])));
  expect([...spread.values()].map(({ x }) => Math.round(x))).toEqual([37, 67, 300]);
});

test("a failed search can be tried again, and ends in the groups of the account's fans", async () => {
  await openScreen("/brand/10/social/graph?account_id=3");
  await press("Try again");
  await screen.findByText("Looking for friend groups");
  const { world } = await openScreen("/brand/10/social/graph?account_id=2");
  await press("Find friend groups");
  await screen.findByText("Looking for friend groups");
  // The search runs on the clock of this screen's own world, so moving it by 30 seconds ends the
  // search without a real wait.
  world.clock.advance(30_000);
  expect((await screen.findAllByText("Closeness")).length).toBeGreaterThan(3);
});

test("the members of a group, and the ties of one fan, can be read", async () => {
  const { user } = await openScreen("/brand/10/social/graph");
  await user.click((await screen.findAllByRole("button", { name: /^View fans:/ }))[0]!);
  const dialog = await findDialog();
  expect(within(dialog).getAllByText("Most connected")).toHaveLength(1);
  expect(within(dialog).getAllByRole("listitem")).toHaveLength(5);
  await user.keyboard("{Escape}");
  await user.click(screen.getByRole("tab", { name: "Map" }));
  // The map's fan buttons are found by being collapsed and by a name ending in "friends"; pressing
  // one brings up that fan's ties.
  const [fan] = await screen.findAllByRole("button", { expanded: false, name: /friends$/ });
  await user.click(fan!);
  await waitFor(() => expect(screen.getAllByText(/on the same posts$/).length).toBeGreaterThan(1));
});
