/*
 * Checks the rewards from outside, through the HTTP routes of a seeded world, and from inside,
 * through its tables. Each test signs in as a seeded user, then acts by requests, by changing rows
 * directly or by moving the world's clock. Moving the clock sets off timers, while reading awards
 * or prizes can itself give what has been earned, so the order of steps within a test matters.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { unsubscribePathOf } from "../../messaging/unsubscribe.ts";
import { messagesOf } from "../../outside/messages.ts";
import { customers } from "../../sales/customers.ts";
import { salesOf } from "../../sales/ledger.ts";
import { refundOrder } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { toApiTime } from "../../times.ts";
import { scoresOf } from "./metrics.ts";
import { awards } from "./records.ts";

test("after sales only client support changes the ladder", async () => {
  const api = signIn(USERS.owner);
  // The event already has 3 here, so 2 is a real change and is refused, while sending 3 again
  // passes even after sales.
  const change = { referralTier1Sales: 2 };
  expect((await api.patch("events/101", change)).fields).toHaveProperty("referralTier1Sales");
  expect((await api.patch("events/101", { referralTier1Sales: 3 })).status).toBe(200);
  expect((await api.as(USERS.platformClientAdmin).patch("events/101", change)).status).toBe(200);
});

test("a boost multiplies what happened in its time", async () => {
  const api = signIn(USERS.owner);
  const best = () => Math.max(...scoresOf(api.world, { eventId: "102", metric: "tickets_bought" }).values());
  const before = best();
  // Spans all of the seeded sales, so the best score grows by exactly the multiplier.
  const always = { starts_at: "2000-01-01 00:00:00", ends_at: "2100-01-01 00:00:00" };
  await api.post("events/102/rewards/boosts", {
    name: "Triple",
    metrics: ["tickets_bought"],
    multiplier: 3,
    ...always,
  });
  expect(best()).toBe(3 * before);
});

test("buyers refer their friends, not themselves, and nobody once the links are switched off", async () => {
  const { app, world } = signIn(USERS.owner);
  const event = world.events.find("101")!;
  // Any buyer will do as the friend whose link is used.
  const friend = salesOf(world, event.id).orders[0]!.customerId;
  async function referrerOf(email: string) {
    const body = new URLSearchParams({ email, "tickets-202": "1" });
    await app.request(shopPathOf(event, { friend }), { method: "POST", body });
    // Reads the newest order, so it relies on the request before it having placed one.
    return salesOf(world, event.id).orders.at(-1)!.referrerId;
  }
  expect(await referrerOf("robin@post.example")).toBe(friend);
  // Buying through one's own link is recognised by the e-mail address, and the order then has no
  // referrer.
  expect(await referrerOf(customers(world).find(friend)!.email)).toBeUndefined();
  // The path still names the friend afterwards; the event's flag alone makes the checkout ignore
  // it.
  world.events.change(event.id, { flagDisableReferral: true });
  expect(await referrerOf("robin@post.example")).toBeUndefined();
});

test.each([
  ["once sales have ended", {}, 3],
  ["never at a cancelled event", { flagCancelled: true }, 0],
  ["not before a postponed event has its new day", { flagPostponed: true }, 0],
])("a ranked prize is given %s", async (_, change, count) => {
  const api = signIn(USERS.owner);
  // The second seeded prize is ranked with a target of 3, hence three winners when nothing stands
  // in the way.
  const winners = async () => (await api.get("events/101/rewards/awards?prize_id=2")).data.awards;
  expect(await winners()).toHaveLength(0);
  api.world.events.change("101", change);
  // Goes past the end of sales, which is the moment of this prize.
  api.world.clock.advance(11 * DAY);
  // Collected before the awards are asked for below. Asking would give the prize too, so this
  // shows that the timer gave it and wrote the e-mails.
  const told = messagesOf(api.world).all(({ subject }) => subject === "You've won: Backstage tour");
  expect([told.length, (await winners()).length]).toEqual([count, count]);
});

test("a prize that nobody has won is decided anew on another day, and one that is won isn't", async () => {
  const api = signIn(USERS.owner);
  const path = "events/101/rewards/prizes";
  const winners = async (id: string) => (await api.get(`events/101/rewards/awards?prize_id=${id}`)).data.awards.length;
  const dayIn = (days: number) => toApiTime(+api.world.now() + days * DAY);
  // "custom" is none of the known presets, so the prize's own award_at decides.
  const onDay = { award_moment: "at_moment", award_at_preset: "custom", award_at: dayIn(1) };
  // Nobody reaches 1000 tickets, so the first day passes without a winner.
  const prize = { name: "Guitar", metric: "tickets_bought", target_value: 1000, ...onDay };
  const { id } = (await api.post(path, prize)).data;
  api.world.clock.advance(2 * DAY);
  expect(await winners(id)).toBe(0);
  // Nobody has won, so the new day opens the prize again, now with a target that some buyers
  // reach.
  await api.patch(`${path}/${id}`, { award_at: dayIn(1), target_value: 4 });
  api.world.clock.advance(2 * DAY);
  const count = await winners(id);
  expect(count).toBeGreaterThan(0);
  // A target of 1 would bring in more winners if the prize were judged once more. The same count
  // shows that it stays closed.
  await api.patch(`${path}/${id}`, { award_at: dayIn(1), target_value: 1 });
  api.world.clock.advance(2 * DAY);
  expect(await winners(id)).toBe(count);
});

test("cash back that has been paid is due no more, and none is for what an event pass paid", async () => {
  const api = signIn(USERS.owner);
  const referrers = async (): Promise<{ referrer_id: string; original_price: number; refund_due: number }[]> =>
    (await api.get("events/101/relationships/referrals/")).data.referrers;
  // Picks a referrer with cash back below the full price, so there is something to pay back and
  // the order isn't free altogether.
  const isEarned = ({ original_price, refund_due }: Awaited<ReturnType<typeof referrers>>[number]) =>
    refund_due > 0 && refund_due < original_price;
  const { referrer_id: id, refund_due: earned } = (await referrers()).find(isEarned)!;
  const due = async () => (await referrers()).find(({ referrer_id }) => referrer_id === id)!.refund_due;
  const order = salesOf(api.world, "101").orders.find(({ customerId }) => customerId === id)!;
  // Amounts are in minor units: 100 is 1 in the figures shown, so 1 less is due.
  refundOrder(api.world, order, { parts: order.tickets, amount: 100 });
  expect(await due()).toBeCloseTo(earned - 1);
  // Pays the rest. With 12 earned that is 1200 - 100 = 1100.
  refundOrder(api.world, order, { parts: order.tickets, amount: Math.round(earned * 100) - 100 });
  expect(await due()).toBe(0);
  // Undoes the refunds, so the last step can only be explained by the way of payment.
  for (const ticket of order.tickets) ticket.refunded = 0;
  expect(await due()).toBe(earned);
  order.paymentMethod = "Event pass";
  expect(await due()).toBe(0);
});

test("an event counts as attended once it has taken place, which a cancelled one never does", () => {
  const { world } = signIn(USERS.owner);
  const { customerId } = salesOf(world, "101").orders[0]!;
  // A customer who has attended nothing may be absent from the scores, which reads as 0.
  const attended = () => scoresOf(world, { brandId: "10", metric: "events_attended" }).get(customerId) ?? 0;
  const before = attended();
  // Takes the clock past the end of event 101, which adds one to the count.
  world.clock.advance(11 * DAY);
  expect(attended()).toBe(before + 1);
  // Cancelling afterwards takes the attendance back, because scores are worked out anew on each
  // call.
  world.events.change("101", { flagCancelled: true });
  expect(attended()).toBe(before);
});

test("whoever has won by tickets that are refunded since is marked", async () => {
  const api = signIn(USERS.owner);
  api.world.clock.advance(11 * DAY);
  const marked = async () =>
    (await api.get("events/101/rewards/awards?prize_id=2")).data.awards.map(
      (award: { below_target_now: boolean }) => award.below_target_now,
    );
  expect(await marked()).toEqual([false, false, false]);
  // The earliest award in the table is the last one in the answer, which is why the mark is
  // expected in third place.
  const { customerId } = awards(api.world).all(({ prize }) => prize.id === "2")[0]!;
  // Refunding all that this winner's link has brought takes their score below the target; the
  // award stays and is merely marked.
  const brought = salesOf(api.world, "101").orders.filter(({ referrerId }) => referrerId === customerId);
  for (const order of brought) refundOrder(api.world, order, { parts: order.tickets });
  expect(await marked()).toEqual([false, false, true]);
});

test("only those are told that one more wins a prize who can still win it", async () => {
  const api = signIn(USERS.owner);
  const prize = { name: "Poster", metric: "tickets_bought", target_value: 2, award_moment: "as_soon_as_reached" };
  const made = await api.post("events/101/rewards/prizes", prize);
  const countOf = async () => (await api.get(`events/101/rewards/prizes/${made.data.id}/nudge-audience`)).data.count;
  // Taken before the prize is judged: it counts the buyers with one ticket, who are one short of
  // the target of 2.
  const close = await countOf();
  // Asked for its side effect: reading the awards gives the prize to those who have reached it.
  await api.get("events/101/rewards/awards");
  const [winner] = awards(api.world).all(({ prize: won, context }) => won.name === prize.name && context.value === 2);
  const [order] = salesOf(api.world, "101").orders.filter(({ customerId }) => customerId === winner!.customerId);
  // Brings the winner from 2 down to 1, the score of somebody who is close. The count stays the
  // same because they have had the prize already.
  refundOrder(api.world, order!, { parts: [order!.tickets[0]!] });
  expect(await countOf()).toBe(close);
  // Somebody with a score of 1 is in the audience, so unsubscribing them must lower the count by
  // exactly one.
  const [reader] = [...scoresOf(api.world, { eventId: "101", ...prize })].find(([, score]) => score === 1)!;
  await api.app.request(unsubscribePathOf(api.world, "10", customers(api.world).find(reader)!.email), {
    method: "POST",
  });
  expect(await countOf()).toBe(close - 1);
  // By now the event is no longer on sale, so nobody can buy the ticket they lack.
  api.world.clock.advance(11 * DAY);
  expect(await countOf()).toBe(0);
});

test("guests without an address are no customers, and win nobody a prize", async () => {
  const api = signIn(USERS.owner);
  const prize = { name: "Poster", metric: "tickets_bought", target_value: 2, award_moment: "as_soon_as_reached" };
  await api.post("events/101/rewards/prizes", prize);
  const guest = { first_name: "Jo", last_name: "Plaster" };
  // Two tickets are enough for the target of 2, so the award would be given if guests counted as
  // buyers.
  const item = { ...guest, ticketTypeID: "204", quantity: 2, ticketHolders: [guest, guest] };
  await api.post("events/101/guest-tickets", { items: [item] });
  // The order keeps the guest's name but has the address of the user who issued it, and its
  // customer is that user.
  const { billing, customerId } = salesOf(api.world, "101").orders.at(-1)!;
  expect([billing, customers(api.world).find(customerId)]).toMatchObject([
    { firstName: "Jo", email: USERS.owner.email },
    { firstName: "Mara", email: USERS.owner.email },
  ]);
  // Has the prize judged before the table is looked at; without it the empty list would prove
  // nothing.
  await api.get("events/101/rewards/awards");
  expect(awards(api.world).all((award) => award.customerId === customerId)).toEqual([]);
});

test("only managers learn who the referrers are", async () => {
  // This user may see the revenue but not manage the event, so the figures come without the
  // referrers, and the awards are refused.
  const api = signIn(USERS.stats);
  const { data } = await api.get("events/101/relationships/referrals/");
  expect(data.statistics.refunds_due).toBeGreaterThan(0);
  expect(data.referrers).toEqual([]);
  expect((await api.get("events/101/rewards/awards")).status).toBe(403);
});

test("a new event has the usual cash back, whose top is the whole price", async () => {
  const api = signIn(USERS.owner);
  // No ladder is sent with the new event, so the tiers in the answer are the default ones.
  const startDate = "2090-05-01T19:00:00";
  const { data: event } = await api.post("events", {
    displayName: "Harvest",
    owner: "10",
    startDate,
    endDate: "2090-05-01T23:00:00",
  });
  const { data } = await api.get(`events/${event.id}/relationships/referrals/`);
  expect(data.statistics.referral_tiers).toEqual([
    { sales: 3, percentage: 20 },
    { sales: 6, percentage: 50 },
    { sales: 10, percentage: 100 },
  ]);
});
