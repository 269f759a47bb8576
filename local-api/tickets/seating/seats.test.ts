/*
 * Drives seat sales through the API and the shop's pages, and checks who ends up where. The tests
 * start from `seated` or plain `signIn`, act mostly through requests, and read the result from the
 * last order, a seat's status or a new `seatingOf`. Events 121 to 123 sell by the platform's own
 * map, 124 and 125 by the provider's chart, and 124 has two nights. Many expected seats follow
 * from the sales in the seed, so a change to its sketches or to the spread of its buyers moves
 * them.
 */
import { expect, test } from "vitest";
import { MINUTE } from "../../clock.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { salesOf } from "../../sales/ledger.ts";
import { cancelOrder, mayEnter } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { fromApiTime } from "../../times.ts";
import { auctions, bids } from "../auctions.ts";
import { ticketTypes } from "../inventory.ts";
import { isSoldOut } from "../on-offer.ts";
import { seatMaps } from "../seat-maps.ts";
import { charts, seasonEvents } from "./charts.ts";
import { seatingOf } from "./seats.ts";
import { addSeatedEvents } from "./seed.ts";

/**
 * `lastOrder` reads the ledger anew on each call, as the newest order changes during a test.
 * `statusOf` asks about event 123, whatever event the test is about.
 */
function seated() {
  const api = signIn();
  addSeatedEvents(api.world);
  const guest = { first_name: "Ada", last_name: "King" };
  const lastOrder = (eventId: string) => salesOf(api.world, eventId).orders.at(-1)!;
  return {
    ...api,
    lastOrder,
    statusOf: async (seat: string) => (await api.get("event/123/seats/statuses")).data.statuses[seat],
    issue: (eventId: string, more: object) =>
      api.post(`events/${eventId}/guest-tickets`, {
        items: [{ ...guest, quantity: 1, ticketHolders: [guest], ...more }],
      }),
    buy: (address: string, typeId: string) =>
      api.app.request(address, {
        method: "POST",
        body: new URLSearchParams({ email: "bo@example.com", [`tickets-${typeId}`]: "1" }),
      }),
  };
}

/**
 * Seat 3 of booth 1. The seed sells seats 1 and 2, so this is the first free one, and a sale that
 * can't have it gets seat 4.
 */
const SEAT = "10-1-3";

test("a reservation keeps its seats from everybody else until it runs out", async () => {
  const api = seated();
  const { reservationId } = (await api.post("event/123/seats/reservations", { seats: [SEAT] })).data;
  // Knowing the id isn't enough: a reservation counts only for the user who made it.
  expect(
    (await api.as(USERS.admin).post("event/123/seats/reservations", { seats: [SEAT], reservationId })).status,
  ).toBe(409);
  // One taken seat refuses the whole request, so 10-1-4 isn't blocked either, and the guest below
  // gets it.
  expect((await api.post("event/123/seats/block", { seats: [SEAT, "10-1-4"] })).status).toBe(409);
  await api.issue("123", { ticketTypeID: "12310" });
  expect(api.lastOrder("123").tickets[0]?.seatName).toBe("Booth 1 seat 4");

  // Once its `until` lies behind the clock, the claim no longer counts. Its id is then refused,
  // rather than the guest getting some other seat.
  api.world.clock.advance(16 * MINUTE);
  expect(await api.statusOf(SEAT)).toBe("available");
  expect((await api.issue("123", { ticketTypeID: "12310", reservation_id: reservationId })).body.code).toBe(
    "reservation_expired",
  );
});

test("held seats are sold as their own type only, and are free again once the order is cancelled", async () => {
  const api = seated();
  const { reservationId: reservation_id } = (await api.post("event/123/seats/reservations", { seats: ["10-1-6"] }))
    .data;
  // 12320 is for tables, and the reserved seat is in a booth. Tickets come from the reserved seats
  // alone here, so free tables elsewhere don't help.
  expect((await api.issue("123", { ticketTypeID: "12320", reservation_id })).body.code).toBe("no_seats");
  await api.issue("123", { ticketTypeID: "12310", reservation_id });
  expect(await api.statusOf("10-1-6")).toBe("booked");
  // The clock hasn't moved, so "available" also shows that the sale used up the reservation;
  // otherwise the seat would be "reserved" again.
  cancelOrder(api.world, api.lastOrder("123"));
  expect(await api.statusOf("10-1-6")).toBe("available");
});

