/*
 * Drives the played services through their HTTP routes and checks both the pages and the records
 * behind them. Each test calls outside() for an app and its world, changes rows of that world,
 * then opens pages or posts forms. Most look for field names such as tickets-202, which a page has
 * only while that type can be chosen in its form. Orders and visits are read from the ledger, so a
 * refusal is also checked for having left no order. Dates far in the past or future stand for
 * "over" and "to come", and the world's clock is moved where a change must happen between two
 * requests.
 */
import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { alternativeViews, clockAt } from "../events/event-rules.ts";
import { salesOf, visitsOf } from "../sales/ledger.ts";
import { refundOrder } from "../sales/writes.ts";
import { signIn } from "../test-client.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { toSiteEvent } from "../websites/events/site-events.ts";
import { joinCheckout } from "./checkout.ts";
import { sendMessage } from "./messages.ts";

const CONCERT = "shop/event/winter-lights-opening-night";

/**
 * Hands a test the world together with requests to it, so that a row changed in the one shows in
 * the next answer of the other.
 */
function outside() {
  const { app, world } = signIn();
  // Without typed fields this is a GET, with them a form's POST. A redirect gives its target
  // instead of a body, which is how a test tells a purchase from a refusal.
  async function open(path: string, typed?: Record<string, string>) {
    const answer = await app.request(
      `/_outside/${path}`,
      typed && { method: "POST", body: new URLSearchParams(typed) },
    );
    return answer.headers.get("Location") ?? answer.text();
  }
  // The default address comes first, so a test can replace it by typing its own.
  const buy = (path: string, typed: Record<string, string>) => open(path, { email: "robin@post.example", ...typed });
  // The tests rely on this being the ledger's live list: after a purchase, its last entry is the
  // new order.
  return { world, open, buy, orders: salesOf(world, "101").orders };
}

test("a purchase through a link is one visit, is credited, and its ticket opens the door once", async () => {
  const { world, open, buy, orders } = outside();
  joinCheckout(world, {
    credit: ({ params }) => ({ invitationId: params.invitation }),
    unlocks: (_type, { params }) => !!params.invitation,
  });
  const link = "shop/event/winter-lights-members?ref=3&invitation=7&utm_source=poster";
  const visitsBefore = visitsOf(world, "101").length;
  expect(await open(CONCERT)).not.toContain("Press");
  expect(await open(link)).toContain("Press");
  expect(await buy(link, { "tickets-205": "1", firstName: "Robin" })).toContain(`order/${orders.at(-1)!.id}`);
  // The promoter comes from ref, the invitation from the step above, the view from the address's
  // slug and the source from utm_source.
  const credit = { promoterId: "3", invitationId: "7", viewId: "501", traffic: { source: "poster" } };
  expect(orders.at(-1)).toMatchObject(credit);
  // Two pages were opened and one purchase made, yet two visits remain: the purchase takes the
  // place of the page visit just before it.
  expect(visitsOf(world, "101").slice(visitsBefore)).toMatchObject([{ stage: "page" }, { ...credit, stage: "bought" }]);

  const code = orders.at(-1)!.tickets[0]!.id;
  expect(await open("mailbox")).toContain(code);
  expect(await open("door/101", { code })).toContain("Checked in: Robin");
  expect(await open("door/101", { code })).toContain("Already checked in");
});

test("a pass opens its event's door as often as its type says", async () => {
  const { open } = outside();
  // Three scans at the pass's own event and one at another. The type admits two, so the third is
  // refused for being used up and the fourth for its event.
  const scans = ["101", "101", "101", "104"].map((id) => open(`door/${id}`, { code: "1" }));
  const [first, second, third, other] = await Promise.all(scans);
  expect([first, second]).toEqual([expect.stringContaining("Checked in"), expect.stringContaining("Checked in")]);
  expect(third).toContain("Already checked in");
  expect(other).toContain("This ticket is for another event");
});

