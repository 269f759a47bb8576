/*
 * Pins slugs, redirects and built addresses down as literal strings, so a changed slug shows up
 * here as a broken address.
 */
import { expect, test } from "vitest";
import { legacySlugRedirect, sectionAddress, tabFromSlug } from "./sections";

test.each([
  ["today", "dashboard"],
  ["dashboard", "dashboard"],
  ["run-of-show", "run_of_show"],
  ["films", "cfp"],
  ["run_of_show", undefined],
  ["", undefined],
])("the slug %j opens %s", (slug, key) => expect(tabFromSlug(slug)).toBe(key));

// In the gate row the query already names a view, so that view wins over the one the map would
// add.
test.each([
  ["deliveries", "", "arrivals?view=bookings"],
  ["gate", "?view=log&x=1", "arrivals?view=log&x=1"],
  ["show-day", "", "now-and-next"],
  ["today", "", null],
])("the older address %s%s leads to %s", (slug, query, address) =>
  expect(legacySlugRedirect(slug, query)).toBe(address),
);

test("a section's address carries its own query", () => {
  expect(sectionAddress("7", "passes", { desk: "hand-out" })).toBe("/event/7/management/accreditation?desk=hand-out");
});
