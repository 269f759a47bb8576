import { waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { removeCookie, SESSION_COOKIE, setCookie } from "../api/cookies";

test.each([
  ["the same person", USERS.owner, "/event/101/team"],
  ["somebody else", USERS.doorStaff, "/"],
])("once a session has ended, %s goes on where they want to", async (_, { id: userId }, path) => {
  const { world } = await openScreen("/event/101/team");
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: false }).id);
  await waitFor(() => expect(location.pathname).toBe(path));
});
