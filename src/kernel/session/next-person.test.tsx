/*
 * Checks where people go after signing in again, from a page they may not see and after a session
 * has ended. A sign-in is played by creating a session in the local API and setting its cookie,
 * which the open page has to notice by itself.
 */
import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { removeCookie, SESSION_COOKIE, setCookie } from "../api/cookies";

test("whoever signs in for a page that isn't theirs reads what it takes", async () => {
  const { world } = await openScreen("/brand/10/websites", { as: "visitor" });
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  setCookie(SESSION_COOKIE, world.sessions.create({ userId: USERS.promoter.id, pendingTwoFactor: false }).id);
  await screen.findByText("You need admin access to this brand to manage its website.");
});

// The person who had the page open returns to it; for others that path isn't theirs, and they
// start at "/".
test.each([
  ["the same person", USERS.owner, "/event/101/team", false],
  ["somebody else", USERS.doorStaff, "/", false],
  ["somebody else with a second factor", USERS.admin, "/", true],
])("once a session has ended, %s goes on where they want to", async (_, { id: userId }, path, hasTwoFactor) => {
  const { world } = await openScreen("/event/101/team");
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: hasTwoFactor }).id);
  // This session is created with its second factor pending, so the way on opens after the code.
  if (hasTwoFactor) await userEvent.type(await screen.findByLabelText("Code"), "246810{Enter}");
  await waitFor(() => expect(location.pathname).toBe(path));
});
