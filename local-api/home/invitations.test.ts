/*
 * Checks that accepting invitations asks for a mailed code once per address, and again after the
 * user's address changes.
 */
import { expect, test } from "vitest";
import { inviteToTeam } from "../auth/team-invitations.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

test("one mailed code proves an address for all its invitations, and for no other address", async () => {
  const { world, get, post } = signIn(USERS.promoter);
  const { email } = world.users.find(USERS.promoter.id)!;
  const invite = (to: string) =>
    inviteToTeam(world, { resourceType: "event", resourceId: "105", role: "staff", email: to });
  invite(email);
  // Takes whichever invitation is first in the list, so calling it again accepts the next one.
  const accept = async (code?: string) =>
    (await post(`me/invitations/${(await get("me/invitations")).data[0].id}/accept`, { code })).status;
  expect(await accept()).toBe(422);
  await post("me/invitations/code");
  // The second call sends no code: the first has already proved the address.
  expect([await accept(lastMessageTo(world, email)!.code), await accept()]).toEqual([204, 204]);

  // The earlier proof is still stored, but for the old address.
  world.users.change(USERS.promoter.id, { email: "somebody.else@promoters.example" });
  invite("somebody.else@promoters.example");
  expect(await accept()).toBe(422);
});
