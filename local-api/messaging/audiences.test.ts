/*
 * Checks who is written to for a given audience and what they read about their day and time. Most
 * tests start from a fresh seeded world, change orders, tickets or consent, and then ask
 * `recipientsOf` for the addresses. Others go through the shop's checkout and the unsubscribe
 * address, so that consent is recorded as it is for a real visitor. The last ones look at the
 * start time that a guest is told, in a sent subject line or from `expectedAt`.
 */
import { expect, test } from "vitest";
import { MINUTE } from "../clock.ts";
import { SHOP_PATH } from "../outside/checkout.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { isLive } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { changeTickets, placeOrder } from "../sales/writes.ts";
import { signIn } from "../test-client.ts";
import { expectedAt } from "../orders/order-forms.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { World } from "../world.ts";
import { recipientsOf } from "./audiences.ts";
import { sendCampaign } from "./outbox.ts";
import { createCampaign } from "./records.ts";
import { unsubscribePathOf } from "./unsubscribe.ts";

test("guests who were named later are written to, and thanked in place of the buyer who wasn't there", () => {
  const world = new World();
  // Two live tickets are needed: one to hand to the guest and one that the buyer keeps.
  const order = salesOf(world, "101").orders.find(({ tickets }) => tickets.filter(isLive).length > 1)!;
  const [handedOn, kept] = order.tickets.filter(isLive);
  const guest = { firstName: "Ada", lastName: "Guest", email: "ada.guest@friends.example" };
  changeTickets(world, [handedOn!], { holder: guest });
  // Only the guest's ticket is marked as used, which leaves the buyer as somebody who hasn't come.
  handedOn!.checkIn = { at: +world.now(), staff: "", zone: "" };
  // Answers for the guest first and the buyer second. Addresses are lowercased before the
  // comparison, because the recipients are expected in that form.
  const isReached = (type: string) => {
    const message = {
      brandId: "10",
      event_id: "101",
      channel: "email",
      purpose: "service",
      audience: { type },
    } as const;
    const addresses = recipientsOf(world, message).map(({ to }) => to);
    return [guest, order.billing].map(({ email }) => addresses.includes(email.toLowerCase()));
  };
  expect(isReached("event_all")).toEqual([true, true]);
  expect(isReached("event_checked_in")).toEqual([true, false]);
  expect(isReached("event_not_checked_in")).toEqual([false, true]);

  changeTickets(world, [kept!], { holder: guest });
  // The guest now holds a used and an unused ticket, and the used one is enough to count as having
  // come. The buyer has given away two live tickets, so they are still awaited only if the order
  // has a third: with 2 live tickets false is expected, with 3 true.
  expect(isReached("event_not_checked_in")).toEqual([false, order.tickets.filter(isLive).length > 2]);
  // The buyer stays in the audience of the whole event even with no ticket left in their own name.
  expect(isReached("event_all")).toEqual([true, true]);
});

test("only the team writes to people whose order is still to be approved", () => {
  const world = new World();
  const { orders } = salesOf(world, "101");
  const isPending = ({ tickets }: (typeof orders)[number]) => tickets.some(({ status }) => status === "pending");
  const emailsOf = (some: typeof orders) => some.map(({ billing }) => billing.email.toLowerCase());
  // Someone with another order that isn't pending would be reached because of that one, so such
  // addresses are taken out of `waiting`.
  const known = new Set(emailsOf(orders.filter((order) => !isPending(order))));
  const waiting = emailsOf(orders.filter(isPending)).filter((email) => !known.has(email));
  // With nobody waiting, the counts below would all be 0 and the test would pass without showing
  // anything.
  expect(waiting).not.toEqual([]);

  // Gives each pending order an add-on, copied from its first ticket, so that the audience of
  // add-on holders has pending people in it as well.
  for (const { addOns, tickets } of orders.filter(isPending)) addOns.push({ ...tickets[0]!, typeId: "coat" });
  const typeIds = ticketTypes(world)
    .all(({ eventId }) => eventId === "101")
    .map(({ id }) => id);
  // Counts how many of the waiting people a message reaches. An `automationId` makes it an
  // automation's message; without one it stands for a message from the team.
  const reached = (type: string, automationId?: string) => {
    const audience = { type, ticket_type_ids: typeIds, add_on_ids: ["coat"] };
    const message = { brandId: "10", event_id: "101", channel: "email", purpose: "service", audience } as const;
    const addresses = recipientsOf(world, { ...message, automationId }).map(({ to }) => to);
    return waiting.filter((email) => addresses.includes(email)).length;
  };
  // The first number is the team's message, which reaches everyone waiting; the second is the
  // automation's, which reaches none of them.
  for (const type of ["event_all", "event_ticket_types", "event_addon_holders", "event_not_checked_in"])
    expect([reached(type), reached(type, "1")]).toEqual([waiting.length, 0]);
  // Having no approved ticket doesn't make them people who aren't attending, either.
  expect(reached("brand_fans_not_attending", "1")).toBe(0);
});

