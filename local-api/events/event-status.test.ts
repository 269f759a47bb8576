/*
 * Each test changes an event's state through the API or directly in its world, then checks what
 * follows for posts, orders, links, pages and letters. All of them share `api`, which is replaced
 * before every test, so changes made through one client aren't carried on in the next test's
 * variable. Time passes by moving `world.clock`, and what falls due is checked after that. Many
 * tests keep hold of records from before the change and read their status again afterwards, so
 * they depend on the world altering those same objects.
 */
import { beforeEach, expect, test } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { writeDay } from "../artists/contract-parties.ts";
import { contractTemplates } from "../artists/contract-templates.ts";
import { contracts } from "../artists/contracts.ts";
import { hireSuppliers } from "../artists/hire/records.ts";
import { documentPacks } from "../artists/packs/packs.ts";
import { eventDays } from "../artists/programme.ts";
import { deliveries, RECEIVER } from "../brands/webhook-deliveries.ts";
import { DAY, MINUTE } from "../clock.ts";
import { adCampaigns } from "../marketing/ads/records.ts";
import { sendCampaign } from "../messaging/outbox.ts";
import { createCampaign } from "../messaging/records.ts";
import { SHOP_PATH } from "../outside/checkout.ts";
import { isOnSale } from "../outside/shop.ts";
import { messagesOf } from "../outside/messages.ts";
import { shiftFields, shifts } from "../people/shifts.ts";
import { makeLink, stateOfLink } from "../portals/links.ts";
import { tradeSettingsOf } from "../site/traders/trade-settings.ts";
import { posts } from "../social/network/posts.ts";
import { workItems } from "../social/network/work-items.ts";
import { salesOf } from "../sales/ledger.ts";
import { changeOrder, placeOrder } from "../sales/writes.ts";
import { USERS } from "../seed.ts";
import { signIn, type Client } from "../test-client.ts";
import { auctions, isRunning } from "../tickets/auctions.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { issuedGiftCards } from "../tickets/passes/gift-cards.ts";
import { members } from "../tickets/passes/memberships.ts";
import { toApiTime, whenAndWhere } from "../times.ts";
import { enter } from "../workspace/collection.ts";

let api: Client;
// `void` makes the hook return nothing, because vitest would take a returned function for a
// cleanup to run after the test.
beforeEach(() => void (api = signIn()));

const ANN = { firstName: "Ann", lastName: "Lee", email: "ann@post.example" };
/**
 * The postpone route refuses a request without `postponedUntil`, so the helper below sends this
 * one by default.
 */
const until = "2090-06-01 12:00:00";
/**
 * Without `postponedStart` in `values` the event is postponed with no new day, which many tests
 * here rely on. `values` is spread last, so a test can override the defaults too.
 */
const postpone = (id: string, values: object = {}) =>
  api.post(`events/${id}/postpone`, {
    data: { attributes: { flagPostponed: true, postponedUntil: until, ...values } },
  });
const save = (id: string, attributes: object) => api.patch(`events/${id}`, { data: { attributes } });
const attributesOf = async (id: string) => (await api.get(`events/${id}`)).data.attributes;
/**
 * Asks the app directly instead of going through the signed-in client, and returns the body as
 * text whatever the status is.
 */
const read = async (path: string) => (await api.app.request(path)).text();

