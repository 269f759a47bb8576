/*
 * Tests the folder and draft helpers on plain values, then the access rules through the local API
 * and the rendered pages. The edit cases follow the path of a real save: draftOf, changedFields,
 * then toMarketingAssetPayload. The later tests sign in as different users of the seed data, and
 * those that need another state of affairs change the world or its clock instead of mocking calls.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { changedFields, draftOf, visibilityOf } from "./asset-draft";
import { folderOptions, latestFolderActivity } from "./folders";
import { toMarketingAssetPayload, type Folder } from "./marketing-assets";

/**
 * Takes a single digit, as the zero before it is fixed. The text names no zone and is read as UTC.
 */
const day = (number: number) => `2027-03-0${number} 00:00:00`;

test("a folder is as recent as the latest change at any depth, even where parents form a loop", () => {
  // "soon" can't be read as a date, so "inner" falls back to its createdAt. "loop" and "back" are
  // each other's parent, which must not hang the walk.
  const folders = [
    { id: "top", parentFolderId: null, createdAt: day(1) },
    { id: "inner", parentFolderId: "top", createdAt: day(2), updatedAt: "soon" },
    { id: "loop", parentFolderId: "back" },
    { id: "back", parentFolderId: "loop", updatedAt: day(3) },
  ];
  // The change on day 5 in "inner" has to reach "top" as well. The one on day 9 lies in a folder
  // that isn't in the list and must count nowhere.
  const assets = [
    { folderId: "inner", updatedAt: day(5) },
    { folderId: "gone", updatedAt: day(9) },
  ];
  // Date.UTC counts months from 0, so 2 is March.
  const [third, fifth] = [Date.UTC(2027, 2, 3), Date.UTC(2027, 2, 5)];
  expect(Object.fromEntries(latestFolderActivity(folders, assets))).toEqual({
    top: fifth,
    inner: fifth,
    loop: third,
    back: third,
  });
  // Moving "top" rules out "top" itself and "inner" below it, which leaves nowhere to go.
  expect(folderOptions(folders.slice(0, 2) as Folder[], "top")).toEqual([]);
});

// The years 2020 and 2120 lie far to either side of the present, as these cases run on the real
// clock. In the third, isLive overrules a date long past.
test.each([
  [{ visibleFrom: "2020-01-01 00:00:00" }, "visible"],
  [{ visibleFrom: "2120-01-01 00:00:00" }, "scheduled"],
  [{ visibleFrom: "2020-01-01 00:00:00", isLive: false }, "scheduled"],
  [{ visibleFrom: "2020-01-01 00:00:00", isHidden: true }, "hidden"],
])("an asset of which the server says %j is %s", (asset, visibility) => {
  expect(visibilityOf(asset)).toBe(visibility);
});

// Each row holds an asset, an edit and the exact payload, so a field sent without need fails the
// test too. In the last row the leftover date must be cleared along with the hiding.
test.each([
  [{}, { visibility: "hidden" }, { is_hidden: true }],
  [{ folderId: "7" }, { folderId: "" }, { folder_id: null }],
  [{ visibleFrom: day(5) }, { title: "Flyer " }, { title: "Flyer" }],
  [{ visibleFrom: day(5) }, { visibility: "visible" }, { visible_from: null }],
  [{ visibleFrom: day(5), isHidden: true }, { visibility: "visible" }, { is_hidden: false, visible_from: null }],
] as const)("an asset %o edited to %o sends %o", (asset, edit, payload) => {
  const before = draftOf(asset);
  expect(toMarketingAssetPayload(changedFields(before, { ...before, ...edit }))).toEqual(payload);
});

test("a promoter gets an asset, and the news of it, only once it is live", async () => {
  const api = signIn(USERS.owner);
  const promoter = api.as(USERS.promoter);
  // Asks for the "manage" view on purpose: even there the promoter must not find the asset before
  // its time.
  const seen = async () => JSON.stringify((await promoter.get("events/101/marketing-assets?view=manage")).body);
  await api.patch("events/101/marketing-assets/712", { notify_on_go_live: true });
  expect(await seen()).not.toContain("Line-up reveal");
  expect((await promoter.patch("events/101/marketing-assets/712", { visible_from: null })).status).toBe(403);
  // There may be no message at all yet, hence the empty subject to fall back on.
  expect(lastMessageTo(api.world, USERS.promoter.email)?.subject ?? "").not.toContain("Line-up reveal");
  // Only the clock moves here; no request makes the asset live.
  api.world.clock.advance(4 * DAY);
  expect(await seen()).toContain("Line-up reveal");
  expect(lastMessageTo(api.world, USERS.promoter.email)?.subject).toContain("Line-up reveal");
});

test("a deleted folder leaves what was in it", async () => {
  const { user } = await openScreen("/event/101/marketing-assets");
  await press(/: Social$/);
  await user.click(await screen.findByText("Delete folder"));
  await press("Delete folder");
  expect(await screen.findByText("Support act")).toBeTruthy();
  expect(screen.getByRole("link", { name: /^Stories/ })).toBeTruthy();
});

test("support staff, who only look, aren't sent to where assets are edited", async () => {
  await openScreen("/event/101/marketing-assets/download", { as: USERS.platformSupport });
  // Waits for an asset to show first, since a link is also absent from a page that is still
  // loading.
  await screen.findByText("On sale now");
  expect(screen.queryByRole("link", { name: "Add and edit assets" })).toBeNull();
});

test("nobody is asked to share a cancelled event", async () => {
  const world = new World();
  // Changed before the screen opens, so that the page loads the event as already cancelled.
  world.events.change("101", { flagCancelled: true });
  await openScreen("/event/101/marketing-assets/download", { as: USERS.promoter, world });
  await screen.findByText("This event is cancelled.");
  expect(screen.queryByText("Your promoter link")).toBeNull();
});
