/*
 * Checks the plain functions behind the home page without rendering it: grid sizing, which events
 * are shown, which quick actions are offered, and how invitations and the welcome are read from
 * raw data. Events are built by one small helper that varies the role and status.
 */
import { expect, test } from "vitest";
import { testUser } from "@/test/users";
import { calculateEventsPerRow, isShownOnHome } from "./home-grid";
import { toPendingInvitation } from "../invitations/pending-invitations";
import { offeredActions } from "../quick-actions/quick-actions";
import { testEvent } from "@/test/events";
import { toPersonalisedWelcome } from "../welcome/personalised-welcome";

// With 300px cards and 20px gaps, 1000px gives floor(1020 / 320) = 3 columns, and 4000px gives 12,
// capped at 5. At 200px the fit is 0, raised to one column; a single row then still shows 2 cards,
// while the unrestricted grid takes its one-column limit of 4.
test.each([
  [1000, true, { columns: 3, visible: 3 }],
  [200, true, { columns: 1, visible: 2 }],
  [4000, true, { columns: 5, visible: 5 }],
  [200, false, { columns: 1, visible: 4 }],
])("a grid %i px wide (single row: %s)", (width, showSingleRowOnly, expected) => {
  const sizing = { minCardWidth: 300, gridGap: 20, maxEventsPerRow: 5, singleColumnVisibleLimit: 4, showSingleRowOnly };
  expect(calculateEventsPerRow(width, sizing)).toEqual(expected);
});

/**
 * Status defaults to published, so a test that names only a role is about the role alone.
 */
const as = (role: string, status = "published") => testEvent("7", { status, self: { id: "1", role } });

test("an unpublished event is on the home of its admins and of support, not on a promoter's", () => {
  expect(isShownOnHome(as("promoter", "unpublished"), testUser())).toBe(false);
  expect(isShownOnHome(as("promoter"), testUser())).toBe(true);
  expect(isShownOnHome(as("admin", "draft"), testUser())).toBe(true);
  expect(isShownOnHome(as("", "draft"), testUser({ ksRole: "ks_support" }))).toBe(true);
});

test("quick actions follow the user's roles; somebody without anything yet sees an organiser's", () => {
  // Each role becomes one event held in that role, so no arguments means an empty event list. The
  // brands are empty throughout.
  const offered = (...roles: string[]) =>
    offeredActions(
      testUser(),
      roles.map((role) => as(role)),
      [],
    ).map(({ id }) => id);
  // toEqual on the ids also fixes their order, which the panel relies on when it looks at the
  // first action.
  expect(offered("promoter")).toEqual(["copy-promoter-link", "view-my-sales", "view-my-commission"]);
  expect(offered("curator", "support")).toEqual(["issue-guest-ticket", "send-invitation", "view-orders"]);
  expect(offered("staff")).toEqual([]);
  expect(offered()).toEqual(expect.arrayContaining(["issue-guest-ticket", "import-network-pixel"]));
});

test("an invitation is read from either spelling, and dropped without an id or a name", () => {
  // The id arrives as the string "4" and must come out as a number; a missing resourceId becomes 0
  // and a missing brand name null.
  expect(toPendingInvitation({ id: "4", resource_name: "Quiz", invitedBy: "Mara" })).toMatchObject({
    id: 4,
    resourceName: "Quiz",
    resourceId: 0,
    invitedBy: "Mara",
    brandName: null,
  });
  expect([{ resourceName: "Quiz" }, { id: 4 }].map(toPendingInvitation)).toEqual([null, null]);
});

test("a welcome keeps only what can be shown and followed safely", () => {
  // Each field holds something to be rejected or trimmed: an unlisted status, a string where a
  // boolean belongs, a fifth achievement, a javascript: address. The step key "constructor" exists
  // on every plain object by inheritance, so a careless lookup would find a value for it.
  const welcome = toPersonalisedWelcome({
    status: "thinking",
    confidence: "high",
    refreshing: "true",
    company: { achievements: ["a", "b", "c", "d", "e"] },
    sources: [{ url: "javascript:alert(1)" }, { url: "https://hall.example/" }],
    steps: [{ key: "create_event" }, { key: "invite_team" }, { key: "constructor" }],
  });
  expect(welcome).toMatchObject({
    status: "none",
    confidence: null,
    refreshing: false,
    company: { achievements: ["a", "b", "c", "d"] },
    sources: [{ url: "https://hall.example/", title: "" }],
    steps: [{ path: "/events/new" }],
  });
});
