/*
 * Checks through the API what the venue calendar shows on a given day. Each test changes an offer
 * or an event and reads the calendar again, so its steps build on each other and their order
 * matters. The far-off dates in 2090 are read one day at a time.
 */
import { expect, test } from "vitest";
import { signIn } from "../test-client.ts";

/**
 * Asks for a single day, with from and to the same, and keeps only the names, so that whole lists
 * can be compared.
 */
const calendarOf =
  ({ get }: Pick<ReturnType<typeof signIn>, "get">) =>
  async (day: string) => {
    const { data } = await get(`brand/10/venue-ops/calendar?from=${day}&to=${day}`);
    return {
      events: data.events.map(({ name }: { name: string }) => name),
      offers: data.offers.map(({ performer_name }: { performer_name: string }) => performer_name),
    };
  };

test("a room stays taken by the act that was booked for it, until the offer is withdrawn", async () => {
  const client = signIn();
  const { post } = client;
  const on = calendarOf(client);
  const terms = { event_id: 101, show_date: "2090-03-04", guarantee_cents: 50_000 };
  const path = "brand/10/venue-ops/offers";
  const { data: offer } = await post(path, { ...terms, performer_name: "Paper Comets", space_id: 1 });
  const { data: roomless } = await post(path, { ...terms, performer_name: "Low Winter" });
  const { data: draft } = await post(path, { ...terms, performer_name: "Not Yet", space_id: 1 });
  expect((await on("2090-03-04")).offers).toContain("Not Yet");
  expect((await post(`${path}/${draft.id}/withdraw`)).data.status).toBe("withdrawn");
  // Both offers are accepted, but only the one with a space is expected below: the event itself
  // stands for a booked act that has no space.
  for (const { id } of [offer, roomless]) for (const step of ["send", "accept"]) await post(`${path}/${id}/${step}`);
  expect((await on("2090-03-04")).offers).toEqual(["Paper Comets"]);
  await post(`${path}/${offer.id}/withdraw`);
  expect((await on("2090-03-04")).offers).toEqual([]);
});

test("an event stands on the day that its organisers go by, and on none once it is off", async () => {
  const client = signIn();
  const { world, post } = client;
  const on = calendarOf(client);
  const event = world.events.find("102")!;
  const oldDay = event.startDate!.slice(0, 10);
  const postpone = (values: object) =>
    post("events/102/postpone", {
      data: { attributes: { flagPostponed: true, postponedUntil: "2090-06-01 00:00:00", ...values } },
    });
  // Reads the old and the new day together, which also shows that the event never stands on both.
  const events = async () => [(await on(oldDay)).events, (await on("2090-05-01")).events];
  expect(await events()).toEqual([[event.displayName], []]);
  await postpone({ postponedStart: "2090-05-01 20:00:00", flagPostponedDateHidden: true });
  expect(await events()).toEqual([[], [event.displayName]]);
  // Postponed without a new start, the event has no day to stand on, although postponedUntil is
  // set.
  await postpone({});
  expect(await events()).toEqual([[], []]);
  await postpone({ postponedStart: "2090-05-01 20:00:00" });
  expect(await events()).toEqual([[], [event.displayName]]);
  await post("events/102/cancel");
  expect(await events()).toEqual([[], []]);
});
