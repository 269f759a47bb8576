/*
 * Checks the share-link routes through signed-in test clients. One test follows a driver's link
 * from its making to its end, by hand and by time; the other compares what different roles may
 * share. Both start from the same request body.
 */
import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

const LINKS = "event/101/share-links";
const body = { kind: "driver_day", driver_name: "Donna Marsh", include_contacts: true, expires_in_days: 7 };

test("a driver's link tells its address once, and ends by its time or when it is turned off", async () => {
  const mara = signIn();
  const { data: made } = await mara.post(LINKS, body);
  expect(made.path).toMatch(/^\/driver-day\/.{20}/);
  const listed = async () => (await mara.get(`${LINKS}?kind=driver_day`)).data;
  expect(await listed()).toEqual([expect.not.objectContaining({ path: expect.anything() })]);
  expect(await listed()).toMatchObject([{ driver_name: "Donna Marsh", is_active: true, view_count: 0 }]);
  expect((await mara.get(`${LINKS}?kind=rooming_list&subject_id=1`)).data).toEqual([]);

  await mara.post(LINKS, { ...body, driver_name: null });
  await mara.post(`${LINKS}/${made.id}/revoke`);
  // The list is newest first, so the revoked link, which was made first, comes second.
  expect(await listed()).toMatchObject([{ is_active: true }, { is_active: false }]);
  // The body asks for 7 days, so after 8 the link that nobody revoked has ended too.
  mara.world.clock.advance(8 * DAY);
  expect(await listed()).toMatchObject([{ is_active: false }, { is_active: false }]);
});

test("only owners and admins share phone numbers, and the crew shares nothing", async () => {
  const callum = signIn(USERS.producer);
  expect(await callum.post(LINKS, body)).toMatchObject({ status: 403, body: { code: "contacts_not_allowed" } });
  // The same user gets through without contacts: the refusal above hangs on the phone numbers.
  expect(await callum.post(LINKS, { ...body, include_contacts: false })).toMatchObject({ status: 201 });
  expect(await callum.as(USERS.crew).post(LINKS, body)).toMatchObject({ status: 403 });
});
