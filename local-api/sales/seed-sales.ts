// An event's past, made up from the seeded world as it stood at its start: the same whenever it is first asked for.
import { DAY } from "../clock.ts";
import { momentAt } from "../events/event-rules.ts";
import { sum } from "../rows.ts";
import { seedEvents, USERS } from "../seed.ts";
import type { AddOnRow, TicketTypeRow } from "../tickets/inventory.ts";
import { seedAddOns, seedTicketTypes, SEEDED_SALES } from "../tickets/seed.ts";
import { sellSeededStays } from "../travel/stays/seed.ts";
import type { EventRow, World } from "../world.ts";
import { chanceOf, type Chance } from "./chance.ts";
import { customers, madeUpCustomer, personOf, PROMOTER_IDS } from "./customers.ts";
import { enterItems, enterOrder, enterRefund, enterStatus } from "./entries.ts";
import { convert, mainCurrencyOf, priceOf, revenueOf } from "./figures.ts";
import { SEEDED_CODES, seededLinkIdOf } from "./seed-credits.ts";
import type { Order, OrderDetails, OrderStatus, Sales } from "./records.ts";
import { seedScans } from "./seed-scans.ts";
import { madeUpTraffic } from "./seed-visits.ts";

/** The first customers come to everything. Each event's other buyers follow on from a number of its own. */
const REGULARS = 300;
const FIRST_BUYER: Record<string, number> = {
  108: 300,
  105: 1600,
  101: 2450,
  102: 2570,
  107: 2630,
  110: 2700,
  111: 2800,
  112: 2950,
  113: 3050,
  114: 3350,
  115: 3430,
  116: 3620,
};

/** What befalls some purchases, in turn; the open fates only while the event is still to come. */
const FATES = ["Refunded", "Sold", "Cancelled", "disputed", "gift", "partly refunded", "noted"] as const;
// prettier-ignore
const OPEN_FATES: OrderStatus[] = ["Pending", "For sale", "Payment plan", "Sale in progress", "Pending For Oxxo", "Need Id Verification"];
type Fate = (typeof FATES)[number] | OrderStatus;

interface Purchase {
  type: TicketTypeRow;
  quantity: number;
}

/**
 * Draws purchases, turns them into orders, then works on those same orders in place: add-ons
 * first, passes later, and last the scans, which check tickets in. Most steps share one source of
 * chance, so a draw that is added or moved shifts what comes after it. An event that isn't seeded,
 * or has no sales, gets empty lists.
 */
export function seedSales(world: World, eventId: string): Sales {
  const events = seedEvents(world.startedAt);
  const event = events.find(({ id }) => id === eventId);
  if (!event?.hasSales) return { orders: [], scans: [], waitingList: [] };
  const chance = chanceOf(Number(eventId));
  const types = seedTicketTypes(events).filter((type) => type.eventId === eventId);
  const purchases = types.flatMap((type) => splitIntoPurchases(chance, type));
  const orders = madeUpOrders(world, event, purchases, { firstBuyer: FIRST_BUYER[eventId] });
  for (const addOn of seedAddOns()) if (addOn.eventId === eventId) spreadAddOn(chance, event, orders, addOn);
  if (eventId === "101") {
    sellSeededStays(orders);
    bookWithSeededPasses(orders);
  }

  // When each type's doors open and close, in milliseconds. A type without check-in times of its
  // own takes the event's start and end.
  const doors = new Map(
    types.map(({ id, checkInStart, checkInEnd }): [string, [number, number]] => [
      id,
      [timeOf(event, checkInStart ?? event.startDate), timeOf(event, checkInEnd ?? event.endDate)],
    ]),
  );
  const isOver = timeOf(event, event.endDate) < world.startedAt.getTime();
  // Only a type whose seeded sales equal its inventory has a queue. It borrows the times of up to
  // 24 of the last orders, whatever type those bought, so two sold-out types can give 48 entries,
  // numbered from 1 across both.
  const waitingList = types
    .filter((type) => SEEDED_SALES.types[type.id] === type.maxInventory)
    .flatMap((type) => orders.slice(-24).map(({ placedAt }) => ({ at: placedAt, typeId: type.id })))
    .map((entry, place) => {
      const customerId = madeUpCustomer(chance.between(0, 2800)).id;
      return { ...entry, id: String(place + 1), customerId, quantity: chance.between(1, 4) };
    });
  return { orders, waitingList, scans: isOver ? seedScans(chance, orders, doors) : [] };
}

