import { expect, test } from "vitest";
import { SECOND } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

test("the welcome asks to connect payments only until they are", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  world.users.change(USERS.owner.id, { createdAt: world.now().toISOString() });
  world.brands.change("10", { flagIsStripeConnected: false, accountNumber: "" });
  const welcome = async () => JSON.stringify((await api.get("me/welcome")).body);
  await welcome();
  world.clock.advance(3 * SECOND);
  expect(await welcome()).toContain("connect_payments");
  world.brands.change("10", { flagIsStripeConnected: true });
  expect(await welcome()).toMatch(/"steps":\[\{"key":"invite_team"/);
});
