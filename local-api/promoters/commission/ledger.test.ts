/*
 * Checks what promoters earn by placing orders in the sales ledger and reading back the amounts of
 * their entries. Each test begins with start, which gives a signed-in client, its world, a helper
 * that sells and one that lists an order's amounts. Commissions are changed through the routes or
 * directly, and the clock is moved where before and after matter. Amounts are in minor units and a
 * reversal is negative. Entries come into being on reading, so the moment at which a test reads is
 * part of what it checks.
 */
import { expect, test } from "vitest";
import { teamInvitationsOf } from "../../auth/team-invitations.ts";
import { SECOND } from "../../clock.ts";
import { salesOf } from "../../sales/ledger.ts";
import { cancelOrder, changeOrder, placeOrder, refundOrder, type OrderDraft } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { joinTeam, permissions } from "../../teams.ts";
import { signIn } from "../../test-client.ts";
import { entriesOf, notEarnedOf } from "./ledger.ts";
import { setCommission, switchPromotersOn } from "./people.ts";

const EVENT = { scope: "event", id: "101" } as const;
const [AT_BRAND, AT_EVENT] = ["promoter-commission/brand/10", "promoter-commission/event/101"];
const INES = USERS.promoter.id;

function start() {
  const api = signIn();
  const { world } = api;
  switchPromotersOn(world);
  const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };
  const sell = (quantity: number, more: Partial<OrderDraft> = {}) => {
    // At 10% a ticket of 2005 comes to 200.5, which rounds up to 201. Two give 402, while rounding
    // their total of 4010 would give 401, so the amounts also show that rounding goes ticket by
    // ticket.
    const draft = { buyer, promoterId: INES, tickets: [{ typeId: "204", quantity, price: 2005 }], ...more };
    return placeOrder(world, world.events.find("101")!, draft, { overridesStock: true });
  };
  // Gives an order's amounts in the order they were entered; an empty list means that it earned
  // nothing.
  const amountsOf = (order: { id: string }) =>
    entriesOf(world, EVENT).flatMap(({ orderId, amount }) => (orderId === order.id ? amount : []));
  return { api, world, sell, amountsOf };
}

test("a sale keeps the terms of its time, also while it waits for approval, and refunds take back their share", async () => {
  const { api, world, sell, amountsOf } = start();
  const [earlier, waiting] = [sell(2), sell(1, { status: "Pending" })];
  await api.put(`${AT_BRAND}/structures/1`, {
    name: "Street team",
    kind: "percentage",
    terms: { rate: "20" },
    expected_version: 1,
  });
  // The first order keeps its 10%, the pending one has no entry yet, and the new one earns 20% of
  // 2005, which is 401.
  expect([earlier, waiting, sell(1)].map(amountsOf)).toEqual([[402], [], [401]]);

  changeOrder(world, waiting, { status: "Paid" });
  refundOrder(world, earlier, { parts: [earlier.tickets[0]!], amount: 1000 });
  // The refund of 1000 leaves 1005 of one ticket, worth 101 at 10%. With the other's 201 that
  // makes 302, so 100 is taken back. The order that waited earns 201 by the terms of when it was
  // placed.
  expect([earlier, waiting].map(amountsOf)).toEqual([[402, -100], [201]]);
  refundOrder(world, earlier, {});
  // The full refund takes back the 302 that was left, not the 402 first earned, and the three
  // entries add up to zero.
  expect(amountsOf(earlier)).toEqual([402, -100, -302]);
});

test("a new promoter is never taken for a new buyer, whose order would count as their own", () => {
  const { world, sell, amountsOf } = start();
  const { id } = world.users.create({ ...USERS.promoter, email: "new@promoters.example" });
  joinTeam(world, id, "event", "101", "promoter");
  // If the buyer's new record had the promoter's id, the sale would count as an own order and this
  // list would be empty.
  expect(amountsOf(sell(1, { promoterId: id }))).toEqual([201]);
});

