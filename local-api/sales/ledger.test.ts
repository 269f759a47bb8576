/*
 * Tests the demo world's sales from the seeded past to refunds, door scans and deposits. Many
 * tests start from a fresh World with one order, change it through the writes and then read the
 * same order object again, because the writes change it in place. Stock is read anew after each
 * write. Where a rule depends on time, the test moves the world's clock or sets the event's dates
 * around its present moment. A few go through the API, to check what a role or a client gets to
 * see.
 */
import { expect, test, vi } from "vitest";
import { eventDays } from "../artists/programme.ts";
import { DAY, HOUR } from "../clock.ts";
import { clockAt, momentAt } from "../events/event-rules.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { addOns, stockOf, ticketTypes } from "../tickets/inventory.ts";
import { SEEDED_SALES } from "../tickets/seed.ts";
import { World } from "../world.ts";
import { customers } from "./customers.ts";
import { depositOf, paidOf, partsOf, returnableOf, revenueOf, toDecimal, toMoneyText } from "./figures.ts";
import { addLargeEvent } from "./large-event.ts";
import { addOnsSoldOf, findOrder, ordersOfBrand, salesOf, soldOf, visitsOf } from "./ledger.ts";
import { cancelOrder, changeOrder, changeTickets, issueGuestTickets, placeOrder } from "./writes.ts";
import { refundOrder, scanTicket, unscanTicket } from "./writes.ts";
import type { Item } from "./records.ts";

const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };

/**
 * Type 204 has 40 left in a fresh world, so buying 37 leaves 3. `left` is a function because the
 * stock has to be counted again after every write.
 */
function afterBuying(quantity: number) {
  const world = new World();
  const event = world.events.find("101")!;
  const order = placeOrder(world, event, { buyer, tickets: [{ typeId: "204", quantity }] });
  return { world, event, order, left: (id = "204") => stockOf(world, ticketTypes(world).find(id)!) };
}

test("the seeded orders add up to each type's and add-on's figure, and lie in the past", () => {
  const world = new World();
  for (const type of ticketTypes(world).all()) expect(soldOf(world, type)).toBe(SEEDED_SALES.types[type.id] ?? 0);
  // Without a fallback to 0, unlike the line for types: each add-on needs a figure of its own in
  // the seed.
  for (const addOn of addOns(world).all()) expect(addOnsSoldOf(world, addOn)).toBe(SEEDED_SALES.addOns[addOn.id]);
  const orders = [...ordersOfBrand(world, "10"), ...ordersOfBrand(world, "11")];
  // Comparing the filtered list with an empty one makes a failure print the offending orders
  // themselves.
  expect(orders.filter((order) => order.placedAt >= +world.startedAt || !Number.isInteger(revenueOf(order)))).toEqual(
    [],
  );
  expect(orders.filter(({ customerId }) => !customers(world).find(customerId))).toEqual([]);
  expect(new Set(orders.map(({ currency }) => currency))).toEqual(new Set(["GBP", "EUR", "JPY"]));
});

test.each([
  ["IDR", "150000.00", "IDR 150,000.00"],
  ["GBP", "150000.00", "£150,000.00"],
  ["JPY", "15000000", "JP¥15,000,000"],
  ["KWD", "15000.000", "KWD 15,000.000"],
])("amounts in %s have as many decimals as the platform counts", (currency, decimal, text) => {
  // The same 15,000,000 minor units each time: two decimals make 150000.00, none 15000000, three
  // 15000.000.
  expect(toDecimal(15_000_000, currency)).toBe(decimal);
  // The formatted text may hold a no-break space between currency and amount, which would not
  // equal the plain one in the table.
  expect(toMoneyText(15_000_000, currency).replaceAll("\u00a0", " ")).toBe(text);
});

test("event 101 shows every kind of order", () => {
  const world = new World();
  const { orders } = salesOf(world, "101");
  // Ten is every member of OrderStatus, and three below is every channel, so a new status or
  // channel needs a seeded order and a higher number here.
  expect(new Set(orders.map(({ status }) => status)).size).toBe(10);
  expect(new Set(orders.map(({ channel }) => channel)).size).toBe(3);
  const marks = ["dispute", "giftTo", "guestCount", "resoldFromOrderId", "promoCode", "promoterId", "viewId"] as const;
  // What is left are the marks that no order carries. A mark counts only when truthy, so a
  // guestCount of 0 would not do.
  expect(marks.filter((mark) => !orders.some((order) => order[mark]))).toEqual([]);
  expect(visitsOf(world, "101").some(({ abandoned }) => abandoned)).toBe(true);
});