/** The share of an event that a seeded pass has moved to it. */
const PASS_SHARE = 1800;

/**
 * The six at most are picked before the loop changes any. Orders with charges are left out, and of
 * the ticket only the fee is dropped: its price stays.
 */
function bookWithSeededPasses(orders: Order[]): void {
  const fitting = orders.filter(
    ({ status, channel, tickets, charges }) =>
      status === "Paid" && channel === "online" && tickets.length === 1 && !charges.length,
  );
  for (const order of fitting.filter((each) => revenueOf(each) === PASS_SHARE).slice(0, 6)) {
    order.paymentMethod = "Event pass";
    order.tickets[0]!.fee = 0;
  }
}

const timeOf = (event: EventRow, date = "") => momentAt(event, date).getTime();

/**
 * Purchases that add up to exactly the seeded sales. With 5 left, draws of 2, 2 and 4 give 2, 2
 * and 1, since what is left caps the last. A type without a seeded figure gives none, and tables
 * go one at a time.
 */
function splitIntoPurchases(chance: Chance, type: TicketTypeRow): Purchase[] {
  const purchases: Purchase[] = [];
  for (let left = SEEDED_SALES.types[type.id] ?? 0; left > 0; left -= purchases.at(-1)!.quantity)
    purchases.push({ type, quantity: type.kind === "table" ? 1 : Math.min(left, chance.oneOf([1, 1, 2, 2, 2, 4])) });
  return purchases;
}

/** How far into the time on sale: a burst at the start, then a trickle that grows. An early bird goes first. */
const shareOfSale = (chance: Chance, type: TicketTypeRow): number =>
  chance.is(type.tags?.includes("Early Bird") ? 1 : 0.15) ? chance.next() ** 3 / 25 : chance.next() ** 0.7;

/** Few buy at night. The order of the sales stays, so that no figure depends on the hour at which the world starts. */
function momentOfSale(share: number, opens: number, closes: number): number {
  const at = opens + share * (closes - opens);
  // Midnight by UTC, as the remainder is counted from the epoch.
  const midnight = at - (at % DAY);
  const [from, to] = [Math.max(opens, midnight), Math.min(closes, midnight + DAY)];
  // The square root moves a sale later within its own day: a quarter of the way through, 06:00,
  // becomes half, 12:00. The result rises with `share` and stays between `from` and `to`, so it
  // keeps inside the time on sale.
  return Math.floor(from + Math.sqrt((at - from) * (to - from)));
}

/**
 * Guest and box office orders get no traffic, so `seedVisits` makes no visit for them. Only types
 * of kind "ticket" can become either, and the second chance is drawn once the first has failed: 5%
 * of the other 97%.
 */