test("nothing goes on selling a cancelled event, but what its ticket holders need still goes out", async () => {
  const { world } = api;
  const [marketing, service] = (["marketing", "service"] as const).map((purpose) => {
    // The two campaigns differ in purpose and subject alone and are due at the same time, so a
    // different end for each can come only from the purpose.
    const about = { brandId: "10", event_id: "101", purpose, subject: purpose, audience: { type: "event_all" } };
    return sendCampaign(world, createCampaign(world, about), { at: new Date(+world.now() + DAY) });
  });
  // Both lists are taken before the cancel, as their filters ask for statuses that the cancel
  // changes. The checks below read the same records again.
  const waiting = posts(world).all(({ event_id, status }) => event_id === 101 && status === "scheduled");
  const ads = adCampaigns(world).all(({ event_id, status }) => String(event_id) === "101" && status === "active");
  // With no active ad the loop further down would check nothing and still pass.
  expect([waiting.length, ads.length]).not.toContain(0);

  await api.post("events/101/cancel");
  world.clock.advance(5 * MINUTE);
  expect(new Set(waiting.map(({ status }) => status))).toEqual(new Set(["draft"]));
  // The campaign itself comes first in the list, so three times "paused" also means that it has
  // exactly two deployments.
  for (const { status, deployments } of ads)
    expect([status, ...deployments.map((one) => one.status)]).toEqual(["paused", "paused", "paused"]);
  // The campaigns were due after one day. Two more days take the clock past that, so the service
  // one has gone out while the marketing one is still a draft.
  world.clock.advance(2 * DAY);
  expect([marketing?.status, service?.status]).toEqual(["draft", "sent"]);
});

test("no post about a deleted event goes out or waits for approval", async () => {
  const { world } = api;
  // An event with sales can't be deleted, so the test works on a copy of event 102 that has none.
  const event = world.events.create({ ...world.events.find("102")!, hasSales: false });
  const about = posts(world).all(({ status }) => ["scheduled", "pending_approval"].includes(status));
  // Events have their ids as strings and posts refer to them by number, hence the conversion.
  // Every scheduled or waiting post in the world now belongs to the copy, which is why no open
  // approval at all may be left below.
  for (const post of about) post.event_id = Number(event.id);
  await api.delete(`events/${event.id}`);
  expect(new Set(about.map(({ status }) => status))).toEqual(new Set(["draft"]));
  expect(workItems(world).all(({ kind, status }) => kind === "approval" && status === "open")).toEqual([]);
});

// Each row gives a name for the title, the path that creates the pass, its attributes, and a
// function that hands the new pass to Ann by its id.
test.each([
  [
    "members",
    "memberships",
    { name: "Friend", faceValue: 4500 },
    (id: string) => api.app.request(`/_outside/memberships/${id}`, { method: "POST", body: new URLSearchParams(ANN) }),
  ],
  [
    "gift certificates",
    "gift-card",
    { amount: [50], duration: "6" },
    (giftCardId: string) =>
      api.post("event/103/gift-card/issue", { data: { attributes: { giftCardId, amount: 50, recipients: [ANN] } } }),
  ],
])("an event that has %s isn't deleted", async (_, path, attributes, give) => {
  const { id } = (await api.post(`event/103/${path}`, { data: { attributes } })).data;
  // Shows that somebody really holds the pass before the delete is tried, since a pass that was
  // merely created isn't what the route looks for.
  expect((await give(id)).status).toBeLessThan(300);
  expect((await api.delete("events/103")).status).toBe(422);
});

test("nobody is written to about a deleted event", async () => {
  const { world } = api;
  // Sales, members and gift cards would each make the delete answer 422, so all three are cleared
  // away first.
  world.events.change("101", { hasSales: false });
  for (const held of [members(world), issuedGiftCards(world)]) for (const { id } of held.all()) held.remove(id);
  await api.delete("events/101");
  // Letters from before the delete don't count. If 40 had been written by then, `slice(40)` below
  // leaves just those that came later.
  const written = messagesOf(world).all().length;
  // Two weeks give whatever was already planned for the event time to fall due. The delete route
  // marks the removed row as cancelled for that purpose.
  world.clock.advance(14 * DAY);
  const subjects = messagesOf(world)
    .all()
    .slice(written)
    .map(({ subject }) => subject);
  expect(subjects).toEqual([]);
});

