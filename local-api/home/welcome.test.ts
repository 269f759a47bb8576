import { expect, test } from "vitest";
import { methodsOf, paymentMethods } from "../banking/payment-methods/methods.ts";
import { SECOND } from "../clock.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

test("the welcome asks to connect payments only until they are", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  world.users.change(USERS.owner.id, { createdAt: world.now().toISOString() });
  for (const { id } of methodsOf(world, "10")) paymentMethods(world).remove(id);
  const welcome = async () => JSON.stringify((await api.get("me/welcome")).body);
  await welcome();
  world.clock.advance(3 * SECOND);
  expect(await welcome()).toContain("connect_payments");
  await api.post("brand/10/xendit/create_managed_account", { email: USERS.owner.email });
  expect(await welcome()).toMatch(/"steps":\[\{"key":"invite_team"/);
});

test("the welcome follows what has happened: nothing yet, an event on sale, tickets sold", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  world.users.change(USERS.owner.id, { createdAt: world.now().toISOString() });
  const events = world.events.all();
  for (const { id } of events) world.events.change(id, { status: "unpublished" });
  const headline = async () => (await api.get("me/welcome")).body.data.welcome?.headline;
  await headline();
  world.clock.advance(3 * SECOND);
  expect(await headline()).toMatch(/^Let's get/);
  world.events.change("101", { status: "published" });
  expect(await headline()).toMatch(/^Your tickets are selling/);
  for (const order of salesOf(world, "101").orders) order.tickets = [];
  expect(await headline()).toMatch(/ is on sale/);
});