test("guests are let into a full house without a seat, where stock is overridden", async () => {
  const api = seated();
  const seats = seatingOf(api.world, api.world.events.find("123")!).freeFor("12310");
  await api.post("event/123/seats/block", { seats: seats.slice(1).map(({ id }) => id) });
  const issue = (flagOverrideStock: boolean) => {
    const guest = { first_name: "Jo", last_name: "Reed", email: "jo@example.com" };
    const item = { ...guest, ticketTypeID: "12310", quantity: 2, ticketHolders: [guest, guest] };
    return api.post("events/123/guest-tickets", { items: [item], flagOverrideStock });
  };
  expect((await issue(false)).body.code).toBe("no_seats");
  // The refused attempt has cost nothing: the first guest still gets the one seat left free, and
  // the second goes without.
  await issue(true);
  expect(api.lastOrder("123").tickets.map(({ seatName }) => seatName)).toEqual([seats[0]!.name, undefined]);
});

test("a group booking's passes get free seats, also those that are added later", async () => {
  const api = seated();
  const passes = (quantity: number) => ({
    line_items: [{ item_type: "ticket", reference_id: 12310, quantity, unit_price: "20" }],
  });
  const buyer = { purchaser_first_name: "Bo", purchaser_last_name: "Reed", purchaser_email: "bo@example.com" };
  await api.post("event/123/seats/block", { seats: [SEAT] });
  const { id } = (await api.post("events/123/group-bookings", { ...buyer, ...passes(1) })).data;
  // The quantity is the new total, not an increase: the first pass keeps seat 4, and the added one
  // takes seat 5.
  await api.patch(`events/123/group-bookings/${id}`, passes(2));
  expect(api.lastOrder("123").tickets.map(({ seatName }) => seatName)).toEqual(["Booth 1 seat 4", "Booth 1 seat 5"]);
});

test("for a play, guests and a company's passes wait without a seat until somebody chooses their night", async () => {
  const { world, issue, lastOrder, post, patch, get } = seated();
  // `freeFor` answers as of the moment `seatingOf` was called. That it equals a new one further
  // down means that neither the guest nor the passes took a seat.
  const { freeFor } = seatingOf(world, world.events.find("124")!);
  await issue("124", { ticketTypeID: "12410" });
  const [guest] = lastOrder("124").tickets;
  await post("events/124/group-bookings", {
    purchaser_first_name: "Bo",
    purchaser_last_name: "Reed",
    purchaser_email: "bo@example.com",
    line_items: [{ item_type: "ticket", reference_id: 12410, quantity: 10, unit_price: "20" }],
  });
  // A change of type doesn't seat a ticket that had no seat, so the guest must still be on the
  // waiting list, now as 12420.
  await post(`event/124/order/${guest!.orderId}/ticket-type`, { ticketTypeId: "12420" });
  const waiting: { id: string }[] = (await get("event/124/seat-chart/unassigned-tickets")).data;
  const ids = [guest!, ...lastOrder("124").tickets].map(({ id }) => id);
  expect(ids).toHaveLength(11);
  // The guest and ten passes make 11. The list may hold more, since the seed leaves two sold
  // tickets of this event without a seat.
  expect(waiting.map(({ id }) => id)).toEqual(expect.arrayContaining(ids));
  expect((await patch(`event/124/ticket/${guest!.id}`, { seatName: "Stalls-F-3" })).status).toBe(422);
  expect(seatingOf(world, world.events.find("124")!).freeFor("12410")).toEqual(freeFor("12410"));

  const seats = freeFor("12410").map(({ name }) => name);
  // Skips the guest, whose new type doesn't fit these seats. "main" stands for all nights, and the
  // tenth pass, at index 9, gets `seats[9]`.
  for (const [at, ticketId] of ids.slice(1).entries())
    await post("event/124/seat-chart/assign", { ticketId, seats: [seats[at]], activeId: "main" });
  expect(lastOrder("124").tickets.at(-1)?.seatName).toBe(seats[9]);
  expect(lastMessageTo(world, "bo@example.com")).toBeUndefined();
});