test("outside teams and traders have nothing more to enter for a cancelled event, nor the kitchen to cook", async () => {
  // The number of people to cook for at the first meal. The check before the cancel makes sure
  // that the later zero is a change.
  const cooked = async () => (await api.get("links/desk/demo-kitchen/kitchen")).data.meals[0].people;
  expect(await cooked()).toBeGreaterThan(0);
  await api.post("events/101/cancel");
  expect(await cooked()).toBe(0);
  const [team, trader] = await Promise.all(["organisation", "trader"].map((kind) => api.get(`links/${kind}/demo`)));
  expect([team!.data.organisation.closed, trader!.data.read_only]).toEqual([true, true]);
});

test("whoever opens the page of their own link reads that the event is cancelled", async () => {
  const { displayName } = api.world.events.find("101")!;
  const names = async () => {
    const kinds = ["volunteer", "organisation", "trader", "rooming-list", "my-shifts"];
    const pages = await Promise.all(kinds.map((kind) => api.get(`links/${kind}/demo`)));
    // Some kinds of link answer with one event and others with a list. The set shrinks to a single
    // name only if all five pages agree.
    return new Set(pages.map(({ data }) => (data.event ?? data.events[0]).name));
  };
  expect(await names()).toEqual(new Set([displayName]));
  await api.post("events/101/cancel");
  expect(await names()).toEqual(new Set([`${displayName} (cancelled)`]));
});

test("nobody applies to or prepares for a cancelled event, until it is brought back", async () => {
  // Gives one state and four status codes. The volunteer page is judged by the state in its
  // answer, the other pages by whether they answer 200 or 410. This `read` hides the one at the
  // top of the file.
  const read = async () => {
    const help = await api.get("links/volunteer-application/demo");
    const paths = ["links/trade-application", "links/advance", "links/pack", "day-sheets"];
    const pages = paths.map((path) => api.get(`${path}/demo`));
    return [help.data.state, ...(await Promise.all(pages)).map(({ status }) => status)];
  };
  const open = await read();
  await api.post("events/101/cancel");
  const closed = await read();
  // Reinstating takes a capability that the route checks besides the right to edit, so this one
  // call is made as platform staff.
  await api.as(USERS.platformStaff).post("events/101/reinstate");
  expect([open, closed, await read()]).toEqual([
    ["open", 200, 200, 200, 200],
    ["closed", 410, 410, 410, 410],
    ["open", 200, 200, 200, 200],
  ]);
});

test("nobody applies to trade or to help at an event that is over, but to trade on the next date of its series", async () => {
  const { world } = api;
  const read = async () => {
    const [help, trade] = await Promise.all(
      ["volunteer", "trade"].map((kind) => api.get(`links/${kind}-application/demo`)),
    );
    return [help!.data.state, trade!.status, trade!.data.event.name];
  };
  const yesterday = toApiTime(+world.now() - DAY);
  // Start and end both move to yesterday, so the event is over without the clock being touched.
  world.events.change("101", { startDate: yesterday, endDate: yesterday });
  const { displayName } = world.events.find("101")!;
  // The trade page still names the event along with its 410, so the third value can be compared in
  // every case.
  expect(await read()).toEqual(["closed", 410, displayName]);
  // With a later date in the series the trade page answers for event 102 instead. Volunteering
  // doesn't follow the series and stays closed.
  tradeSettingsOf(world, "101").series_event_ids = [102];
  expect(await read()).toEqual(["closed", 200, world.events.find("102")!.displayName]);
  // Postponed without a new day, event 101 no longer counts as over. Its own name is back on the
  // trade page although the series still lists 102.
  await postpone("101");
  expect(await read()).toEqual(["open", 200, displayName]);
});