function madeUpDetails(chance: Chance, event: EventRow, type: TicketTypeRow): Partial<OrderDetails> {
  if (type.kind === "ticket" && chance.is(0.03))
    return { channel: "guest", paymentMethod: "Guest ticket", userId: chance.oneOf([USERS.owner, USERS.curator]).id };
  if (type.kind === "ticket" && chance.is(0.05)) {
    const userId = chance.oneOf([USERS.onsite, USERS.doorStaff]).id;
    return { channel: "boxOffice", paymentMethod: chance.oneOf(["Cash", "Card reader"]), userId };
  }
  const currency = (chance.is(0.12) && type.currencies?.[0]?.currency) || mainCurrencyOf(event);
  // One draw settles both credits, so no order gets a promoter and a referrer: 0.1 gives a
  // promoter, 0.95 a referrer, 0.5 neither. The referrer is provisional, as `buy` puts an earlier
  // buyer in its place.
  const credit = chance.next();
  return {
    currency,
    paymentMethod: chance.mostlyFirst(["Card", "Apple Pay", "Google Pay", "PayPal"]),
    optIn: chance.is(0.6),
    smsOptIn: chance.is(0.25),
    traffic: madeUpTraffic(chance),
    promoterId: credit < 0.14 ? chance.mostlyFirst(PROMOTER_IDS) : undefined,
    referrerId: credit > 0.93 ? madeUpCustomer(chance.between(10, 60)).id : undefined,
    viewId: event.id === "101" && chance.is(0.1) ? "501" : undefined,
    accessPassword: type.id === "223" ? "soundcheck" : undefined,
    charges: chance.is(0.08) ? [{ type: "charge", name: "Donation", amount: convert(200, "GBP", currency) }] : [],
  };
}

/**
 * Orders whose live tickets are exactly the purchases. What was refunded, cancelled or sold on comes on top, unless
 * `isPlain` asks for one paid order per purchase.
 */
