/*
 * Sets automations up over the API, moves the world's clock on and then reads which campaigns came
 * of it. Nothing waits for real time: advancing the clock runs the looks that watchAutomations has
 * planned. The order of steps within a test matters, because an automation fires only for a moment
 * that falls between two looks while it is active. The cases rest on the days of the seeded
 * events, above all 101.
 */
import { expect, test } from "vitest";
import { DAY, HOUR } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { toApiTime } from "../../times.ts";
import { campaigns } from "../records.ts";
import { fromRecipe } from "./records.ts";

const PATH = "brands/10/messaging/automations";

function start() {
  const api = signIn(USERS.owner);
  // Values come last, so a test names only what differs from the recipe, and the recipe's "active"
  // status holds unless it is overridden.
  const setUp = (values: object, recipe = "event_reminder") => api.post(PATH, { ...fromRecipe(recipe), ...values });
  // Failed campaigns count as well, so tests that care look at the status. Automation "1" is the
  // seeded thank-you, left out so that only what a test set up is seen.
  const sentFor = (eventId: string) =>
    campaigns(api.world).all((one) => !!one.automationId && one.automationId !== "1" && one.event_id === eventId);
  return { api, setUp, sentFor };
}

test("an event's own reminder goes out once, and the one for all events not even after it is paused", async () => {
  const { api, setUp, sentFor } = start();
  await setUp({});
  const own = (await setUp({ event_id: "101", offset_minutes: -5 * 24 * 60, subject: "Ours" })).data;
  const { automations } = (await api.get(`${PATH}?event_id=101`)).data;
  expect(automations.slice(0, 2)).toMatchObject([{ replaced_by: null }, { replaced_by: { scope: "event" } }]);

  // Takes the clock past the own reminder, due five days before the start, but not yet to the
  // general one, due one day before.
  api.world.clock.advance(6 * DAY);
  await api.patch(`${PATH}/${own.id}`, { status: "paused", version: own.version });
  // The general reminder's moment passes now. With the own one paused, replacementOf no longer
  // holds it back; hasGoneOut does, since the run of a narrower version counts for it.
  api.world.clock.advance(6 * DAY);
  expect(sentFor("101")).toMatchObject([{ subject: "Ours", status: "sent", origin: "automation" }]);
  expect(sentFor("107")).toEqual([]);
  expect((await api.get(`${PATH}/${own.id}`)).data).toMatchObject({ runs_count: 1 });
});

// The other way round, a broader version's run doesn't block a narrower one. The general reminder
// has gone by day 9, and the own one, three hours before the start, falls within the day after.
test("an event's own reminder goes out, too, when it is set up after the one for all events has gone", async () => {
  const { api, setUp, sentFor } = start();
  await setUp({});
  api.world.clock.advance(9 * DAY);
  await setUp({ event_id: "101", offset_minutes: -3 * 60, subject: "Ours" });
  api.world.clock.advance(DAY);
  expect(sentFor("101")).toMatchObject([{ status: "sent" }, { subject: "Ours", status: "sent" }]);
});

// The sales keep the event announced after it is unpublished. The reminder is a service message
// and passes isWanted, while last_chance is marketing and needs tickets on sale.
test("ticket holders are reminded of an event that is no longer published, and nobody is invited to it", async () => {
  const { api, setUp, sentFor } = start();
  await setUp({ event_id: "101" });
  await setUp({ event_id: "101" }, "last_chance");
  await api.put("events/101/status", { data: { attributes: { status: "unpublished" } } });
  api.world.clock.advance(10 * DAY);
  expect(sentFor("101")).toMatchObject([{ purpose: "service", status: "sent" }]);
});

// The run is recorded before the campaign is sent, so a failed one isn't tried again at each look:
// one campaign in 30 days. Without a sentAt it adds nothing to runs_count.
test("a thank-you to nobody hasn't been sent", async () => {
  const { api, setUp, sentFor } = start();
  const { id } = (await setUp({ event_id: "101" }, "thank_you")).data;
  api.world.clock.advance(30 * DAY);
  expect(sentFor("101")).toMatchObject([{ status: "failed" }]);
  expect((await api.get(`${PATH}/${id}`)).data).toMatchObject({ runs_count: 0, last_run_at: null });
});

// Saving starts a new watch whose last look is the present, so a moment that passed while paused
// lies before it and is skipped.
test("a moment that passed during a pause isn't made up for", async () => {
  const { api, setUp, sentFor } = start();
  const { id } = (await setUp({ event_id: "101", offset_minutes: -5 * 24 * 60 })).data;
  await api.patch(`${PATH}/${id}`, { status: "paused" });
  api.world.clock.advance(6 * DAY);
  await api.patch(`${PATH}/${id}`, { status: "active" });
  api.world.clock.advance(DAY);
  expect(sentFor("101")).toEqual([]);
});

