import { expect, test } from "vitest";
import { SECOND } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

const BASE = "event/105/workspace/setup-copy";

test("the last edition is suggested, and its setup is copied once, however often one asks", async () => {
  const { get, post, world } = signIn();
  const [source] = (await get(`${BASE}/sources`)).data;
  expect(source).toMatchObject({ event_id: 108, suggested: true });
  const preview = async () => (await get(`${BASE}/preview?from_event_id=108`)).data;
  const before = await preview();
  const countOf = (key: string, { parts }: typeof before) => parts.find((part: { key: string }) => part.key === key);
  expect(countOf("zones", before)).toMatchObject({ copy: 4, kept: 0, unavailable: null });

  const wanted = { from_event_id: 108, parts: ["tasks", "pass_types", "zones"] };
  const { data: run } = await post(`${BASE}/runs`, wanted);
  expect((await post(`${BASE}/runs`, wanted)).data.id).toBe(run.id);
  world.clock.advance(10 * SECOND);
  const done = (await get(`${BASE}/runs/${run.id}`)).data;
  expect(done).toMatchObject({ status: "done", allowed_actions: { copy_again: false } });
  expect(countOf("zones", await preview())).toMatchObject({ copy: 0, kept: 4 });

  const tasks = (await get("event/105/tasks")).data;
  expect(tasks).toContainEqual(
    expect.objectContaining({ title: "Return the hired fencing", status: "todo", assignees: [] }),
  );
});

test("pass types wait for their zones, and only those who may edit copy", async () => {
  const { get, post, world } = signIn();
  const { data: run } = await post(`${BASE}/runs`, { from_event_id: 108, parts: ["pass_types"] });
  world.clock.advance(10 * SECOND);
  expect((await get(`${BASE}/runs/${run.id}`)).data).toMatchObject({
    status: "partly_done",
    parts: [{ status: "skipped", error_code: "needs_zones" }],
  });
  expect((await signIn(USERS.finance).get("event/101/workspace/setup-copy/sources")).status).toBe(403);
});

test("two lines of the budget with one name are both copied", async () => {
  const { get, post, world } = signIn();
  const line = { label: "Deposit", type: "expense", currency: "GBP" };
  for (const [sectionKey, amountCents] of Object.entries({ production: 50_000, marketing: 7_000 }))
    await post("event/108/intelligence/budget/plan-items", { ...line, sectionKey, amountCents });
  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["budget"] });
  world.clock.advance(10 * SECOND);
  const { body } = await get("event/105/intelligence/budget/derived");
  expect(JSON.stringify(body).match(/"label":"Deposit"/g)).toHaveLength(2);
});