test("the guests at a table are written to, and thanked once their table came", () => {
  const world = new World();
  const tables = salesOf(world, "101").orders.flatMap(({ tickets }) => tickets.filter((each) => each.attendees));
  // The table must be live and not yet checked in, or the 0 expected before the check-in couldn't
  // hold.
  const table = tables.find((each) => isLive(each) && !each.checkIn)!;
  const reached = (type: string) => {
    const message = {
      brandId: "10",
      event_id: "101",
      channel: "email",
      purpose: "service",
      audience: { type },
    } as const;
    const addresses = recipientsOf(world, message).map(({ to }) => to);
    return table.attendees!.filter(({ email }) => addresses.includes(email.toLowerCase())).length;
  };
  expect([reached("event_all"), reached("event_checked_in")]).toEqual([table.attendees!.length, 0]);
  // One check-in on the table's ticket counts for all the guests named on it.
  table.checkIn = { at: +world.now(), staff: "", zone: "" };
  expect(reached("event_checked_in")).toBe(table.attendees!.length);
});

test("whoever unsubscribes doesn't count as subscribed, until they agree again at the checkout", async () => {
  const api = signIn();
  const { app, world } = api;
  const buyer = { firstName: "Ada", lastName: "Byron", email: "ada@post.example" };
  // Posts the checkout form with the opt-in ticked, so each purchase is also a new consent.
  const buy = () =>
    app.request(`${SHOP_PATH}/event/winter-lights-opening-night`, {
      method: "POST",
      body: new URLSearchParams({ ...buyer, optIn: "on", "tickets-202": "1" }),
    });
  const isListed = async () =>
    (await api.get(`crm/customers?brandId=10&searchEmail=${buyer.email}`)).data.customers[0].brandOptIn;
  await buy();
  expect(await isListed()).toBe("yes");
  await app.request(unsubscribePathOf(world, "10", buyer.email), { method: "POST" });
  expect(await isListed()).toBe("no");
  // The same form a second time: the later consent outweighs the earlier unsubscribing.
  await buy();
  expect(await isListed()).toBe("yes");
});

test("whoever has unsubscribed stays so when an event that they went to belongs to another brand", async () => {
  const api = signIn();
  const { world } = api;
  const reached = (brandId: string) =>
    recipientsOf(world, {
      brandId,
      event_id: null,
      channel: "email",
      purpose: "marketing",
      audience: { type: "brand_subscribers" },
    }).map(({ to }) => to);
  const buyers = new Set(salesOf(world, "101").orders.map(({ billing }) => billing.email));
  // Picks a buyer of the event whom brand 10 reaches and brand 11 doesn't yet. Otherwise their
  // absence at the end wouldn't show that the unsubscribing outlives the move.
  const gone = reached("10").find((to) => buyers.has(to) && !reached("11").includes(to))!;
  await api.app.request(unsubscribePathOf(world, "10", gone), { method: "POST" });
  // Handing the event to brand 11 brings its buyers along, which could otherwise bring this
  // address back as a subscriber.
  await api.patch("events/101", { owner: "11" });
  expect(reached("11")).not.toContain(gone);
});

test("whoever left their checkout and doesn't want news isn't written to as a ticket holder either", async () => {
  const { app, world } = signIn();
  const message = {
    brandId: "10",
    event_id: "101",
    channel: "email",
    purpose: "service",
    audience: { type: "event_abandoned_carts" },
  } as const;
  const [gone, next] = recipientsOf(world, message).map(({ to }) => to);
  await app.request(unsubscribePathOf(world, "10", gone!), { method: "POST" });
  // The second person moving up to first place shows that the one who unsubscribed was dropped and
  // the next one kept.
  expect(recipientsOf(world, message)[0]!.to).toBe(next);
});

test("who agreed to texts gets none on a number that they gave later without agreeing anew", async () => {
  const { app, world } = signIn();
  // `more` holds what differs between the purchases: the phone number and the boxes ticked.
  const buy = (more: object) =>
    app.request(`${SHOP_PATH}/event/winter-lights-opening-night`, {
      method: "POST",
      body: new URLSearchParams({
        firstName: "Ada",
        lastName: "Byron",
        email: "ada@post.example",
        "tickets-202": "1",
        ...more,
      }),
    });
  const message = { brandId: "10", event_id: null, channel: "sms", purpose: "marketing" } as const;
  // Other seeded subscribers are filtered out by e-mail address, so that only this buyer's numbers
  // are compared.
  const numbers = () =>
    recipientsOf(world, { ...message, audience: { type: "brand_sms_subscribers" } })
      .filter(({ email }) => email === "ada@post.example")
      .map(({ to }) => to);
  await buy({ phone: "+447700900001", optIn: "on", smsOptIn: "on" });
  expect(numbers()).toEqual(["+447700900001"]);
  await buy({ phone: "+447700900002" });
  // The new number has no consent of its own, and the old one isn't used in its place, so nothing
  // is left.
  expect(numbers()).toEqual([]);
});