// A run is kept by the event's day. In the second case the reminder has gone by day 9; the new
// start 30 days on makes it due again after 29, within the 40 that follow.
test.each([
  ["without a new day gets none", 0, false, 0],
  ["by a month after it went out gets another", 9, true, 2],
])("an event that is postponed %s", async (_, after, hasDay, times) => {
  const { api, setUp, sentFor } = start();
  await setUp({ event_id: "101" });
  api.world.clock.advance(after * DAY);
  const postponedUntil = toApiTime(+api.world.now() + 30 * DAY);
  const attributes = { flagPostponed: true, postponedStart: hasDay ? postponedUntil : "", postponedUntil };
  await api.post("events/101/postpone", { data: { attributes } });
  api.world.clock.advance(40 * DAY);
  expect(sentFor("101")).toHaveLength(times);
});

// Saving looks at once, so the lower threshold needs no wait to be noticed. The hour spans several
// looks of 15 minutes, and the count of 1 shows that a share still reached doesn't fire again.
test("a share of sales fires once it is reached", async () => {
  const { api, setUp, sentFor } = start();
  const { id } = (await setUp({ event_id: "101", threshold_percent: 100 }, "nearly_sold_out")).data;
  expect(sentFor("101")).toEqual([]);
  await api.patch(`${PATH}/${id}`, { threshold_percent: 10 });
  api.world.clock.advance(HOUR);
  expect(sentFor("101")).toHaveLength(1);
});

// The automation covers both events, so 102 shows that it does fire and that only the invitation
// flag holds 101 back.
test("fans aren't told that an event for invited people is nearly sold out", async () => {
  const { api, setUp, sentFor } = start();
  api.world.events.change("101", { flagInvitationsOnly: true });
  await setUp({ threshold_percent: 10 }, "nearly_sold_out");
  api.world.clock.advance(HOUR);
  expect([sentFor("101").length, sentFor("102").length]).toEqual([0, 1]);
});

// The invitation is due three days before the start, within the 8 days. A sale that ends after 1
// day is over by then; one of 30 days isn't.
test.each([
  ["while there are tickets", 30, 1],
  ["once their sale has ended", 1, 0],
])("whoever left the checkout is invited back %s", async (_, days, times) => {
  const { api, setUp, sentFor } = start();
  api.world.events.change("101", { salesEndDate: toApiTime(+api.world.now() + days * DAY) });
  await setUp({ event_id: "101" }, "last_chance");
  api.world.clock.advance(8 * DAY);
  expect(sentFor("101")).toHaveLength(times);
});

// Each case must fail on exactly one field. The thank-you with no changes clashes with the seeded
// one, which counts although it is paused.
test.each([
  ["event_id", { event_id: "105" }, "event_reminder"],
  ["series_id", { series_id: "1" }, "event_reminder"],
  ["channel", { channel: "sms" }, "last_chance"],
  ["design_document", { body: '<a href="javascript:alert(1)">Tickets</a>' }, "event_reminder"],
  ["timing", {}, "thank_you"],
])("refused for its %s", async (field, values, recipe) => {
  expect(Object.keys((await start().setUp(values, recipe)).fields)).toEqual([field]);
});

test("a series goes only once its automatic messages are paused", async () => {
  const { api, setUp } = start();
  const { id } = (await setUp({ series_id: "2" })).data;
  expect((await api.delete("brand/10/event-series/2")).body).toMatchObject({
    code: "series_has_automatic_messages",
    count: 1,
  });
  await api.delete("brand/10/event-series/2?pause_automatic_messages=1");
  // The automation outlives its series: it keeps the id, but there is no longer a series to show.
  expect((await api.get(`${PATH}/${id}`)).data).toMatchObject({ status: "paused", series_id: "2", series: null });
});

// The number is checked when an automation is saved, so the sender must exist before setUp. Giving
// it up later leaves the automation active, and the campaign fails when it is sent.
test("a marketing text fails once the brand has given its number up", async () => {
  const { api, setUp, sentFor } = start();
  const sender = "brands/10/messaging/sms-sender";
  await api.post(sender, { country: "GB", business_name: "Lantern Hall", contact_email: "a@b.example" });
  api.world.clock.advance(HOUR);
  await setUp({ channel: "sms", audience: { type: "event_sms_opted_in" } }, "last_chance");
  await api.delete(sender);
  api.world.clock.advance(8 * DAY);
  expect(sentFor("101")).toMatchObject([
    { status: "failed", failureReason: expect.stringContaining("own text number") },
  ]);
});