test("a cancelled event takes no more money: not for open orders, invoices, payment links or bids", async () => {
  const { world } = api;
  const event = world.events.find("102")!;
  const buyer = { firstName: "Ada", lastName: "Byron", email: "ada@post.example" };
  const order = placeOrder(world, event, {
    buyer,
    tickets: [{ typeId: ticketTypes(world).all(({ eventId }) => eventId === "102")[0]!.id, quantity: 1 }],
    status: "Pending",
  });
  // Uses the ticket type of the first order but isn't left pending: "Sale in progress" marks it as
  // being resold. Cancelling has to treat the two differently, ending the first and giving the
  // second back its paid status.
  const resale = placeOrder(world, event, { buyer, tickets: [{ typeId: order.tickets[0]!.typeId, quantity: 1 }] });
  changeOrder(world, resale, { status: "Sale in progress" });
  // Takes whichever auction is running first, so its event has to be cancelled separately below.
  const [auction] = auctions(world).all((each) => isRunning(world, each));
  const links = "brand/10/banking/payment-links";
  const deposit = { title: "Table deposit", amount: "50.00", currency: "GBP", event_id: "102" };
  await api.post(links, { ...deposit, request_id: "table-deposit" });
  await api.post("events/102/cancel");
  // The checks on event 101 further down depend on this call, since it is the one that cancels the
  // auction's event and the call before it cancels 102.
  await api.post(`events/${auction!.eventId}/cancel`);
  // Whoever was selling theirs has them back, so they can be refunded.
  expect([order.status, resale.status, resale.tickets[0]!.status]).toEqual(["Cancelled", "Paid", "valid"]);
  // The last letter to the buyer has to carry the outcome that the cancel route writes for orders
  // awaiting payment, "You have nothing to pay."
  expect(
    messagesOf(world)
      .all(({ to }) => to === buyer.email)
      .at(-1)?.text,
  ).toContain("nothing to pay");
  expect(isRunning(world, auction!)).toBe(false);
  expect(await api.post("event/101/bulk-invoices/2/send")).toMatchObject({ body: { code: "event_cancelled" } });
  expect((await api.get(links)).body.items[0]).toMatchObject({ title: "Table deposit", status: "inactive" });
  expect((await api.get("event/101/trader-invoices")).body.meta.totals).toMatchObject([{ unpaid_cents: 0 }]);
  expect((await api.post("event/101/sales-vendors/3/invoice")).body).toMatchObject({ code: "event_cancelled" });
  // The array must have exactly two orders. The first one's invoice is void, and the empty object
  // accepts the second as it is.
  expect((await api.get("event/101/equipment/orders")).data).toMatchObject([{ invoice: { status: "void" } }, {}]);
  expect(await read(`${SHOP_PATH}/event/the-velvet-foxes`)).toContain("This event is cancelled.");
});

test("buyers get the refund that a postponement promised them, also where the event allows none", async () => {
  const order = salesOf(api.world, "102").orders.find(({ status }) => status === "Paid")!;
  const refund = () => api.post(`event/102/order/${order.id}/refund`, { reason: "New day" });
  // Refunds are switched off first, so the refund that goes through later can come only from the
  // postponement's policy.
  api.world.events.change("102", { flagRefunds: false });
  await refund();
  expect(order.refunds).toEqual([]);
  // The policy "all" outweighs `flagRefunds`, which is still false at this point.
  await postpone("102", { postponedRefundPolicy: "all" });
  await refund();
  expect(order.refunds).toHaveLength(1);
});

test("nobody buys tickets to an event that was brought forward and is over, though its sales were to go on", async () => {
  const { world } = api;
  const event = world.events.find("102")!;
  const start = toApiTime(+world.now() + DAY);
  // The new date lasts an hour, from 24 to 25 hours from now, while `postponedUntil` stays in
  // 2090. Two days later the end of the event has to count, not that far date.
  await postpone("102", { postponedStart: start, postponedEnd: toApiTime(+world.now() + DAY + 60 * MINUTE) });
  expect(isOnSale(world, event)).toBe(true);
  world.clock.advance(2 * DAY);
  expect(isOnSale(world, event)).toBe(false);
});

