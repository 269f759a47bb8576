/*
 * Checks through the signed-in test client that marking one walkthrough twice lists it once for
 * that user and leaves another user's list empty.
 */
import { expect, test } from "vitest";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

test("a seen walkthrough is remembered once, for its user's next session and for nobody else", async () => {
  const api = signIn();
  const mark = (user: { id: string }) =>
    api.as(user).post("me/walkthroughs/seen", { walkthrough_id: "dashboard-home-v1" });
  const seenBy = async (user: { id: string }) => (await api.as(user).get("me/walkthroughs")).data;

  expect((await mark({ id: "nobody" })).status).toBe(401);
  await mark(USERS.owner);
  // This second mark is what the single-entry expectation below puts to the test.
  await mark(USERS.owner);

  expect(await seenBy(USERS.owner)).toEqual({ seen: ["dashboard-home-v1"] });
  expect(await seenBy(USERS.admin)).toEqual({ seen: [] });
});
