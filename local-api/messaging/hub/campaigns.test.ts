import { expect, test } from "vitest";
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { messagesOf } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { createApi } from "../../server.ts";
import { signIn } from "../../test-client.ts";
import { settingsOf } from "../records.ts";

const HUB = "brands/10/messaging";
const OFFER = {
  name: "Offer",
  subject: "Offer",
  body: "<p>Hi {first_name}</p>",
  audience: { type: "brand_subscribers" },
};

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
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
  api.world.clock.advance(MINUTE);
  expect([arrived().length, new Set(arrived().map(({ to }) => to)).size]).toEqual([count, count]);
  expect(arrived()[0]!.html).toMatch(/Hi \p{L}/u);

  await createApi(api.world).request(arrived()[0]!.link!.path, { method: "POST" });
  expect(await estimate()).toBe(count - 1);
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
  api.world.clock.advance(2 * HOUR);
  expect(arrived()).toEqual([]);
  api.world.clock.advance(DAY);
  expect(arrived()).toHaveLength(count);
});

test.each([
  ["needs_number", { channel: "sms", sms_body: "Hi", audience: { type: "brand_sms_subscribers" } }],
  ["audience_needs_marketing", { purpose: "service" }],
  ["missing_event", { body: "See you at {venue_name}" }],
  ["empty_audience", { event_id: "101", audience: { type: "event_ticket_types", ticket_type_ids: [] } }],
])("%s keeps a message back", async (code, values) => {
  const { api, path } = await drafted(values);
  expect((await api.get(`${path}/preflight`)).data.checks).toContainEqual(
    expect.objectContaining({ code, level: "error" }),
  );
  expect((await api.post(`${path}/send`, {})).status).toBe(422);
});
