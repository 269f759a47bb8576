/*
 * Exercises the campaign hub from end to end: a signed-in client calls the API, the world's clock
 * is moved forward by hand, and the messages that arrived are read from the same world. The
 * drafted helper gives most tests a fresh draft and ways to count its audience and arrivals. Since
 * time passes only through clock.advance, the order of requests and advances is what each test is
 * about. The cases cover sending, scheduling, quiet hours, opt-outs, preflight errors, suggestions
 * and an event that changes brand.
 */
import { expect, test } from "vitest";
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { messagesOf } from "../../outside/messages.ts";
import { salesOf } from "../../sales/ledger.ts";
import { scanTicket } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { createApi } from "../../server.ts";
import { signIn } from "../../test-client.ts";
import { fromRecipe } from "../automations/records.ts";
import { createCampaign, settingsOf, type Channel } from "../records.ts";

const HUB = "brands/10/messaging";
const OFFER = {
  name: "Offer",
  subject: "Offer",
  body: "<p>Hi {first_name}</p>",
  audience: { type: "brand_subscribers" },
};

/**
 * Creates the campaign before returning, with values laid over OFFER. Both arrived and estimate
 * stay tied to OFFER, so a test with another subject or audience has to bring its own, as the text
 * message test does.
 */
async function drafted(values: object = {}) {
  const api = signIn(USERS.owner);
  const draft = async () => `${HUB}/campaigns/${(await api.post(`${HUB}/campaigns`, { ...OFFER, ...values })).data.id}`;
  const arrived = () => messagesOf(api.world).all(({ subject }) => subject === "Offer");
  const estimate = async () => (await api.post(`${HUB}/audience-estimate`, OFFER)).data.count as number;
  return { api, path: await draft(), arrived, estimate };
}

test("a message reaches each address once; an unsubscribe and the weekly limit shrink the next one", async () => {
  const { api, path, arrived, estimate } = await drafted();
  const count = await estimate();
  await api.post(`${path}/send`, {});
  // The message has left the draft status, so a second send has to be refused or every address
  // would be written to twice.
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
  api.world.clock.advance(MINUTE);
  // The first number counts messages, the second distinct addresses. Both equal to the estimate
  // means that nobody was left out and nobody got two.
  expect([arrived().length, new Set(arrived().map(({ to }) => to)).size]).toEqual([count, count]);
  expect(arrived()[0]!.html).toMatch(/Hi \p{L}/u);

  // The unsubscribe link is followed through an API without the owner's session but on the same
  // world, so the next estimate sees its effect.
  await createApi(api.world).request(arrived()[0]!.link!.path, { method: "POST" });
  expect(await estimate()).toBe(count - 1);
  // Everybody still subscribed has just had one marketing message, so a limit of one a week leaves
  // nobody to reach.
  settingsOf(api.world, "10").weekly_marketing_limit = 1;
  expect(await estimate()).toBe(0);
});

test("a cancelled schedule sends nothing, and the next one goes out once", async () => {
  const { api, path, arrived, estimate } = await drafted();
  const count = await estimate();
  const schedule = (wait: number) => api.post(`${path}/schedule`, { scheduled_at: new Date(+api.world.now() + wait) });
  await schedule(HOUR);
  await api.post(`${path}/cancel`, {});
  await schedule(DAY);
  // Two hours go past the cancelled time of one hour but not the new one of 24. The further day
  // brings the clock to 26 hours, when only the second schedule may have fired.
  api.world.clock.advance(2 * HOUR);
  expect(arrived()).toEqual([]);
  api.world.clock.advance(DAY);
  expect(arrived()).toHaveLength(count);
});

test.each([
  ["email", "event_messaging"],
  ["sms", null],
])("a scheduled %s of the previous page opens where it can be cancelled", async (channel, place) => {
  const { world, get } = signIn(USERS.owner);
  const message = { brandId: "10", event_id: "101", origin: "classic", status: "scheduled" } as const;
  const { id } = createCampaign(world, { ...message, channel: channel as Channel });
  // The hint names the previous page only for the e-mail. For the text it is null, which leaves
  // the message to be opened in the hub.
  expect((await get(`${HUB}/campaigns/${id}`)).data.manage_url_hint).toBe(place);
});

test("a marketing text waits for its number and the end of the quiet hours, and a STOP is heeded", async () => {
  const text = { channel: "sms", sms_body: "Hi {first_name}", audience: { type: "brand_sms_subscribers" } };
  const { api, path } = await drafted(text);
  const { world } = api;
  const arrived = () => messagesOf(world).all(({ to }) => to.startsWith("+"));
  const estimate = async () => (await api.post(`${HUB}/audience-estimate`, text)).data.count as number;
  // The Swedish locale writes times as 24-hour HH:MM:SS, and the slice keeps HH:MM. The result is
  // London time whatever the time zone of the machine running the test.
  const clockIn = (wait: number) =>
    new Date(+world.now() + wait).toLocaleTimeString("sv-SE", { timeZone: "Europe/London" }).slice(0, 5);
  // The quiet hours are set around the present, from an hour ago until three hours ahead, so the
  // test doesn't depend on the time of day at which it runs.
  Object.assign(settingsOf(world, "10"), { quiet_hours_start: clockIn(-HOUR), quiet_hours_end: clockIn(3 * HOUR) });
  await api.post(`${HUB}/sms-sender`, { country: "GB", business_name: "Hall", contact_email: "hall@hall.example" });
  // The sender has only just been requested, so sending is still refused. It is accepted after the
  // clock has moved on by a minute.
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
  world.clock.advance(MINUTE);
  expect((await api.post(`${path}/send`, {})).data.status).toBe("scheduled");
  // About an hour in, the quiet hours still have two to go and nothing may arrive. The next four
  // hours take the clock well past their end.
  world.clock.advance(HOUR);
  expect(arrived()).toEqual([]);
  world.clock.advance(4 * HOUR);
  const [first] = arrived();
  expect(first!.subject).toMatch(/^Hi \p{L}.* Reply STOP to opt out\.$/u);
  expect(await estimate()).toBe(arrived().length);

  // The reply is written "Stop", not "STOP", so the test also requires that case doesn't matter.
  const reply = { method: "POST", body: new URLSearchParams({ text: "Stop" }) };
  await api.app.request(`/_outside/messages/${first!.id}/reply`, reply);
  expect(await estimate()).toBe(arrived().length - 1);
});