test("the past is the same whenever the world starts, and however late it is first asked for", () => {
  vi.setSystemTime("2031-05-14T03:10:00Z");
  const early = new World();
  vi.useRealTimers();
  const late = new World();
  // Sales are made up at the first salesOf, which for this world comes only after the 40 days.
  // Anything seeded from the current time instead of the world's start would make the two stories
  // differ.
  late.clock.advance(40 * DAY);
  const story = (world: World) => salesOf(world, "101").orders.map((order) => [order.status, revenueOf(order)]);
  expect(story(late)).toEqual(story(early));
  expect(salesOf(late, "101").scans).toEqual([]);
});

test("a large event has as many orders as asked for, each found by its id", () => {
  const world = new World();
  const { orders } = salesOf(world, addLargeEvent(world, 1200).id);
  expect(orders).toHaveLength(1200);
  // An id ends in the order's place counted from 1, so orders[1100] carries 1101 and findOrder
  // subtracts the one again. toBe asks for the very same object, not an equal copy.
  expect(findOrder(world, orders[1100]!.id)).toBe(orders[1100]);
});

test("guests who together want more than is left get nothing, unless the stock is overridden", () => {
  const { world, event, left } = afterBuying(37);
  // Either guest's 2 would fit into the 3 that are left; only the sum of 4 does not. The stock
  // must therefore be checked for all guests before the first order is written, or one of them
  // would keep tickets after the throw.
  const guests = [2, 2].map((quantity) => ({ buyer, tickets: [{ typeId: "204", quantity }] }));
  expect(() => issueGuestTickets(world, event, guests)).toThrow("Only 3 of Student left");
  expect(left()).toBe(3);
  expect(issueGuestTickets(world, event, guests, { overridesStock: true }).map(revenueOf)).toEqual([0, 0]);
  // Four tickets went out with 3 left, and the stock still reads 0 rather than -1.
  expect(left()).toBe(0);
});

test("a ticket out of a hold leaves the public stock alone", () => {
  const { world, event, left } = afterBuying(1);
  const [before, draft] = [left("202"), { buyer, tickets: [{ typeId: "202", quantity: 15, holdId: "1" }] }];
  placeOrder(world, event, draft);
  expect(left("202")).toBe(before);
  // The hold has 20 places: the first 15 leave 5, too few for the same draft again. The refusal
  // goes by the hold's own count, whatever the public stock is.
  expect(() => placeOrder(world, event, draft)).toThrow("Only 5");
});

test("a part of the money keeps the tickets good; nothing is refunded twice or revived", () => {
  const { world, order, left } = afterBuying(2);
  refundOrder(world, order, { amount: 2000 });
  // The two tickets brought in 3000, so 1000 remains after 2000 went back. Both still count as
  // sold, hence 38 and not 40.
  expect([order.status, revenueOf(order), left()]).toEqual(["Paid", 1000, 38]);
  expect(() => refundOrder(world, order, { amount: 1001 })).toThrow("no more than was paid");
  // Without an amount, a refund returns whatever is left of the money, and only then do the
  // tickets go back into the stock.
  expect(refundOrder(world, order).amount).toBe(1000);
  expect([order.status, revenueOf(order), left()]).toEqual(["Refunded", 0, 40]);
  for (const write of [refundOrder, cancelOrder]) expect(() => write(world, order)).toThrow("already");
  expect(() => changeOrder(world, order, { status: "Paid" })).toThrow("already");
});

test("a change of type moves the stock, and needs enough of it", () => {
  const { world, order, left } = afterBuying(16);
  // 16 tickets want to move and type 205 has 15 left, so none of them moves. Afterwards 4 do: 204
  // goes from 24 to 28, and 205 from 15 to 11.
  expect(() => changeTickets(world, order.tickets, { typeId: "205" })).toThrow("Only 15");
  changeTickets(world, order.tickets.slice(0, 4), { typeId: "205" });
  expect([left(), left("205")]).toEqual([28, 11]);
});