test("nobody can buy a membership of an event that is over", async () => {
  const isOffered = async () => (await read("/_outside/memberships")).includes("Friend of the Lantern");
  expect(await isOffered()).toBe(true);
  // Eleven days take the clock past the event that this membership belongs to.
  api.world.clock.advance(11 * DAY);
  expect(await isOffered()).toBe(false);
});

test("a website lists an event that is cancelled, or postponed without a day, no more until that changes", async () => {
  const listed = async () => {
    const text = await read("http://lantern-hall.localhost/whats-on");
    // The names stand for events 101 and 102 in that order, so each result reads as a pair, first
    // 101 and then 102.
    return ["Winter Lights: Opening Night", "The Velvet Foxes"].map((name) => text.includes(name));
  };
  expect(await listed()).toEqual([true, true]);
  await api.post("events/101/cancel");
  await postpone("102");
  expect(await listed()).toEqual([false, false]);
  // Saving dates gives the postponed event a day again, which is enough to list it. Event 101 is
  // still cancelled and stays away.
  await save("102", { startDate: "2090-03-01 20:00:00", endDate: "2090-03-01 23:00:00" });
  expect(await listed()).toEqual([false, true]);
});

test("a website doesn't announce events that are private or for invited people", async () => {
  const isListed = async () => (await read("http://lantern-hall.localhost/whats-on")).includes("The Velvet Foxes");
  await save("102", { flagInvitationsOnly: true });
  expect(await isListed()).toBe(false);
  // The first flag is taken back in the same request, so the page can leave the event out only
  // because it is private.
  await save("102", { flagInvitationsOnly: false, flagPrivate: true });
  expect(await isListed()).toBe(false);
  await save("102", { flagPrivate: false });
  expect(await isListed()).toBe(true);
});

test("buyers read where an event is only once they may know", async () => {
  const venue = { displayName: "Secret Barn", city: "Bristol", country: "United Kingdom", flagHidden: true };
  // The venue is hidden for one day. Both the website and the shop page must leave its name out
  // until then and show it once two days have passed.
  await save("102", { venue: { ...venue, hideUntil: toApiTime(+api.world.now() + DAY) } });
  const pages = ["http://lantern-hall.localhost/whats-on", `${SHOP_PATH}/event/the-velvet-foxes`];
  const told = async () => (await Promise.all(pages.map(read))).map((page) => page.includes("Secret Barn"));
  expect(await told()).toEqual([false, false]);
  api.world.clock.advance(2 * DAY);
  expect(await told()).toEqual([true, true]);
});

test("a postponed event keeps the dates that are saved for it, and its programme follows", async () => {
  const days = () => eventDays(api.world).all(({ eventId }) => eventId === "102");
  await save("102", { startDate: "2090-03-01 20:00:00", endDate: "2090-03-01 23:00:00" });
  // The new start is given as midnight on 10 April, and the programme day moves there from 1
  // March.
  await postpone("102", { postponedStart: "2090-04-10 00:00:00" });
  expect(days()).toMatchObject([{ date: "2090-04-10" }]);
  await save("102", { startDate: "2090-04-11 19:30:00", endDate: "2090-04-11 22:00:00" });
  // Sends the postponement back just as it was read, as a form would when something else in it is
  // changed. The dates saved in between must survive that.
  const { postponedStart, postponedEnd } = await attributesOf("102");
  await postpone("102", { postponedStart, postponedEnd });
  expect(await attributesOf("102")).toMatchObject({ startDate: "2090-04-11 19:30:00", endDate: "2090-04-11 22:00:00" });
  // While the new date is hidden the programme stays on 11 April. Disclosing it is what moves the
  // day to 1 May.
  await postpone("102", { postponedStart: "2090-05-01 20:00:00", flagPostponedDateHidden: true });
  expect(days()).toMatchObject([{ date: "2090-04-11" }]);
  await api.post("events/102/disclose-date");
  expect(days()).toMatchObject([{ date: "2090-05-01" }]);

  await postpone("102", { postponedStart: "2090-06-01 20:00:00", flagPostponedDateHidden: true });
  // These dates aren't on the hidden day, so saving them must leave the hidden start of 1 June
  // alone.
  await save("102", { startDate: "2090-05-01 21:00:00", endDate: "2090-05-01 23:00:00" });
  expect(await attributesOf("102")).toMatchObject({ postponedStart: "2090-06-01 20:00:00" });
  // Now the saved dates fall on the hidden day itself, and are then corrected by half an hour. The
  // shop has to name the start that the event has after that, not the 20:00 of the postponement.
  await save("102", { startDate: "2090-06-01 19:00:00", endDate: "2090-06-01 23:00:00" });
  await save("102", { startDate: "2090-06-01 19:30:00", endDate: "2090-06-01 23:00:00" });
  const { startDate } = await attributesOf("102");
  expect(await read(`${SHOP_PATH}/event/the-velvet-foxes`)).toContain(`postponed to ${whenAndWhere(startDate)}`);
});