test("whoever is removed from the team earns nothing more by their link, until they are back", async () => {
  const { api, world, sell, amountsOf } = start();
  const earlier = sell(1);
  const [place] = permissions(world).all(({ userId, scopeId }) => userId === INES && scopeId === "10");
  await api.delete(`permissions/${place!.id}`);
  // Puts the next sale clearly after the removal; at the same instant the two couldn't be told
  // apart by time. The same goes for the step before she joins again.
  world.clock.advance(SECOND);
  const after = sell(1);
  world.clock.advance(SECOND);
  joinTeam(world, INES, "brand", "10", "promoter");
  expect([earlier, after, sell(1)].map(amountsOf)).toEqual([[201], [], [201]]);
});

test("a promoter who gets another role earns on by their link, until that is ended", async () => {
  const { api, world, sell, amountsOf } = start();
  const [place] = permissions(world).all(({ userId, scopeId }) => userId === INES && scopeId === "10");
  // Changed on the record itself, so no removal and no new start on the team is noted.
  place!.role = "staff";
  const earlier = sell(1);
  expect((await api.get(`${AT_BRAND}/promoters/${INES}`)).body.data.person.on_team).toBe(true);
  // Her setting at the brand has never been changed, so the expected version is 0. Without it she
  // would be skipped as "moved".
  const ended = { customer_ids: [Number(INES)], expected_versions: { [INES]: 0 }, mode: "none" };
  await api.post(`${AT_BRAND}/promoters/change`, ended);
  expect([earlier, sell(1)].map(amountsOf)).toEqual([[201], []]);
});

test("the link of any team member credits them, also where they were never invited as a promoter", async () => {
  const { api, world } = start();
  // This link belongs to the signed-in user, who is the owner and no promoter. The form post that
  // follows is what a buyer sends from the page behind it.
  const { referral_link } = (await api.get("events/101")).body.data.relationships.self.data;
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1" });
  await api.app.request(referral_link, { method: "POST", body });
  expect(salesOf(world, "101").orders.at(-1)?.promoterId).toBe(USERS.owner.id);
});

test("the nearest setting counts", async () => {
  const { api, sell, amountsOf } = start();
  // Used at the brand and at the event alike: versions are counted for each level separately, so 0
  // is still right for the second change.
  const own = { customer_ids: [Number(INES)], expected_versions: { [INES]: 0 } };
  await api.put(`${AT_EVENT}/default`, { mode: "structure", structure_id: 2, expected_version: 0 });
  const byEventDefault = sell(2);
  await api.post(`${AT_BRAND}/promoters/change`, { ...own, mode: "structure", structure_id: 5 });
  const byOwnAtBrand = sell(2);
  await api.post(`${AT_EVENT}/promoters/change`, { ...own, mode: "none" });
  // A person's own setting at the brand beats the event's default, and their own setting at the
  // event beats both.
  expect([byEventDefault, byOwnAtBrand, sell(2)].map(amountsOf)).toEqual([[300], [400], []]);
});

test("an invited promoter starts on the chosen tiers, which go by the ticket's position", async () => {
  const { api, world, sell, amountsOf } = start();
  const { id, email } = USERS.capitalProvider;
  const commission = { mode: "structure", structure_id: 3 };
  await api.post("team-invitations", { eventId: 101, emails: [email], role: "promoter", commission });
  // The invitation just sent is the last one, and it is accepted as the invited person, not as the
  // sender.
  await api.as({ id }).post("team-invitations/accept", { token: teamInvitationsOf(world).all().at(-1)!.id });
  // Nine tickets earn 100 each. In the next order the tenth still earns 100, while the eleventh
  // and twelfth reach the higher tier at 150 each and so form an entry of their own.
  expect([sell(9, { promoterId: id }), sell(3, { promoterId: id })].map(amountsOf)).toEqual([[900], [100, 300]]);
});

test("whoever is invited back without a commission earns the default, not what they once had", async () => {
  const { api, world, sell, amountsOf } = start();
  const { id, email } = USERS.capitalProvider;
  // Time 0 lies before everything else in the test, so "none" is already in force when the
  // invitation goes out.
  setCommission(world, EVENT, { mode: "none", at: 0, by: "" }, [id]);
  await api.post("team-invitations", { eventId: 101, emails: [email], role: "promoter" });
  await api.as({ id }).post("team-invitations/accept", { token: teamInvitationsOf(world).all().at(-1)!.id });
  // Compared with a sale by the usual promoter, who is on the default, so the test holds whatever
  // the default's rate is.
  expect(amountsOf(sell(2, { promoterId: id }))).toEqual(amountsOf(sell(2)));
});