test("a ticket gets in once, at its own event, while it is good", () => {
  const { world, event, order } = afterBuying(2);
  const [first, second] = order.tickets;
  const scan = (code: string, at = event) => scanTicket(world, at, { code, staff: "Jonas", zone: "Gate" }).refusal;
  cancelOrder(world, order, { items: [second!] });
  const scans = [
    scan(first!.id, world.events.find("102")),
    scan(first!.id),
    scan(first!.id),
    scan(second!.id),
    scan("x"),
  ];
  expect(scans).toEqual(["wrong_event", undefined, "already_checked_in", "not_valid", "unknown_ticket"]);
  // Taking the admission back makes the ticket good for one more entry.
  unscanTicket(world, first!);
  expect(scan(first!.id)).toBeUndefined();
});

test.each([
  ["a table's guests come one by one", { kind: "table", maxGuests: 2 }, [true, true, false, false, false]],
  [
    "once a day, with its night",
    { ticketScanRules: [{ period: "day", quantity: 1 }] },
    [true, false, false, false, true],
  ],
  ["once an hour", { ticketScanRules: [{ period: "hour", quantity: 1 }] }, [true, false, true, true, true]],
] as const)("tickets for several entries: %s", (_, rules, admitted) => {
  const { world, event, order } = afterBuying(1);
  const [{ id, typeId }] = order.tickets as [Item];
  Object.assign(ticketTypes(world).find(typeId)!, rules);
  // The hours add up, so the scans happen 0, 0, 1, 15 and 17 hours after the start. For the daily
  // rule, 15 hours later is still the first day with its night, and 17 hours later is the next
  // day.
  const scans = [0, 0, 1, 14, 2].map((hours) => {
    world.clock.advance(hours * HOUR);
    return !scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" }).refusal;
  });
  expect(scans).toEqual(admitted);
});

test("a weekend's pass lets in on Saturday morning, whenever Friday began and Sunday ends", () => {
  const { world, event, order } = afterBuying(1);
  const [{ id, typeId }] = order.tickets as [Item];
  Object.assign(event, { startDate: "2027-07-16 16:00:00", endDate: "2027-07-18 14:00:00" });
  // With no programme days left, the days of the pass can only follow from the event's start and
  // end.
  for (const day of eventDays(world).all()) eventDays(world).remove(day.id);
  Object.assign(ticketTypes(world).find(typeId)!, { ticketScanRules: [{ period: "day", quantity: 1 }] });
  // One in the morning still belongs to Friday's night and is refused. Nine o'clock is a new day,
  // although fewer than 24 hours have passed since Friday's start at 16:00.
  const scans = ["2027-07-16 17:00:00", "2027-07-17 01:00:00", "2027-07-17 09:00:00"].map((time) => {
    // The clock moves by a span, so the wanted time on the event's own clock is first turned into
    // a moment and the present one taken off.
    world.clock.advance(+momentAt(event, time) - +world.now());
    return scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" }).refusal;
  });
  expect(scans).toEqual([undefined, "already_checked_in", undefined]);
});

test("an event's rule for its door holds for each type without one, and for everybody at a table", () => {
  const { world, event, order } = afterBuying(2);
  event.eventRules = { ticket_scan_rules: [{ period: "day", quantity: 2 }] };
  const [{ id, typeId }] = order.tickets as [Item];
  const scan = () => scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" }).refusal;
  expect([scan(), scan(), scan()]).toEqual([undefined, undefined, "already_checked_in"]);
  // As a table for 2 guests with 2 entries each, the ticket now allows 4 a day. Two are used
  // already, so two more get in and the fifth is refused.
  Object.assign(ticketTypes(world).find(typeId)!, { kind: "table", maxGuests: 2 });
  expect([scan(), scan(), scan()]).toEqual([undefined, undefined, "already_checked_in"]);
  // Takes back one admission, not all four, so exactly one further scan succeeds.
  unscanTicket(world, order.tickets[0]!);
  expect([scan(), scan()]).toEqual([undefined, "already_checked_in"]);
});