test("an alternative view sells its own tickets, and the event's page only those of them that it is to show", async () => {
  const { world, open } = outside();
  const view = (changes: object) => alternativeViews(world).change("501", changes);
  const MEMBERS = "shop/event/winter-lights-members";
  // Naming 202 in the view moves it there: the view drops what it doesn't name, and the main page
  // drops 202.
  view({ ticketTypes: ["202"] });
  expect(await open(MEMBERS)).toMatch(/tickets-202/);
  expect(await open(MEMBERS)).not.toMatch(/tickets-204/);
  expect(await open(CONCERT)).not.toMatch(/tickets-202/);
  const priceOnWebsite = () => toSiteEvent(world, world.events.find("101")!).event.price_from;
  const without = priceOnWebsite();
  // The view keeps the type, and the main page gets it back as well.
  view({ ticketTypesShowInMainEvent: ["202"] });
  expect(await open(CONCERT)).toMatch(/tickets-202/);
  // At 100 this undercuts the price measured before, so the website's lowest price falls only if
  // the type counts for the main event again.
  ticketTypes(world).change("202", { faceValue: 100 });
  expect(priceOnWebsite()).toBeLessThan(without!);
  view({ ticketTypesShowInMainEvent: [] });
  expect(priceOnWebsite()).toBe(without);
  // A checkout step can bring the view's type to the main page for one address, without a change
  // to the view.
  joinCheckout(world, { unlocks: ({ id }, { params }) => params.invitation === id });
  expect(await open(`${CONCERT}?invitation=202`)).toMatch(/tickets-202/);
  expect(await open(`${CONCERT}?promo=POSTER`)).not.toMatch(/tickets-202/);
});

test("an alternative view hides its place until the organiser's date, and offers only the add-ons chosen for it", async () => {
  const { world, open } = outside();
  const venue = { displayName: "Secret Cellar", venueHidden: true, hideVenueUntil: "2099-01-01 10:00:00" };
  const page = async (changes: object) => {
    alternativeViews(world).change("501", changes);
    return open("shop/event/winter-lights-members");
  };
  const secret = await page({ venue, addOns: [401] });
  // Neither venue name may show, nor the add-on that the view didn't choose.
  expect(secret).not.toMatch(/Secret Cellar|Lantern Hall|addOns-402/);
  expect(secret).toContain("addOns-401");
  // A date that has passed reveals the venue, and an empty choice of add-ons means all of them, so
  // 402 returns.
  const later = await page({ venue: { ...venue, hideVenueUntil: "2020-01-01 10:00:00" }, addOns: [] });
  expect(later).toMatch(/Secret Cellar[^]*addOns-402/);
});

test("what is sold on another website leads there, and can't be bought in the shop", async () => {
  const { world, open, buy, orders } = outside();
  const before = orders.length;
  ticketTypes(world).change("202", { externalRedirect: "https://tickets.example/202" });
  expect(await open(CONCERT)).toMatch(/href="https:\/\/tickets.example\/202"/);
  // A type sold elsewhere is still an offer, but with a most of 0, so asking for one exceeds it.
  expect(await buy(CONCERT, { "tickets-202": "1" })).toContain("You can have at most 0");
  // An address on the event itself replaces the whole form, and a purchase is refused before its
  // types are looked at.
  world.events.change("101", { externalUrl: "https://tickets.example" });
  expect(await open(CONCERT)).not.toContain("tickets-204");
  expect(await buy(CONCERT, { "tickets-204": "1" })).toContain("Tickets are sold on another website");
  expect(orders).toHaveLength(before);
});

test("a tour's page has its public cities, also those that aren't on sale yet, and a replaced event leads to the new one once its sales have ended", async () => {
  const { world, open } = outside();
  // Sales that start in 2090 make the event one to come, not one on sale; the tour's page must
  // list it all the same.
  const { slug } = world.events.change("102", {
    salesStartDate: "2090-01-01 10:00:00",
    endDate: "2090-02-01 23:00:00",
  });
  expect(await open("shop/tour/velvet-foxes")).toContain(`event/${slug}`);
  world.events.change("102", { flagPrivate: true });
  expect(await open("shop/tour/velvet-foxes")).not.toContain(`event/${slug}`);
  expect(await open(CONCERT)).not.toContain(`event/${slug}`);
  world.events.change("101", { supersededByEventId: "102" });
  expect(await open(CONCERT)).not.toContain(`event/${slug}`);
  // The link waits for the old event's sales to end. The new event is still private here, which
  // doesn't matter, as the link asks only that it is published.
  world.events.change("101", { salesEndDate: "2020-01-01 10:00:00" });
  expect(await open(CONCERT)).toContain(`event/${slug}`);
});