test("what is planned for the new day of a postponed event goes by that, also before buyers may know it", async () => {
  const { world } = api;
  const { startDate } = await attributesOf("102");
  // Three dates without their time. An event on 2090-03-01 would give 2090-03-01, 2090-03-29 and
  // 2090-04-05.
  const [oldDay, newDay, lastDay] = [0, 28, 35].map((days) => shiftClock(startDate, { days }).slice(0, 10));
  // Keeps the event's hour and changes its day. `slice(10)` starts at the space, so "2090-03-01
  // 20:00:00" leaves " 20:00:00" to put behind the new day.
  const postponeTo = (day = "") =>
    postpone("102", { postponedStart: day + startDate.slice(10), flagPostponedDateHidden: true });
  const sheet = { kind: "day_sheet", sheet_scope: "stage", scope_id: 1, day_date: oldDay };
  const { data: pack } = await api.post("event/102/document-packs", { name: "Crew", audience: "crew", items: [sheet] });
  await postponeTo(newDay);

  // One shift is on the old day and one on the new day that buyers don't know yet. Each runs past
  // midnight, so its end is on the day after.
  const made = [oldDay, newDay].map((day) =>
    enter(world, "shift", shifts, {
      ...shiftFields,
      eventId: "102",
      starts_at: `${day} 18:00:00`,
      ends_at: `${shiftClock(day!, { days: 1 })} 01:00:00`,
      cancelled: false,
    }),
  );
  const [template] = contractTemplates(world).all();
  // An act's own day is still the old one.
  for (const performance_date of [null, oldDay]) {
    const { data: act } = await api.post("event/102/talent-bookings", { display_name: "Ines Dahl", performance_date });
    const from = { source: "performer", source_id: act.id, template_id: template!.id };
    await api.post("event/102/contracts", from);
  }
  const drafts = contracts(world).all(({ eventId }) => eventId === "102");
  // Looks at the first clause of each draft. `Array(2)` also requires that there are exactly two
  // drafts.
  const sayAll = (day?: string) =>
    expect(drafts.map(({ clauses }) => clauses[0]!.body)).toEqual(
      Array(2).fill(expect.stringContaining(`${writeDay(day)}.`)),
    );
  sayAll(newDay);

  // Changing the hidden day moves what was planned for the previous hidden day, here from day 28
  // to day 35. The shift on the old day waits until the date is disclosed.
  await postponeTo(lastDay);
  expect(made.map(({ starts_at }) => starts_at)).toEqual([oldDay, lastDay].map((day) => `${day} 18:00:00`));
  await api.post("events/102/disclose-date");
  expect(made.map(({ starts_at }) => starts_at)).toEqual(Array(2).fill(`${lastDay} 18:00:00`));
  sayAll(lastDay);
  expect(documentPacks(world).find(pack.id)!.items).toMatchObject([{ day_date: lastDay }]);
});