test("whoever comes in time gets their deposit back, once, and their ticket stays good", () => {
  const { world, event, order } = afterBuying(2);
  const [first, second] = order.tickets as [Item, Item];
  const timeIn = (hours: number) => clockAt(event, new Date(+world.now() + hours * HOUR));
  // The event began an hour ago and the deadline is 120 minutes after its start, so an hour is
  // left. The first ticket is in time; the second, scanned two hours later, is not.
  Object.assign(event, { startDate: timeIn(-1), endDate: timeIn(4) });
  const deadline = {
    flagRefundedUponCheckInDeadlineMode: "after_start",
    flagRefundedUponCheckInDeadlineOffsetMinutes: 120,
  };
  Object.assign(ticketTypes(world).find(first.typeId)!, { flagRefundedUponCheckIn: true, ...deadline });
  const scan = ({ id }: Item) => scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" }).refusal;
  scan(first);
  // Scanning out and in again must not pay the deposit a second time, as the single refund below
  // shows.
  unscanTicket(world, first);
  scan(first);
  world.clock.advance(2 * HOUR);
  scan(second);
  expect(order.refunds.map(({ amount }) => amount)).toEqual([first.price]);
  expect(order.tickets.map(({ status, refunded }) => [status, refunded])).toEqual([
    ["checked in", first.price],
    ["checked in", 0],
  ]);
});

test.each([
  ["after its time slot begins", 3, true],
  ["after the event starts, where its doors open before", -1, false],
])("a deposit has to be claimed within an hour %s", (_, hours, isReturned) => {
  const { world, event, order } = afterBuying(1);
  const [{ id, typeId, price }] = order.tickets as [Item];
  const fromStart = (offset: number) => clockAt(event, new Date(+world.now() + offset * HOUR));
  Object.assign(event, { startDate: fromStart(0), endDate: fromStart(8), flagFundlarkEnabled: true });
  Object.assign(event, { fundlarkDeadlineMode: "after_start", fundlarkDeadlineOffsetMinutes: 60 });
  // A slot that begins at hour 3 moves the deadline to hour 4, so the scan at 3.5 is in time.
  // Doors that open an hour before the start do not move it: it stays at hour 1, long past.
  ticketTypes(world).find(typeId)!.checkInStart = fromStart(hours);
  world.clock.advance(3.5 * HOUR);
  scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" });
  expect(order.refunds.map(({ amount }) => amount)).toEqual(isReturned ? [price] : []);
});

test.each([
  ["during the event holds", -1, false],
  ["that the event has left counts no more", -48, true],
])("a deadline for deposits %s", (_, hours, isReturned) => {
  const { world, event, order } = afterBuying(2);
  const timeIn = (offset: number) => clockAt(event, new Date(+world.now() + offset * HOUR));
  Object.assign(event, { startDate: timeIn(-2), endDate: timeIn(4) });
  const [first, second] = order.tickets as [Item, Item];
  // Turns "2027-07-16 16:00:00" into "2027-07-16T16:00", the form in which deadlines are kept
  // here.
  const deadline = timeIn(hours).replace(" ", "T").slice(0, 16);
  const ofType = { flagRefundedUponCheckInDeadlineMode: "specific_time", flagRefundedUponCheckInDeadline: deadline };
  Object.assign(ticketTypes(world).find(first.typeId)!, { flagRefundedUponCheckIn: true, ...ofType });
  scanTicket(world, event, { code: first.id, staff: "Jonas", zone: "Gate" });
  const ofEvent = { fundlarkDeadlineMode: "specific_time", fundlarkDeadline: deadline };
  // Switched on only after the first scan, so that the first ticket goes by its type's setting
  // alone. The same deadline is thus tried at both levels: 0 refunds if it holds, 2 if it lies
  // before the event and is ignored.
  Object.assign(event, { flagFundlarkEnabled: true, ...ofEvent });
  scanTicket(world, event, { code: second.id, staff: "Jonas", zone: "Gate" });
  expect(order.refunds).toHaveLength(isReturned ? 2 : 0);
});

test("a ticket lets nobody in on a day before its own, nor after its last entry, until the event moves on", () => {
  const { world, event, order } = afterBuying(1);
  const [{ id, typeId }] = order.tickets as [Item];
  const type = ticketTypes(world).find(typeId)!;
  const timeIn = (hours: number) => clockAt(event, new Date(+world.now() + hours * HOUR));
  const scan = () => scanTicket(world, event, { code: id, staff: "Jonas", zone: "Gate" }).refusal;
  Object.assign(event, { startDate: timeIn(-2), endDate: timeIn(48) });
  type.checkInStart = timeIn(24);
  expect(scan()).toBe("not_valid");
  // The last entry was an hour ago, so the ticket is refused.
  Object.assign(type, { checkInStart: timeIn(1), checkInEnd: timeIn(-1) });
  expect(scan()).toBe("not_valid");
  // Now the last entry lies before the event's start and no longer counts. The type's start, still
  // an hour ahead, does not keep the holder out either.
  event.startDate = timeIn(0);
  expect(scan()).toBeUndefined();
});

