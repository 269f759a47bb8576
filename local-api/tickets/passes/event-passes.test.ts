/*
 * Follows event passes from purchase through booking to cancellation, expiry and sale over the
 * public link. Each test starts from withPass, which creates a pass type over the API and sells
 * one pass of it directly. Bookings mostly call bookWithPass itself, so that a refusal can be
 * caught as a thrown error, and the outcome is then read from the API's figures, the orders or the
 * last mail to the buyer. Events are changed in the world between those steps, since coverage and
 * status are worked out anew for each booking.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { depositOf, paidOf, revenueOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { refundOrder } from "../../sales/writes.ts";
import { signIn } from "../../test-client.ts";
import { ticketTypes } from "../inventory.ts";
import { bookWithPass, passTypes, sellPass } from "./event-pass-records.ts";

const PATH = "brand/10/pass-types";
const BUYER = { firstName: "Ann", lastName: "Lee", email: "ann@post.example" };

/**
 * The values override the defaults and go through the API like an organiser's input. The price is
 * odd on purpose of the sums: two credits can't share 5001 evenly, so a lost or doubled unit would
 * show.
 */
async function withPass(values: object = {}) {
  const api = signIn();
  const { data } = await api.post(PATH, {
    name: "Two nights",
    credits_per_pass: 2,
    price: 5001,
    series_id: 2,
    ...values,
  });
  // Takes the row from the table rather than the answer, because some tests alter it and expect
  // the program to see that.
  const type = passTypes(api.world).find(data.id)!;
  return { api, type, world: api.world, path: `${PATH}/${type.id}`, pass: sellPass(api.world, type, BUYER) };
}

test("a cancelled event gives its credits back", async () => {
  const { api, world, path, pass } = await withPass();
  bookWithPass(world, pass, "102");
  await api.post("events/102/cancel");
  // Both credits are open again, and the 2500 that the booking had moved is back in the 5001.
  expect((await api.get(path)).data.stats).toMatchObject({ credits_outstanding: 2, unallocated_amount: 5001 });
  expect(lastMessageTo(world, BUYER.email)?.text).toContain("credit is back on your pass");
});

test("whoever has booked a cancelled event with a pass that has expired since is sent to the organiser", async () => {
  const { api, world, pass } = await withPass({ credits_per_pass: 1 });
  bookWithPass(world, pass, "102");
  // Set only after the booking, which an expired pass would be refused. A returned credit would be
  // of no use now, so the mail has to say something else.
  pass.validUntil = "2020-01-01";
  await api.post("events/102/cancel");
  expect(lastMessageTo(world, BUYER.email)?.text).toContain("ask the organiser for your money back");
});

test("a booking waits for the organiser where orders do, and gives its credit back if it is rejected", async () => {
  const { api, world, path, pass } = await withPass();
  for (const [eventId, decision] of [
    ["101", "mark-as-paid"],
    ["102", "reject"],
  ] as const) {
    // Has to be set before the booking, as the order gets its first status when it is placed.
    world.events.change(eventId, { flagRequireOrderApproval: true });
    bookWithPass(world, pass, eventId);
    const order = salesOf(world, eventId).orders.at(-1)!;
    expect([order.status, order.tickets[0]?.status]).toEqual(["Pending", "pending"]);
    await api.post(`event/${eventId}/order/${order.id}/${decision}`);
  }
  expect(["101", "102"].map((id) => salesOf(world, id).orders.at(-1)!.tickets[0]?.status)).toEqual([
    "valid",
    "cancelled",
  ]);
  // The approved booking of 101 keeps its 2500; the rejected one of 102 returns its credit and its
  // 2501.
  expect((await api.get(path)).data.stats).toMatchObject({ credits_outstanding: 1, allocated_amount: 2500 });
});

test("an event that matches the series' rule later is covered by itself", async () => {
  const { api, world, path } = await withPass();
  await api.patch("brand/10/event-series/2", { match_rule: { name_contains: "Jazz" } });
  // Added after the pass was sold and never chosen for it, so only the changed rule can bring the
  // event in.
  world.events.add({ ...world.events.find("103")!, id: "990", displayName: "Late Jazz" });
  expect((await api.get(`${path}/events`)).data).toContainEqual(
    expect.objectContaining({ event_id: "990", source: "series" }),
  );
});

test("a pass outlives its series, and can still be changed", async () => {
  const { api, path } = await withPass();
  await api.delete("brand/10/event-series/2");
  // The deleted series has to be gone from the type as well, and a later change of the price must
  // not fail over it.
  expect((await api.patch(path, { price: 6000 })).data).toMatchObject({ price: 6000, series_id: null });
});

test("bookings move the whole price to their events, and a cancelled one gives the credit back", async () => {
  const { api, world, path, pass } = await withPass();
  bookWithPass(world, pass, "101");
  // Refused although a credit is left: one pass books an event once.
  expect(() => bookWithPass(world, pass, "101")).toThrow("already");
  bookWithPass(world, pass, "102");
  // 5001 / 2 is rounded down to 2500, and the last credit takes the remaining 2501.
  expect(["101", "102"].map((id) => revenueOf(salesOf(world, id).orders.at(-1)!))).toEqual([2500, 2501]);
  expect((await api.get(`${path}/passes`)).data.items).toMatchObject([{ status: "exhausted", unallocatedAmount: 0 }]);

  const order = salesOf(world, "102").orders.at(-1)!;
  // A plain refund would return money for something paid with a credit, so it is refused and the
  // booking has to be cancelled instead.
  expect(() => refundOrder(world, order)).toThrow("Cancel it to return the credit");
  // The newest redemption comes first, here that of event 102, whose order is checked below.
  const [latest] = (await api.get(`${path}/redemptions`)).data.items;
  await api.post(`${path}/redemptions/${latest.id}/cancel`);
  expect(lastMessageTo(world, BUYER.email)?.text).toContain(
    "They let nobody in any more. Its credit is back on your pass.",
  );
  expect([order.status, depositOf(order), paidOf(order)]).toEqual(["Cancelled", 0, 0]);
  // Event 101 keeps its 2500, while the 2501 of event 102 is back on the pass with its credit.
  expect((await api.get(path)).data.stats).toMatchObject({
    credits_outstanding: 1,
    allocated_amount: 2500,
    unallocated_amount: 2501,
  });
});

