/*
 * Checks who is kept from which page of an event, by the role on the event, the page's path and
 * the user's staff standing.
 */
import { expect, test } from "vitest";
import { isEventAccessDenied } from "./event-access";

const member = { ksStaff: false, ksRole: null };

// Without a role on the event, only staff get in. The internal notes go by the staff role alone:
// an owner is refused there, and so is staff without the support role.
test.each([
  ["owner", "details", member, false],
  ["promoter", "details", member, true],
  ["promoter", "performance", member, false],
  ["limited_support", "orders", member, false],
  ["limited_support", "contact", member, true],
  ["support", "contact", member, false],
  ["support", "performance", member, true],
  ["owner", "notes", member, true],
  ["limited_support", "management/now-and-next", member, false],
  [undefined, "orders", member, true],
  [undefined, "details", { ksStaff: true, ksRole: "ksr_team" }, false],
  [undefined, "notes", { ksStaff: true, ksRole: "ksr_team" }, true],
  [undefined, "notes", { ksStaff: true, ksRole: "ks_support" }, false],
])("the role %s on the page %s, as %o, is denied: %s", (role, page, user, isDenied) => {
  expect(isEventAccessDenied({ self: { id: "1", role } }, `/event/5/${page}`, user)).toBe(isDenied);
});

test("another partner's event is denied even to its owner, but nothing while it loads", () => {
  // The partner is checked before the role, so ownership doesn't help; the fourth argument, for
  // loading, comes before both.
  const event = { self: { id: "1", role: "owner" }, externalEventPartner: "velmora" };
  expect(isEventAccessDenied(event, "/event/5/details", member)).toBe(true);
  expect(isEventAccessDenied(event, "/event/5/details", member, true)).toBe(false);
});