// Event 123 gives the winner its first free booth seat; 124 has nights, so the ticket waits
// without one. The bid of 200 becomes a ticket price of 20000, a hundred times the number.
test.for([
  { eventId: "123", typeId: "12310", seatName: "Booth 1 seat 3" },
  { eventId: "124", typeId: "12410", seatName: undefined },
])("the winner of an auction gets the seat $seatName at event $eventId", async ({ eventId, typeId, seatName }) => {
  const { world, post, lastOrder } = seated();
  const auction = auctions(world).create({ ...auctions(world).find("1")!, eventId, ticketTypeIds: [Number(typeId)] });
  bids(world).create({ auctionId: auction.id, customerId: "3", amount: 200, status: "placed" });
  await post(`events/${eventId}/auctions/${auction.id}/complete`);
  expect(lastOrder(eventId).tickets).toMatchObject([{ typeId, price: 20000 }]);
  expect(lastOrder(eventId).tickets[0]?.seatName).toBe(seatName);
});

test("the shop offers no more tickets than there are seats, and the next release once they are gone", async () => {
  const { app, world, post, buy } = seated();
  const shop = "/_outside/shop/event/seated-123";
  const offers = async () =>
    [...(await (await app.request(shop)).text()).matchAll(/"tickets-(\d+)"\s+min="0"\s+max="(\d+)"/g)].map(
      ([, id, most]) => `${most} of ${id}`,
    );
  ticketTypes(world).change("12310", { sortOrder: 9, flagAlwaysAvailable: false });
  const free = seatingOf(world, world.events.find("123")!).freeFor("12320");
  // Of 32 table tickets 6 are sold, so stock alone would leave 26. The single free seat is what
  // brings the offer down to 1.
  await post("event/123/seats/block", { seats: free.slice(1).map(({ id }) => id) });
  expect(await offers()).toEqual(["1 of 12320"]);
  await buy(shop, "12320");
  expect(await offers()).toEqual(["20 of 12310"]);
});

test("a copy of a ticket type is sold the seats of its source, not those at other prices", () => {
  const { world } = seated();
  const source = ticketTypes(world).find("12140")!;
  // The plan names the seeded types by id, and the copy has a new one. Without a link to its
  // source's tier, `freeFor` would take it for a type that isn't on the map and offer it free
  // seats at every price.
  const copy = ticketTypes(world).create({ ...source, displayName: "Boxes (copy)" });
  const { freeFor } = seatingOf(world, world.events.find("121")!);
  expect(freeFor(copy.id)).toEqual(freeFor(source.id));
});

test("a drawn section is sold as the types that bear its name, and as those that have no section", () => {
  const { world } = signIn();
  const names = ["Nave pew", "Aisle", "Nave: child", "Student"];
  const types = ticketTypes(world)
    .all(({ eventId }) => eventId === "101")
    .slice(0, names.length);
  // Two sections of one row with two seats make 4 seats. "Nave pew" and "Nave: child" get the
  // Nave's 2, "Aisle" its own 2, and "Student", which names no section, all 4.
  const sections = ["Nave", "Aisle"].map((name) => ({ name, rows: 1, seats: 2 }));
  seatMaps(world).change("501", { data: JSON.stringify({ sections }) });
  for (const [at, { id }] of types.entries())
    ticketTypes(world).change(id, { seatMapId: "501", displayName: names[at] });
  const event = world.events.change("101", { flagSeatMapAllowed: true });
  const { freeFor } = seatingOf(world, event);
  expect(types.map(({ id }) => freeFor(id).length)).toEqual([2, 2, 2, 4]);
});