test("a type may show from a date on, or until one", async () => {
  const { world, open } = outside();
  // Written as the event's own clock reads, since the types' dates are compared in that form.
  const tomorrow = clockAt(world.events.find("101")!, new Date(+world.now() + DAY));
  ticketTypes(world).change("205", { hidingOption: "on_date", hidingOptionDate: tomorrow });
  ticketTypes(world).change("202", { hideUnhideDate: tomorrow });
  // Gives the first of the two fields on the page, so one value tells which type has taken over.
  const shown = async () => (await open(CONCERT)).match(/tickets-20[25]/)?.[0];
  expect(await shown()).toBe("tickets-202");
  world.clock.advance(DAY);
  expect(await shown()).toBe("tickets-205");
});

test("a hidden type shows once the one before it that buyers see has sold out", async () => {
  const { world, open } = outside();
  // "Press", which stays hidden, stands between them.
  const late = { ...ticketTypes(world).find("204")!, sortOrder: 99, flagHidden: true };
  const { id } = ticketTypes(world).create({ ...late, hidingOption: "previous_sold_out" });
  expect(await open(CONCERT)).not.toContain(`tickets-${id}`);
  // Selling out 204 is enough, although the hidden type after it is still unsold.
  ticketTypes(world).change("204", { flagSoldOut: true });
  expect(await open(CONCERT)).toContain(`tickets-${id}`);
});

test("a time slot is on sale until it is over", async () => {
  const { world, open } = outside();
  const slot = ticketTypes(world).change("202", { slotGroupId: "1", checkInEnd: "2099-01-01 10:00:00" });
  expect(await open(CONCERT)).toMatch(/tickets-202/);
  // Relies on change having returned the stored row itself, so that setting a field on it reaches
  // the next page.
  slot.checkInEnd = "2020-01-01 10:00:00";
  expect(await open(CONCERT)).not.toMatch(/tickets-202/);
});

test("a day's ticket is on sale until its last entry, while its festival goes on", async () => {
  const { world, open } = outside();
  // The far end date keeps the event going, so what disappears below does so because of its own
  // last entry.
  const { startDate } = world.events.change("101", { endDate: "2099-01-01 10:00:00" });
  ticketTypes(world).change("202", { checkInEnd: startDate });
  expect(await open(CONCERT)).toMatch(/tickets-202/);
  // Twenty days take the clock past the event's start, which is the last entry of 202 but not of
  // 203.
  world.clock.advance(20 * DAY);
  expect(await open(CONCERT)).not.toMatch(/tickets-202/);
  expect(await open(CONCERT)).toMatch(/tickets-203/);
});

test("a type that waits for the one before it is offered once that has sold out or ended", async () => {
  const { world, open } = outside();
  const event = world.events.find("102")!;
  // A time slot stands in no list with them.
  ticketTypes(world).create({ ...ticketTypes(world).find("221")!, slotGroupId: "1", sortOrder: 1.5, faceValue: 5000 });
  const shop = () => open(`shop/event/${event.slug}`);
  // The price on the website must follow the same rule as the shop, so both are checked after each
  // change.
  const priceOnWebsite = () => toSiteEvent(world, event).event.price_from;
  expect(priceOnWebsite()).toBe(1680);
  expect(await shop()).toContain("First Release");
  expect(await shop()).not.toContain("Second Release");
  ticketTypes(world).change("221", { flagSoldOut: true });
  expect(await shop()).toContain("Second Release");
  // 19 are left.
  ticketTypes(world).change("221", { flagSoldOut: false, quantityIncrement: 20 });
  // Nineteen can't fill a lot of 20, so the first release counts as sold out although its flag is
  // off.
  expect(await shop()).toContain("Second Release");
  expect(priceOnWebsite()).toBe(2100);
  // With single tickets the 19 could be bought again; it is the end of sales that now lets the
  // second release through.
  ticketTypes(world).change("221", { quantityIncrement: 1, salesEnd: "2020-01-01 00:00:00" });
  expect(await shop()).toContain("Second Release");
  expect(priceOnWebsite()).toBe(2100);
});