export function madeUpOrders(
  world: World,
  event: EventRow,
  purchases: Purchase[],
  { firstBuyer = REGULARS, isPlain = false, orders = [] as Order[] },
): Order[] {
  const chance = chanceOf(Number(event.id) * 31);
  // The last millisecond before the world starts, so that no made-up sale lies in its future.
  const now = world.startedAt.getTime() - 1;
  const closes = Math.min(now, timeOf(event, event.startDate));
  // At least 14 days on sale: an opening 3 days before `closes` is moved back to 14 days before
  // it.
  const opens = Math.min(closes - 14 * DAY, timeOf(event, event.salesStartDate));
  // While the event is still to come, the open fates stand first, so they are dealt before the
  // others.
  const fates: Fate[] = closes === now ? [...OPEN_FATES, ...FATES] : [...FATES];
  const codes = SEEDED_CODES.filter(({ eventId }) => eventId === event.id);
  let nextBuyer = firstBuyer;

  function newBuyer() {
    // About one in five is a regular. The counter moves on only for the others, and a customer who
    // is known already is found again, not added twice.
    const buyer = madeUpCustomer(chance.is(0.2) ? chance.between(0, REGULARS) : nextBuyer++);
    return customers(world).find(buyer.id) ?? customers(world).add(buyer);
  }

  function buy({ type, quantity }: Purchase, placedAt: number, more?: Partial<OrderDetails>): Order {
    const order = enterOrder(orders, event, newBuyer(), { ...(more ?? madeUpDetails(chance, event, type)), placedAt });
    // Those who tell their friends are among the first buyers.
    const teller = (Number(order.referrerId) + 10 * orders.length) % Math.max(10, Math.floor(purchases.length / 30));
    // `enterOrder` has put this order in `orders` already, so the remainder by one less picks an
    // earlier one. For the very first order that is a remainder by 0, which finds nobody and
    // leaves no referrer.
    if (order.referrerId) order.referrerId = orders[teller % (orders.length - 1)]?.customerId;
    const price = order.channel === "guest" ? 0 : priceOf(type, order.currency);
    const promo = price && order.channel === "online" && chance.is(0.12) ? chance.oneOf(codes) : undefined;
    order.trackingLinkId = seededLinkIdOf(event.id, order);
    if (promo) Object.assign(order, { promoCode: promo.code, promotionId: promo.id });
    if (chance.is(0.03)) order.billing.email = order.billing.email.replace(/@.*/, "@work.example");
    const guests = type.kind === "table" ? (type.minGuests ?? 1) : 0;
    if (guests) order.guestCount = guests;
    const attendees = guests ? Array.from({ length: guests }, () => personOf(newBuyer())) : undefined;
    const discount = promo && Math.round((price * promo.percent) / 100);
    enterItems(event, order, "tickets", {
      typeId: type.id,
      quantity,
      price,
      discount,
      attendees,
      depositPercent: type.depositPercent ?? undefined,
    });
    return order;
  }

  // Passing its own details to `buy` bypasses `madeUpDetails`, so no fate falls on a guest or box
  // office order.
  function befall(fate: Fate, purchase: Purchase, at: number): void {
    const online = () => ({ traffic: madeUpTraffic(chance) });
    const order = buy(purchase, at, { ...online(), ...(fate === "gift" && { giftTo: personOf(newBuyer()) }) });
    const later = { at: Math.min(closes, at + 2 * DAY), userId: USERS.support.id };
    if (fate === "noted" && event.id === "101") order.answers = { "Any access needs?": "One of us uses a wheelchair" };
    if (fate === "gift") return;
    if (fate === "disputed") order.dispute = chance.mostlyFirst(["needs_response", "won", "under_review"] as const);
    else if (fate === "noted") order.notes.push({ ...later, id: "1", text: "Needs step-free access" });
    else if (fate === "partly refunded")
      enterRefund(order, order.tickets, { ...later, amount: order.tickets[0]!.price / 10, reason: "Goodwill" });
    else if (fate === "Refunded") enterRefund(order, order.tickets, { ...later, reason: "Can't come" });
    else enterStatus(order, fate);

    if (fate === "Payment plan") order.depositPercent = 25;
    if (fate === "Pending For Oxxo") order.paymentMethod = "OXXO";
    // Bought again at the same moment, so that the live tickets still add up to the purchases.
    if (fate === "Refunded" || fate === "Cancelled") buy(purchase, at);
    if (fate !== "Sold") return;
    // A twentieth of the ticket prices: two at 2500 give 250. The fee goes on the new order, and
    // the two orders point at each other.
    const amount = Math.round(sum(order.tickets, ({ price }) => price) / 20);
    const charges = [{ type: "resale_fee" as const, name: "Resale fee", amount }];
    order.resoldToOrderId = buy(purchase, at, { ...online(), resoldFromOrderId: order.id, charges }).id;
  }

  const timed = purchases.map((purchase) => ({ purchase, share: shareOfSale(chance, purchase.type) }));
  // Every fate comes at least once, and stays rare at a large event.
  const every = Math.min(20, Math.floor(purchases.length / fates.length / 1.5));
  let turn = 0;
  // Going by share enters earlier sales first, which the choice of a referrer in `buy` and the
  // last orders behind the waiting list rely on.
  for (const [place, { purchase, share }] of timed.toSorted((a, b) => a.share - b.share).entries()) {
    const at = momentOfSale(share, opens, closes);
    // With `every` at 5, the first fate falls due at place 5 and the next at 10. Where a table or
    // a ticket without a face value stands there, the fate waits for the next purchase that fits.
    const isDue = !isPlain && place >= (turn + 1) * every && purchase.type.kind === "ticket" && purchase.type.faceValue;
    if (isDue) befall(fates[turn++ % fates.length]!, purchase, at);
    else buy(purchase, at);
  }
  return orders;
}

function spreadAddOn(chance: Chance, event: EventRow, orders: Order[], addOn: AddOnRow): void {
  const required = addOn.prerequisiteTicketTypeIds;
  const open = orders.filter(
    ({ status, channel, tickets }) =>
      status === "Paid" && channel === "online" && (!required || required.includes(tickets[0]!.typeId)),
  );
  const first = chance.between(0, open.length);
  const count = SEEDED_SALES.addOns[addOn.id] ?? 0;
  for (let made = 0; made < count; made++) {
    // Spreads the add-ons evenly from a random start: 25 over 100 orders go to every fourth one,
    // and the remainder wraps round to the beginning. With more add-ons than orders, some orders
    // get several.
    const order = open[(first + Math.floor((made * open.length) / count)) % open.length]!;
    enterItems(event, order, "addOns", { typeId: addOn.id, quantity: 1, price: priceOf(addOn, order.currency) });
  }
}