test("a drawing keeps the seats that are sold or blocked, also under another name for their section", async () => {
  const { world, issue, lastOrder, patch, post } = seated();
  world.events.change("101", { flagSeatMapAllowed: true });
  await issue("101", { ticketTypeID: "203" });
  expect(lastOrder("101").tickets[0]?.seatName).toBe("Front balcony A1");
  const draw = async (name: string, seats: number) => {
    const data = JSON.stringify({ sections: [{ name, rows: 1, seats }] });
    const attributes = { name: "Balcony", data };
    return (await patch("event/101/update-seat-map/501", { data: { attributes } })).status;
  };
  // The section is part of a seat's name. Drawn as "Circle", the same row would lose the sold
  // "Front balcony A1".
  expect([await draw("Circle", 4), await draw("Front balcony", 4)]).toEqual([422, 200]);
  await post("event/101/seats/block", { seats: ["501s1-1-3"] });
  // Seat 3 is blocked: a row of two would drop it, a row of three keeps it. The fourth may go, as
  // nobody has it.
  expect([await draw("Front balcony", 2), await draw("Front balcony", 3)]).toEqual([422, 200]);
});

test("a ticket moves only to a free seat of its type", async () => {
  const api = seated();
  await api.post("event/123/seats/block", { seats: ["10-1-6"] });
  await api.issue("123", { ticketTypeID: "12310" });
  const move = async (seatName: string) =>
    (await api.patch(`event/123/ticket/${api.lastOrder("123").tickets[0]!.id}`, { seatName })).status;
  // In turn: sold in the seed, blocked above, a table rather than a booth, and free. Only one move
  // can succeed, so it doesn't matter that they are sent together.
  const seats = ["Booth 1 seat 1", "Booth 1 seat 6", "Table 3 seat 1", "Booth 1 seat 5"];
  expect(await Promise.all(seats.map(move))).toEqual([422, 422, 422, 200]);
});

test("tickets that move to another type leave their seats for free ones of that type", async () => {
  const api = seated();
  const { id, tickets } = api.lastOrder("124");
  const seats = () => tickets.map(({ seatName }) => seatName);
  // The seed fills pairs 0, 3, 6, 11 and 14 of the stalls. Pair 14 starts at index 28, and with 22
  // seats to a row that is seat 7 of row B.
  expect(seats()).toEqual(["Stalls-B-7", "Stalls-B-8"]);
  await api.post(`event/124/order/${id}/ticket-type`, { ticketTypeId: "12420" });
  expect(seats()).toEqual(["Upper gallery-GA-1", "Upper gallery-GA-2"]);
});

test("an invitation's link buys its seat, once, for its promoter, also when the others are sold out", async () => {
  const api = seated();
  const invitation = { email: "bo@example.com", seat_id: "10-1-6", ticket_type_id: "12310", promoter_id: "3" };
  const { id } = (await api.post("event/123/reserved-seat", invitation)).data.attributes;
  const { url } = (await api.get(`event/123/reserved-seat/${id}/url`)).data;
  expect(await api.statusOf("10-1-6")).toBe("predefined");
  // Takes the type off sale in general, so that the purchase below can succeed only through the
  // invitation.
  await api.post("event/123/ticket-type/12310/sold-out", {});
  expect([(await api.buy(url, "12310")).status, (await api.buy(url, "12310")).status]).toEqual([303, 410]);
  expect(api.lastOrder("123")).toMatchObject({ promoterId: "3", tickets: [{ seatName: "Booth 1 seat 6" }] });
});

test("a channel's seats are sold to its invitations only", async () => {
  const api = seated();
  const channel = (await api.post("event/125/seat-chart/channels", { name: "Press", seats: ["Stalls-A-3"] })).data;
  // A-1 and A-2 are sold and the channel holds A-3, so the first free seat for the shop is A-4.
  await api.buy("/_outside/shop/event/seated-125", "12510");
  expect(api.lastOrder("125").tickets[0]?.seatName).toBe("Stalls-A-4");
  const { id } = (await api.post("event/125/reserved-seat", { email: "bo@example.com", channel_id: channel.id })).data
    .attributes;
  await api.buy((await api.get(`event/125/reserved-seat/${id}/url`)).data.url, "12510");
  expect(api.lastOrder("125").tickets[0]?.seatName).toBe("Stalls-A-3");
});

test("a season's seat is sold once for each day, and then not for all days", async () => {
  const api = seated();
  const [first, second] = seasonEvents(api.world)
    .all()
    .map(({ id }) => `124.${id}`);
  const statuses = [];
  // The second sale clashes on the same night. The third is for all nights, which overlaps with
  // the first sale, while the second night by itself is still free.
  for (const day of [first, first, "124", second])
    statuses.push(
      (await api.issue("124", { ticketTypeID: "12410", seats_io_seats: "Stalls-F-3", seats_io_event_id: day })).status,
    );
  expect(statuses).toEqual([201, 409, 409, 201]);
});