test("own orders, free tickets and uncovered currencies earn nothing, and are counted", () => {
  const { world, sell, amountsOf } = start();
  // Taken first because the person may already have free tickets among their sales; the check
  // below is on the difference.
  const before = notEarnedOf(world, EVENT, INES);
  const orders = [
    sell(2, { buyer: USERS.promoter }),
    sell(1, { tickets: [{ typeId: "204", quantity: 3, price: 0 }] }),
    sell(1, { promoterId: "500004", currency: "EUR" }),
  ];
  expect(orders.flatMap(amountsOf)).toEqual([]);
  // Counted in tickets, not orders: the own order adds 2 and the free one 3. The tickets given
  // there replace those made from the quantity of 1.
  expect(notEarnedOf(world, EVENT, INES)).toMatchObject({
    own_order: 2,
    uncovered_tickets: before.uncovered_tickets + 3,
  });
  expect(notEarnedOf(world, EVENT, "500004").currency_not_covered).toBe(1);
});

test("an order that is declined before it is paid leaves no trace, and moves nobody up the tiers", () => {
  const { world, sell, amountsOf } = start();
  const promoterId = "500005";
  setCommission(world, EVENT, { mode: "structure", structureId: "3", at: 0, by: "" }, [promoterId]);
  const before = entriesOf(world, EVENT, promoterId).length;
  // Sixty tickets would carry the person past the tenth, where a ticket earns 150. The 100 for the
  // next sale shows that they took no positions.
  const declined = sell(60, { promoterId, status: "Pending" });
  cancelOrder(world, declined);
  expect([declined, sell(1, { promoterId })].map(amountsOf)).toEqual([[], [100]]);
  // One more entry, for the later sale. An earning and a reversal that cancel each other out would
  // have added two more.
  expect(entriesOf(world, EVENT, promoterId)).toHaveLength(before + 1);
});

test("what a member sells for a collective that is paid for it earns them nothing of their own", async () => {
  const { api, sell, amountsOf } = start();
  const member = "500001";
  expect(amountsOf(sell(1, { promoterId: member }))).toEqual([]);
  const { data } = await api.get(`${AT_EVENT}/promoters/${member}`);
  expect(data).toMatchObject({ person: { collective: { name: "Harbour Stages" } }, commission: { mode: "none" } });
  // The version sent is the right one, so it is the collective alone that gets this person
  // skipped.
  const change = { customer_ids: [member], mode: "none", expected_versions: { [member]: 0 } };
  expect((await api.post(`${AT_EVENT}/promoters/change`, change)).data.skipped).toMatchObject([
    { reason: "collective_member" },
  ]);

  await api.post("events/101/collective-engagements/782/respond", { action: "end" });
  // Moves the next sale past the moment the engagement ended. From then on the member earns for
  // themselves again.
  api.world.clock.advance(SECOND);
  expect(amountsOf(sell(1, { promoterId: member }))).toEqual([100]);
});

test("what the server refuses", async () => {
  const { api } = start();
  // The structure is checked before the people are looked at, so the default id needn't belong to
  // a promoter.
  const change = (structure_id: number, customer_ids = [3]) =>
    api.post(`${AT_BRAND}/promoters/change`, { mode: "structure", structure_id, customer_ids });
  const answers = [
    await api.as(USERS.promoter).get(`${AT_EVENT}/promoters`),
    await api.get("promoter-commission/brand/16/default"),
    await api.post(`${AT_BRAND}/structures/1/archive`, { expected_version: 1 }),
    await change(4),
    await change(7),
    await change(2, [...Array(101).keys()]),
  ];
  // In the order of the requests: 4 is archived, 7 isn't in the brand's library, and the last goes
  // over the limit of 100 people although its structure would do.
  expect(answers.map(({ status, body }) => `${status} ${body.code}`)).toEqual([
    "403 forbidden",
    "403 not_available",
    "422 structure_is_default",
    "422 structure_archived",
    "422 validation_failed",
    "422 validation_failed",
  ]);
});