test("a plan moves as a whole to a new date that was hidden at first, but for what had taken place by then", async () => {
  const { world } = api;
  const { startDate } = await attributesOf("101");
  const day = (days: number) => shiftClock(startDate, { days }).slice(0, 10);
  const isOfEvent = ({ eventId }: { eventId: string }) => eventId === "101";
  // Programme days and the collection dates of hired equipment in one list, so the check covers
  // plans around the event as well as the event itself.
  const dates = () => [
    ...eventDays(world)
      .all(isOfEvent)
      .map(({ date }) => date),
    ...hireSuppliers(world)
      .all(isOfEvent)
      .map(({ collection_at }) => collection_at!.slice(0, 10)),
  ];
  const before = dates();
  // Two days before the event, at noon, is the moment that divides what has taken place from what
  // still moves.
  world.clock.moveTo(new Date(`${day(-2)}T12:00:00Z`));
  await postpone("101", { postponedStart: shiftClock(startDate, { days: 1 }), flagPostponedDateHidden: true });
  // The date is disclosed three days after the old one, yet the dividing line stays where it was
  // when the event was postponed.
  world.clock.advance(5 * DAY);
  await api.post("events/101/disclose-date");
  // With an event on 10 March, postponed on 8 March, something dated 7 March stays and something
  // dated 9 March moves to the 10th. Dates written as year, month and day compare correctly as
  // strings.
  expect(dates()).toEqual(before.map((date) => (date < day(-2) ? date : shiftClock(date, { days: 1 }).slice(0, 10))));
});

test("an event whose day isn't known isn't over once its old one has passed, and the shop doesn't name that", async () => {
  const { startDate } = await attributesOf("101");
  await postpone("101", { postponedRefundPolicyText: "Keep your tickets." });
  const page = await read(`${SHOP_PATH}/event/winter-lights-opening-night`);
  expect(page).toContain("This event is postponed. The new date follows. Keep your tickets.");
  // The old date would mislead buyers, so the page may not show it anywhere.
  expect(page).not.toContain(whenAndWhere(startDate));
  // Twelve days go past the old date. The event hasn't ended by that, so there is no rate of
  // absent guests to give either.
  api.world.clock.advance(12 * DAY);
  const { check_in_summary } = (await api.get("events/101/check-in/summary")).data;
  expect(check_in_summary).toMatchObject({ event_ended: false, no_show_rate: null });
});

test("traders read no day of an event that is postponed until further notice", async () => {
  const days = () =>
    Promise.all(
      ["trade-application", "trader"].map(async (kind) => (await api.get(`links/${kind}/demo`)).data.event.date),
    );
  const known = (await attributesOf("101")).startDate.slice(0, 10);
  expect(await days()).toEqual([known, known]);
  await postpone("101");
  expect(await days()).toEqual([null, null]);
  // Slots for loading in belong to a day, so without one there are none to offer.
  expect((await api.get("links/trader/demo")).data.load_in_slots).toEqual([]);
});

test("acts read no plan for the old day of an event that is postponed until further notice", async () => {
  const sheetDays = async () => {
    const { items } = (await api.get("links/pack/demo")).data;
    // Items without `days` count as none, so this is the number of day sheets in the whole pack.
    return items.flatMap(({ days = [] }: { days?: string[] }) => days).length;
  };
  expect(await sheetDays()).toBeGreaterThan(0);
  await postpone("101");
  // The pack still opens, with no days left in it, whereas the link to a single day sheet answers
  // 410.
  expect([await sheetDays(), (await api.get("day-sheets/demo")).status]).toEqual([0, 410]);
  expect((await api.get("links/advance/demo")).data.performer.performance_at).toBeNull();
});

test("a postponed event is paid out once it was played, and not before", async () => {
  const { world } = api;
  await postpone("101", { postponedStart: toApiTime(+world.now() + 30 * DAY) });
  // This reaches the new start, when the event has yet to be played. The payout is expected within
  // the ten days after that.
  world.clock.advance(30 * DAY);
  expect((await attributesOf("101")).flagFundsRemitted).toBeFalsy();
  world.clock.advance(10 * DAY);
  expect((await attributesOf("101")).flagFundsRemitted).toBe(true);
});