test("whoever buys one ticket for a season sits there on the first night that has room for them", async () => {
  const { world, buy, lastOrder, post } = seated();
  const [first, second] = seasonEvents(world).all();
  const event = world.events.find("124")!;
  const buyOne = async () => {
    expect((await buy("/_outside/shop/event/seated-124", "12410")).status).toBe(303);
    return lastOrder("124").tickets.map(({ seatDayId }) => seatDayId);
  };
  expect(await buyOne()).toEqual([first!.id]);
  const { seatName = "" } = lastOrder("124").tickets[0]!;
  // A ticket with a `seatDayId` takes its seat for that night alone, so the same name is free on
  // the other.
  expect([first, second].map((night) => seatingOf(world, event, night!.id).statusOf(seatName))).toEqual([
    "booked",
    "available",
  ]);

  const seats = seatingOf(world, event, first!.id)
    .freeFor("12410")
    .map(({ id }) => id);
  await post("event/124/seat-chart/block", { seats, activeId: `124.${first!.id}` });
  expect(await buyOne()).toEqual([second!.id]);
  expect(isSoldOut(world, ticketTypes(world).find("12410")!)).toBe(false);
  // Its seats are still free, but a night that is switched off doesn't count as room.
  second!.isEnabled = false;
  expect(isSoldOut(world, ticketTypes(world).find("12410")!)).toBe(true);
});

test("a season's seat lets in on its own night only", async () => {
  const { world, issue, lastOrder } = seated();
  const nights = seasonEvents(world).all();
  const seat = { seats_io_seats: "Stalls-F-3", seats_io_event_id: `124.${nights[1]!.id}` };
  await issue("124", { ticketTypeID: "12410", ...seat });
  const entries = nights.map(({ eventStartsAt }) => {
    world.clock.advance(fromApiTime(eventStartsAt) - world.now().getTime());
    return mayEnter(world, lastOrder("124").tickets[0]!);
  });
  expect(entries).toEqual([false, true]);
});

test("nobody buys by an invitation to a night that is switched off, nor is invited to it", async () => {
  const { world, post, get, buy } = seated();
  const night = seasonEvents(world).all()[1]!;
  const invitation = { seat_id: "Stalls-F-3", ticket_type_id: "12410", active_id: `124.${night.id}` };
  const invite = () => post("event/124/reserved-seat", { email: "bo@example.com", ...invitation });
  const { id } = (await invite()).data.attributes;
  const { url } = (await get(`event/124/reserved-seat/${id}/url`)).data;
  night.isEnabled = false;
  expect((await buy(url, "12410")).status).toBe(422);
  expect((await invite()).body.message).toBe("This seat map event is disabled");
  // The refused purchase hasn't used up the link, so it works once the night is back on.
  night.isEnabled = true;
  expect((await buy(url, "12410")).status).toBe(303);
});

// The stalls have 6 rows of 22. Ticket types are linked by category, so a new one breaks the link.
// One seat per row drops sold seats such as A-2. Five rows drop row F, where only the blocked F-22
// stands in the way, as the seed sells no further than row B.
test.for([
  ["SEAT_MAP_CATEGORY_CONFLICT", { category: "Other" }],
  ["SEAT_MAP_PUBLISH_NOT_ALLOWED", { seats: 1 }],
  ["SEAT_MAP_PUBLISH_NOT_ALLOWED", { rows: 5 }],
] as const)("a chart that drops what is sold, blocked or linked isn't published: %s, %o", async ([code, change]) => {
  const api = seated();
  await api.post("event/124/seat-chart/block", { seats: ["Stalls-F-22"] });
  const chart = charts(api.world).find("chart-124")!;
  // `with` and the spread make copies, so the published chart stays as it was for the comparison.
  chart.draft = chart.published.with(0, { ...chart.published[0]!, ...change });
  expect((await api.post("event/124/seat-chart/publish")).body.code).toBe(code);
});
