import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { removeCookie, SESSION_COOKIE, setCookie } from "../api/cookies";

test.each([
  ["the same person", USERS.owner, "/event/101/team", false],
  ["somebody else", USERS.doorStaff, "/", false],
  ["somebody else with a second factor", USERS.admin, "/", true],
])("once a session has ended, %s goes on where they want to", async (_, { id: userId }, path, hasTwoFactor) => {
  const { world } = await openScreen("/event/101/team");
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: hasTwoFactor }).id);
  if (hasTwoFactor) await userEvent.type(await screen.findByLabelText("Code"), "246810{Enter}");
  await waitFor(() => expect(location.pathname).toBe(path));
});