// Each row breaks one rule. A hidden type such as 205 isn't among the offers, so its field is
// ignored and the order is empty. In the mixed order, only the two 203 tickets go with the drinks,
// hence 2 and not 5. A preview key opens the unpublished page but doesn't put it on sale.
test.each([
  [CONCERT, { "tickets-202": "1", promo: "COMEBACK" }, "promo code isn"],
  [CONCERT, { "tickets-201": "1" }, "at most 0 of Early Bird"],
  [CONCERT, { "tickets-202": "-1" }, "whole number"],
  [CONCERT, { "tickets-205": "1" }, "at least one ticket"],
  [CONCERT, { "tickets-202": "1", "addOns-402": "1" }, "needs a ticket"],
  [CONCERT, { "tickets-202": "3", "tickets-203": "2", "addOns-402": "3" }, "at most 2 of Interval Drinks"],
  // Each at the table may have one.
  [CONCERT, { "tickets-211": "1", "addOns-402": "7" }, "at most 4 of Interval Drinks"],
  ["shop/event/sunday-comedy-cellar", { "tickets-231": "1" }, "no such event"],
  ["shop/event/sunday-comedy-cellar?pk=preview-103", { "tickets-231": "1" }, "on sale"],
])("%s refuses %j", async (path, typed, reason) => {
  const { buy, orders } = outside();
  const before = orders.length;
  expect(await buy(path, typed)).toContain(reason);
  expect(orders).toHaveLength(before);
});

test("the organiser's limits hold for an order, and for an account over all its orders", async () => {
  const { world, buy, orders } = outside();
  world.events.change("101", { minOrder: 2, maxTicketsPerOrder: 4 });
  ticketTypes(world).change("202", { maxQuantityPerAccount: 4 });
  ticketTypes(world).change("203", { quantityIncrement: 2 });
  const [standing, balcony, table] = ["tickets-202", "tickets-203", "tickets-212"] as const;
  expect(await buy(CONCERT, { [standing]: "1" })).toContain("Minimum tickets per order: 2");
  // Together 3 + 2 = 5 tickets, although neither line alone passes 4.
  expect(await buy(CONCERT, { [standing]: "3", [balcony]: "2" })).toContain("Maximum tickets per order: 4");
  expect(await buy(CONCERT, { [balcony]: "3" })).toContain("Balcony must be bought in multiples of 2");
  // A table doesn't count towards the order's minimum or maximum, so a single one passes a minimum
  // of 2.
  expect(await buy(CONCERT, { [table]: "1" })).toContain(`order/${orders.at(-1)!.id}`);
  expect(await buy(CONCERT, { [standing]: "3" })).toContain(`order/${orders.at(-1)!.id}`);
  // With the three bought above this makes 5, over the account's 4. The capital letter must not
  // turn the buyer into somebody else.
  const again = { [standing]: "2", email: "Robin@post.example" };
  expect(await buy(CONCERT, again)).toContain("You can have at most 4 of General Admission in all your orders");
  // Refunded tickets no longer count for the account, so the same order now passes with 2.
  refundOrder(world, orders.at(-1)!);
  expect(await buy(CONCERT, again)).toContain(`order/${orders.at(-1)!.id}`);
});

test("the mailbox keeps a body's markup out of its own page, turns pages, and leaves texts to the phones", async () => {
  const { world, open } = outside();
  // The body begins by closing an attribute and its tag, which would let the script into the
  // mailbox's page if it weren't escaped.
  sendMessage(world, { to: "first@post.example", subject: "Hello", html: '"><script>steal()</script>' });
  // Twenty newer e-mails fill the first page and push the one above to the second.
  for (let sent = 0; sent < 20; sent++) sendMessage(world, { to: "later@post.example", subject: "Hello" });
  sendMessage(world, { to: "+447700900123", subject: "Doors at seven" });
  expect(await open("mailbox")).not.toMatch(/first@|Doors at seven/);
  expect(await open("mailbox?page=2")).toMatch(/sandbox=[^>]*&quot;&gt;&lt;script&gt;steal/);
  expect(await open("texts")).toContain("Doors at seven");
});

test("the clock page moves the world's time", async () => {
  const { world, open } = outside();
  // The form names its step by a label, not by a number of days.
  await open("clock", { step: "A week" });
  expect(+world.now() - +world.startedAt).toBeGreaterThanOrEqual(7 * DAY);
});
