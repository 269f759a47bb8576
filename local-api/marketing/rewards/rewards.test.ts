import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { scoresOf } from "./metrics.ts";

test("after sales only client support changes the ladder", async () => {
  const api = signIn(USERS.owner);
  const change = { referralTier1Sales: 2 };
  expect((await api.patch("events/101", change)).fields).toHaveProperty("referralTier1Sales");
  expect((await api.patch("events/101", { referralTier1Sales: 3 })).status).toBe(200);
  expect((await api.as(USERS.platformClientAdmin).patch("events/101", change)).status).toBe(200);
});

test("a boost multiplies what happened in its time", async () => {
  const api = signIn(USERS.owner);
  const best = () => Math.max(...scoresOf(api.world, { eventId: "102", metric: "tickets_bought" }).values());
  const before = best();
  const always = { starts_at: "2000-01-01 00:00:00", ends_at: "2100-01-01 00:00:00" };
  await api.post("events/102/rewards/boosts", {
    name: "Triple",
    metrics: ["tickets_bought"],
    multiplier: 3,
    ...always,
  });
  expect(best()).toBe(3 * before);
});

test("a ranked prize is given once sales have ended", async () => {
  const api = signIn(USERS.owner);
  const winners = async () => (await api.get("events/101/rewards/awards?prize_id=2")).data.awards;
  expect(await winners()).toHaveLength(0);
  api.world.clock.advance(11 * DAY);
  expect(await winners()).toHaveLength(3);
});

test("only managers learn who the referrers are", async () => {
  const api = signIn(USERS.stats);
  const { data } = await api.get("events/101/relationships/referrals/");
  expect(data.statistics.refunds_due).toBeGreaterThan(0);
  expect(data.referrers).toEqual([]);
  expect((await api.get("events/101/rewards/awards")).status).toBe(403);
});

test("a new event has the usual cash back, whose top is the whole price", async () => {
  const api = signIn(USERS.owner);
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
