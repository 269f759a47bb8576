/*
 * Walks the welcome of a new organiser through its steps and its headlines. Each test first makes
 * the user new, asks once to start the waiting time and moves the clock past it, then changes the
 * world bit by bit and asks again.
 */
import { expect, test } from "vitest";
import { methodsOf, paymentMethods } from "../banking/payment-methods/methods.ts";
import { SECOND } from "../clock.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { joinTeam, ownTeamOf, permissions } from "../teams.ts";
import { signIn } from "../test-client.ts";

test("the welcome asks to connect payments and to invite a team only until that is done", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  // Only an account younger than 30 days gets a welcome, so the seeded one is made new.
  world.users.change(USERS.owner.id, { createdAt: world.now().toISOString() });
  for (const { id } of methodsOf(world, "10")) paymentMethods(world).remove(id);
  for (const { id, userId } of ownTeamOf(world, "brand", "10"))
    if (userId !== USERS.owner.id) permissions(world).remove(id);
  const steps = async () => (await api.get("me/welcome")).body.data.steps?.map(({ key }: { key: string }) => key);
  // This first request creates the row whose waiting time starts now; advancing the clock without
  // it would change nothing.
  await steps();
  // One second more than the two that the welcome stays pending.
  world.clock.advance(3 * SECOND);
  expect(await steps()).toEqual(["connect_payments", "invite_team"]);
  await api.post("brand/10/xendit/create_managed_account", { email: USERS.owner.email });
  expect(await steps()).toEqual(["invite_team"]);
  // The second member brings the team to the size at which the step goes.
  joinTeam(world, USERS.admin.id, "brand", "10", "admin");
  expect(await steps()).toEqual([]);
});

test("the welcome follows what has happened: nothing yet, an event on sale, tickets sold, all over", async () => {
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
  // Without tickets the orders add up to 0 sold, so the headline falls back from selling to on
  // sale.
  for (const order of salesOf(world, "101").orders) order.tickets = [];
  expect(await headline()).toMatch(/ is on sale/);
  world.events.change("101", { flagCancelled: true });
  expect(await headline()).toMatch(/^What comes next/);
  // The cancellation is taken back, so that only the past dates can bring this headline.
  world.events.change("101", {
    flagCancelled: false,
    startDate: "2026-01-10 19:00:00",
    endDate: "2026-01-10 23:00:00",
  });
  expect(await headline()).toMatch(/^What comes next/);
});