test("a pass books the cheapest ticket once the chosen type is deleted", async () => {
  const { world, type, pass } = await withPass();
  // No ticket type has this id, so coveredEvents answers null for it and the strategy takes over.
  type.eligible_events = [{ event_id: "101", ticket_type_id: "999" }];
  expect(() => bookWithPass(world, pass, "101")).not.toThrow();
});

test("a pass books no time slot that is over", async () => {
  const { world, pass } = await withPass();
  const onSale = ticketTypes(world).all(({ eventId, kind }) => eventId === "101" && kind === "ticket");
  // Every ticket of the event becomes a slot that has ended; a single one left on sale would be
  // booked instead.
  for (const { id } of onSale) ticketTypes(world).change(id, { slotGroupId: "1", checkInEnd: "2000-01-01 10:00:00" });
  expect(() => bookWithPass(world, pass, "101")).toThrow("no ticket");
});

test("a pass books nothing by itself for an event that only invited people can buy", async () => {
  const { world, pass } = await withPass();
  // No ticket was chosen by hand, so the booking depends on the automatic choice, which passes
  // over such events.
  world.events.change("101", { flagInvitationsOnly: true });
  expect(() => bookWithPass(world, pass, "101")).toThrow("no ticket");
});

// Each row gives the values to set, the chosen events and whether the pass is on sale. Rows that
// don't name a series keep series 2 from withPass, so the first shows that a past last day
// outweighs a series. The second carries a past date that its rolling mode ignores. Event 107 is
// over and 103 is still to come.
test.each([
  ["whose last day is over", { validity_mode: "fixed", valid_until: "2020-01-01" }, [], false],
  ["of months from its purchase", { validity_mode: "rolling", rolling_months: 6, valid_until: "2020-01-01" }, [], true],
  ["whose events are all over", { series_id: null }, ["107"], false],
  ["with an event to come", { series_id: null }, ["107", "103"], true],
  ["without events yet", { series_id: null }, [], true],
  ["whose series may get new events", { series_id: "1" }, ["107"], true],
])("a pass %s is on sale or not", async (_, values, eventIds, isOnSale) => {
  const { api, type, path } = await withPass();
  Object.assign(type, values, { eligible_events: eventIds.map((event_id) => ({ event_id, ticket_type_id: null })) });
  // The API gives a link only for a pass that is on sale, which makes it the sign to test.
  expect(!!(await api.get(path)).data.buy_url).toBe(isOnSale);
});

test("a pass takes new events once one of its own is deleted or another brand's, which it books no more", async () => {
  // Without a series, only the events saved below are covered.
  const { api, world, path, pass } = await withPass({ series_id: null });
  const save = (ids: string[]) => api.put(`${path}/events`, { events: ids.map((event_id) => ({ event_id })) });
  await save(["102", "103", "109"]);
  await api.delete("events/109");
  // Ownership is checked whenever the list is read, so 102 drops out without being taken off the
  // pass type.
  world.events.change("102", { ownerId: "11" });
  const { eligible_events: left } = (await api.get(path)).data;
  expect(left).toEqual([{ event_id: "103", ticket_type_id: null }]);
  expect((await save(["103", "101"])).status).toBe(200);
  // The same event that was accepted before is refused now that it belongs to another brand.
  expect((await save(["103", "102"])).status).toBe(422);
  expect(() => bookWithPass(world, pass, "102")).toThrow("can't be booked");
});

test("the buy link sells a pass whose page books events, until the passes are sold out", async () => {
  // One of the two was sold by withPass already, so the first post to the link sells the last and
  // the next is turned away.
  const { api, path } = await withPass({ max_inventory: 2 });
  const post = (address: string, form: Record<string, string>) =>
    api.app.request(address, { method: "POST", body: new URLSearchParams(form) });
  const link = (await api.get(path)).data.buy_url;
  const ownPage = (await post(link, BUYER)).headers.get("Location")!;
  expect(await (await post(ownPage, { eventId: "101" })).text()).toContain("1 of 2 events left");
  expect(await (await post(link, BUYER)).text()).toContain("sold out");
  // Postponed without a new date, the event must appear with its name alone; the pattern allows
  // only blanks between the name and the next tag.
  api.world.events.change("102", { flagPostponed: true });
  expect(await (await api.app.request(ownPage)).text()).toMatch(/Book The Velvet Foxes\s*</);
});

// The 33 days outlast a rolling month of any length. The last row has neither a series nor chosen
// events, so the pass covers nothing.
test.each([
  [{ default_ticket_type_strategy: "mapped_only" }, 0, "no ticket"],
  [{ validity_mode: "rolling", rolling_months: 1 }, 33, "expired"],
  [{ series_id: null }, 0, "can't be booked"],
])("a pass with %j books nothing after %i days", async (values, days, refusal) => {
  const { world, pass } = await withPass(values);
  world.clock.advance(days * DAY);
  expect(() => bookWithPass(world, pass, "101")).toThrow(refusal);
});