test("a reminder that the team has set up meanwhile is no longer suggested, so that it can't go out twice", async () => {
  const api = signIn(USERS.owner);
  await api.post(`${HUB}/automations`, { ...fromRecipe("event_reminder"), event_id: "101" });
  // Matching against an array also checks its length, so this proves that suggestion 2 is gone and
  // not merely that suggestion 1 is there. Approving it directly must fail as well, as a page
  // opened earlier may still show it.
  expect((await api.get(`${HUB}/overview`)).data.suggestions).toMatchObject([{ id: "1" }]);
  expect((await api.post(`${HUB}/suggestions/2/approve`, { action: "activate" })).status).toBe(409);
});

test("Orin's suggestions stay when only the event's hour moves, and go with its day", async () => {
  const api = signIn(USERS.owner);
  const counted = async () => (await api.get(`${HUB}/overview`)).data.counts.pending_suggestions;
  expect(await counted()).toBe(2);
  // Only the first ten characters, the day, are kept from the old start. The hour changes while
  // the day that the suggestions were made for stays the same.
  api.world.events.change("101", { startDate: `${api.world.events.find("101")!.startDate?.slice(0, 10)} 20:30:00` });
  expect(await counted()).toBe(2);
  api.world.events.change("101", { startDate: "2099-01-01 20:30:00" });
  expect(await counted()).toBe(0);
});

test.each([
  ["needs_number", { channel: "sms", sms_body: "Hi", audience: { type: "brand_sms_subscribers" } }],
  ["audience_needs_marketing", { purpose: "service" }],
  ["missing_event", { body: "See you at {venue_name}" }],
  ["empty_audience", { event_id: "101", audience: { type: "event_ticket_types", ticket_type_ids: [] } }],
])("%s keeps a message back", async (code, values) => {
  const { api, path } = await drafted(values);
  // Each case is checked twice: preflight has to name the reason, and send has to refuse on its
  // own, for a client that never asked for the preflight.
  expect((await api.get(`${path}/preflight`)).data.checks).toContainEqual(
    expect.objectContaining({ code, level: "error" }),
  );
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
});

test("thanks to those who will come can be scheduled for after the event, but neither sent nor go out before", async () => {
  const { api, path } = await drafted({ event_id: "101", audience: { type: "event_checked_in" }, purpose: "service" });
  // Nobody has checked in yet, so sending now finds no one. Scheduling is refused an hour ahead
  // for the same reason, but accepted at 20 days, when the event has started and people may have
  // come.
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
  const before = { scheduled_at: new Date(+api.world.now() + HOUR) };
  expect((await api.post(`${path}/schedule`, before)).status).toBe(422);
  const after = { scheduled_at: new Date(+api.world.now() + 20 * DAY) };
  expect((await api.post(`${path}/schedule`, after)).data).toMatchObject({ status: "scheduled" });
});

test.each(["event_not_checked_in", "event_checked_in"])("%s: more may come until the event is over", async (type) => {
  const { api, path } = await drafted({ event_id: "101", audience: { type }, purpose: "service" });
  const { id: code } = salesOf(api.world, "101").orders.at(-1)!.tickets[0]!;
  // One ticket is scanned so that the checked-in audience isn't empty. The warning must then come
  // from the event not being over, not from a lack of people.
  scanTicket(api.world, api.world.events.find("101")!, { code, staff: "", zone: "" });
  const codes = async () =>
    (await api.get(`${path}/preflight`)).data.checks.map(({ code }: { code: string }) => code) as string[];
  expect(await codes()).toContain("audience_may_come");
  api.world.clock.advance(20 * DAY);
  expect(await codes()).not.toContain("audience_may_come");
});

test.each([
  ["service", "event_all", "scheduled"],
  ["marketing", "brand_subscribers", "draft"],
])("a scheduled %s message to %s is %s once its event belongs to another brand", async (purpose, type, status) => {
  const { api, path } = await drafted({ event_id: "101", purpose, audience: { type } });
  await api.post(`${path}/schedule`, { scheduled_at: new Date(+api.world.now() + HOUR) });
  // Changing the owner hands the event's messages over. An audience of the event moves along
  // unchanged, while one of the whole brand would now mean other people, so that message falls
  // back to a draft.
  await api.patch("events/101", { owner: "11" });
  expect((await api.get("brands/11/messaging/campaigns?search=Offer")).data).toMatchObject([{ status }]);
});
