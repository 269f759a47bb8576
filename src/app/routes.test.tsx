/*
 * Checks which page an address leads to, and what stands there when the user may not see it, the
 * item is missing or a load fails. The first test reads the route table alone; the others open a
 * screen and mostly judge it by its main heading. Some then change the data or the session while
 * the screen is open.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { removeCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { openScreen, press } from "@/test/screen";
import { USERS } from "../../local-api/seed.ts";
import { areaRoutes } from "./route-table";

test("no address has two pages", () => {
  const paths = areaRoutes.map(({ path }) => path);
  // `indexOf` gives the first place of a path, so in "/a", "/b", "/a" the third is left over and
  // reported.
  expect(paths.filter((path, place) => paths.indexOf(path) !== place)).toEqual([]);
});

/**
 * `getByRole` throws unless exactly one heading matches, so each use also checks that the page has
 * a single main heading.
 */
const heading = () => screen.getByRole("heading", { level: 1 }).textContent;

test.each([
  ["an event's editing page", "promoter", "/event/101/tickets"],
  ["an event's page for its managers", "promoter", "/event/101/bulk-invoices"],
  ["a brand's page for its admins", "promoter", "/brand/10/team"],
  ["somebody else's brand", "doorStaff", "/brand/11/events"],
  ["a page of the platform's staff", "owner", "/travel-earnings"],
] as const)("%s is refused by its address", async (_, role, path) => {
  await openScreen(path, { as: USERS[role] });
  expect(heading()).toMatch(/^Permission denied$/i);
});

// What comes first depends on the user: for support it is the orders page.
test("an event's bare address leads to the first of its pages that one may open", async () => {
  await openScreen("/event/101", { as: USERS.support });
  await screen.findByRole("heading", { level: 1, name: "Orders" });
});

test("a brand that doesn't exist is not found", async () => {
  // The address has the same shape as `/brand/10/events`, so it is the id and not the pattern that
  // leads to the 404.
  await openScreen("/brand/999/events");
  expect(heading()).toBe("404");
});

test("an event that a colleague has unpublished reads so in a tab that had it open", async () => {
  const { world } = await openScreen("/event/101/tickets");
  // Waiting for the old status first proves that the later one came from a new reading.
  await screen.findAllByText("Published");
  world.events.change("101", { status: "unpublished" });
  // The query library takes this event as the tab being looked at again, which is its cue to
  // refetch.
  fireEvent(window, new Event("visibilitychange"));
  await screen.findAllByText("Unpublished");
});

test("a brand that fails to load says so in place of its page, and can be asked for again", async () => {
  // The pattern ends right after the id, so requests for addresses below brand 10 are not made to
  // fail.
  await openScreen("/brand/10/events", {
    before: ({ failNext }) => failNext(/GET \/api\/brands\/10\/?$/, { times: 2 }),
  });
  expect(heading()).toMatch(/went wrong/i);
  await press(/try again/i);
  await screen.findByRole("heading", { level: 1, name: "Events" });
});

test("an unknown address stands in the menus only until the user signs out in another tab", async () => {
  await openScreen("/nowhere");
  expect(screen.getAllByRole("link", { name: "Events" })).not.toEqual([]);
  // Without the session cookie this tab is in the state that a sign-out elsewhere leaves behind.
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(screen.queryByRole("link", { name: "Events" })).toBeNull());
  expect(heading()).toBe("404");
});