// Each row gives the test's name, changes to the last ticket type, whether the buyer comes on two
// days, and optionally another start for the event. Undefined slot fields turn the time slot into
// an ordinary ticket type with its own check-in time.
test.each([
  ["at a time slot", {}, false],
  ["on one evening of several", { slotGroupId: undefined, slotGroupName: undefined }, false],
  ["after a matinee", { slotGroupId: undefined, slotGroupName: undefined }, false, "2090-03-02 14:30:00"],
  ["on two days, and is written to about the second,", {}, true],
])("whoever comes %s reads its day and time, and not when the event begins", (_, more, comesTwice, startDate?) => {
  const world = new World();
  const event = world.events.find("104")!;
  // The event now begins at 14:30 and the ticket's check-in at 16:00 on the same day, so the
  // subject shows which of the two times was used.
  if (startDate) world.events.change(event.id, { startDate, endDate: "2090-03-02 22:00:00" });
  const types = ticketTypes(world).all(({ eventId }) => eventId === event.id);
  const last = types.at(-1)!;
  ticketTypes(world).change(last.id, { checkInStart: "2090-03-02 16:00:00", ...more });
  const billing = { firstName: "Ada", lastName: "Byron", email: "ada@post.example" };
  const bought = comesTwice ? [types.at(-2)!, last] : [last];
  placeOrder(world, event, { buyer: billing, tickets: bought.map(({ id }) => ({ typeId: id, quantity: 1 })) });
  const message = { brandId: event.ownerId, event_id: event.id, channel: "email", purpose: "service" } as const;
  // A buyer with two types is addressed through the last one only, so the message has to name that
  // day and not the earlier one.
  const audience = comesTwice ? { type: "event_ticket_types", ticket_type_ids: [last.id] } : { type: "event_all" };
  const subject = "{event_date}, {event_time}";
  sendCampaign(world, createCampaign(world, { ...message, audience, subject }));
  world.clock.advance(MINUTE);
  expect(lastMessageTo(world, billing.email)?.subject).toBe("Thursday, 2 March 2090, 16:00");
});

test("whoever comes at a time slot that the event has moved away from isn't told its old day", () => {
  const world = new World();
  const event = world.events.find("104")!;
  const slot = ticketTypes(world)
    .all(({ eventId }) => eventId === event.id)
    .at(-1)!;
  const buyer = { firstName: "Ada", lastName: "Byron", email: "ada@post.example" };
  placeOrder(world, event, { buyer, tickets: [{ typeId: slot.id, quantity: 1 }] });
  ticketTypes(world).change(slot.id, { checkInStart: "2090-03-02 16:00:00" });
  // Only the event moves, by a week; the slot still says 2 March, a day on which the event no
  // longer takes place, and so no start is expected.
  const moved = world.events.change(event.id, { startDate: "2090-03-09 10:00:00", endDate: "2090-03-09 18:00:00" });
  expect(expectedAt(world, moved)(buyer.email).start).toBeUndefined();
});

test("whoever bought a friend's place, too, is written to about their own", () => {
  const world = new World();
  const event = world.events.find("104")!;
  // The last two types: the friend's comes first, and the buyer's own is the one set to 16:00 on 2
  // March.
  const [theirs, own] = ticketTypes(world)
    .all(({ eventId }) => eventId === event.id)
    .slice(-2);
  ticketTypes(world).change(own!.id, { checkInStart: "2090-03-02 16:00:00" });
  const buyer = { firstName: "Ada", lastName: "Byron", email: "ada@post.example" };
  const order = placeOrder(world, event, {
    buyer,
    tickets: [theirs!, own!].map(({ id }) => ({ typeId: id, quantity: 1 })),
  });
  // The first ticket is the friend's, as the order was placed with `theirs` before `own`. Only its
  // e-mail address changes, so the address alone has to tell the two people apart.
  changeTickets(world, [order.tickets[0]!], { holder: { ...buyer, email: "friend@post.example" } });

  const message = { brandId: event.ownerId, event_id: event.id, channel: "email", purpose: "service" } as const;
  const audience = { type: "event_ticket_types", ticket_type_ids: [theirs!.id] };
  // The audience is the friend's ticket type, and the buyer who paid for it isn't among the
  // recipients.
  expect(recipientsOf(world, { ...message, audience }).map(({ to }) => to)).toEqual(["friend@post.example"]);
  // The buyer's start comes from the ticket they kept, not from the one they handed on.
  expect(expectedAt(world, event)(buyer.email).start).toMatch(/^2090-03-02/);
});