test("a driver's page that ends after the event is still there on its new day", async () => {
  const { world } = api;
  // The link ends 40 days from now and the event is moved to day 90. The link can be active then
  // only if its end doesn't stay where it was.
  const endsAt = new Date(+world.now() + 40 * DAY);
  const link = makeLink(world, { kind: "driver-day", eventId: "102", subjectId: "1", person: "Ada", endsAt });
  await postpone("102", { postponedStart: toApiTime(+world.now() + 90 * DAY) });
  world.clock.advance(90 * DAY);
  expect(stateOfLink(world, link)).toBe("active");
});

test("nobody is asked about a show that wasn't played", async () => {
  const path = "event/102/feedback";
  const { id } = (await api.post(`${path}/surveys`, { audience: "missed" })).data;
  // Schedules the survey for the time that the API itself suggests for the event's first date, so
  // the postponement has something to move.
  const { default_send_at_local: send_at_local } = (await api.get(path)).data;
  await api.post(`${path}/surveys/${id}/schedule`, { send_at_local, open_days: 3 });
  await postpone("102", { postponedStart: "2090-03-01 20:00:00" });
  api.world.clock.advance(30 * DAY);
  expect(messagesOf(api.world).all(({ subject }) => subject.includes("missed you"))).toEqual([]);
  const { missed } = (await api.get(path)).data.surveys;
  // The survey waits for the new show: played on 1 March, it is asked about at 10:00 the next
  // morning.
  expect(missed).toMatchObject({ status: "scheduled", send_at_local: "2090-03-02 10:00" });
});

test("webhooks hear of it when an event is postponed, cancelled or reinstated", async () => {
  await api.post("brands/10/webhooks", { url: `${RECEIVER}/ok/x`, notificationType: "event_updates", enabled: true });
  await postpone("102");
  await api.post("events/102/cancel");
  // One delivery for the postponement and one for the cancellation.
  expect(deliveries(api.world).all(({ url }) => url.endsWith("/x"))).toHaveLength(2);
});

test("ticket holders get the new address and hour, once each, where the organiser wants it", async () => {
  const { venue } = await attributesOf("102");
  const letters = () => messagesOf(api.world).all(({ subject }) => subject === "Where to find The Velvet Foxes");
  // Both calls send the same hours and venue name, so the street and the wish to notify are all
  // that differs between them.
  const move = (street: string, notifyTicketHolders: boolean) =>
    save("102", {
      startDate: "2090-03-01 21:30:00",
      endDate: "2090-03-01 23:00:00",
      checkInStart: "2090-03-01 20:15:00",
      venue: { ...venue, displayName: "The Tram Depot", street, notifyTicketHolders },
    });
  await move("Depot Lane", false);
  expect(letters()).toEqual([]);
  await move("Tram Street", true);
  // In the pattern a dot doesn't match a line break, so the street has to be on the line right
  // after the venue's name.
  expect(letters()[0]?.text).toMatch(/1 March at 21:30, doors 20:15\nThe Tram Depot\n.*Tram Street/);
  const count = letters().length;
  // As many different addresses as letters means that nobody got two.
  expect(new Set(letters().map(({ to }) => to)).size).toBe(count);
  // Asking for it explicitly writes to everyone again, even though nothing has changed since the
  // last letter.
  await api.post("events/102/venue/notify");
  expect(letters()).toHaveLength(2 * count);

  // A venue name on the ticket type goes before the event's own in the letter to its holders.
  for (const { id } of ticketTypes(api.world).all(({ eventId }) => eventId === "102"))
    ticketTypes(api.world).change(id, { venueName: "The Anchor Inn" });
  await api.post("events/102/venue/notify");
  expect(letters().at(-1)?.text).toContain("\nThe Anchor Inn\n");
});