test.each([
  ["producer", { stock: 39, maxInventory: 80 }],
  ["curator", { stock: 39 }],
  ["doorStaff", {}],
] as const)("of a type's figures, %s reads %o", async (role, figures) => {
  const { stock, maxInventory } = (await signIn(USERS[role]).get("events/101/relationships/tickets")).data[2]
    .attributes;
  // toEqual treats an undefined property as absent, so a figure the role may not read has to be
  // missing from the answer.
  expect({ stock, maxInventory }).toEqual(figures);
});

test("of an order paid in parts, a part and then the rest go back: together what was paid", () => {
  const { world, order } = afterBuying(4);
  order.depositPercent = 25;
  const [paid, cost] = [depositOf(order), revenueOf(order)];
  refundOrder(world, order, { amount: 1000 });
  expect(depositOf(order)).toBe(paid - 1000);
  // What is still owed stays the same: a refund lowers the paid part and the order's revenue by
  // the same amount.
  expect(revenueOf(order) - depositOf(order)).toBe(cost - paid);
  expect(() => refundOrder(world, order, { amount: paid })).toThrow("no more than was paid");
  expect(refundOrder(world, order).amount).toBe(paid - 1000);
});

test("beside a table with a deposit, a ticket goes back whole; then the room, and only that ends the order as refunded", async () => {
  const api = signIn();
  // `orders` is the live list, taken before the purchase, so its last entry after the request is
  // the new order.
  const [event, { orders }] = [api.world.events.find("101")!, salesOf(api.world, "101")];
  const room = { room: "1", roomFrom: event.startDate!.slice(0, 10), roomNights: "1", roomGuests: "1" };
  const body = new URLSearchParams({ ...buyer, ...room, "tickets-211": "2", "tickets-202": "1" });
  await api.app.request(shopPathOf(event), { method: "POST", body });
  const order = orders.at(-1)!;
  // The ticket is the cheapest item and comes first, the two tables after it. Each table has 12000
  // paid so far and seats 4 of the 8 guests.
  const [ticket, ...tables] = order.tickets.toSorted((a, b) => a.price - b.price);
  const [stay] = order.charges;
  expect([order.guestCount, depositOf(order)]).toEqual([8, 2400 + 24000]);

  const refund = async (...parts: { id: string }[]) => {
    const { status } = await api.post(`event/101/order/${order.id}/refund`, { itemIds: parts.map(({ id }) => id) });
    return [status, order.refunds.at(-1)?.amount, order.status];
  };
  expect(await refund(ticket!)).toEqual([200, 2400, "Paid"]);
  expect(await refund(tables[0]!)).toEqual([200, 12000, "Paid"]);
  expect((await api.get(`event/101/order/${order.id}`)).data.order.guestCount).toBe(4);
  // No ticket or table is left, but the room is still paid for, so the order reads "Cancelled"
  // while the stay remains confirmed. It becomes "Refunded" once the room's charge goes back too.
  expect(await refund(tables[1]!)).toEqual([200, 12000, "Cancelled"]);
  const stayNow = async () => (await api.get("event/101/accommodation/bookings?search=robin")).data[0].status;
  expect(await stayNow()).toBe("confirmed");
  const isCounted = async () => {
    const { data } = await api.get("events/101/relationships/performance/?section=charges");
    return data.charges.some((row: { short_description: string }) => row.short_description === stay!.name);
  };
  expect(await isCounted()).toBe(true);
  expect(await refund(stay!)).toEqual([200, stay!.amount, "Refunded"]);
  expect(await isCounted()).toBe(false);
  expect(await stayNow()).toBe("refunded");
});

test("an order that nobody has paid has brought in nothing, its charges included", () => {
  const world = new World();
  const charges = [{ type: "charge" as const, name: "VAT", amount: 300 }];
  const draft = { buyer, tickets: [{ typeId: "204", quantity: 1 }], status: "Pending" as const, charges };
  const order = placeOrder(world, world.events.find("101")!, draft);
  // The VAT of 300 is on the order but was not paid, so it must not count as money that could be
  // returned, before or after cancelling.
  expect([paidOf(order), returnableOf(order, partsOf(order))]).toEqual([0, 0]);
  cancelOrder(world, order);
  expect([order.status, returnableOf(order, partsOf(order))]).toEqual(["Cancelled", 0]);
});
