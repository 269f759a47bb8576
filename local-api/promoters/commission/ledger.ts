// What promoters have earned. It follows the sales ledger whenever it is read, and only ever grows: a refund is a new entry.
import { groupBy, sum } from "../../rows.ts";
import { chargedOf, isLive, toMinor } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Item, Order } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import { toIsoOrNull } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { effectiveOf, eventsOf, type Rate, type Tenant, type Terms } from "./settings.ts";

/**
 * Not changed once it is in the book. What is given back becomes an entry of its own that names
 * the first in reversesEntryId, so the sum of the amounts is the balance.
 */
export interface Entry {
  /** Rises with every entry, across all events. */
  id: number;
  kind: "earned" | "reversed";
  reason: "sale" | "refund" | "partial_refund" | "cancelled" | "resold";
  customerId: string;
  /** Who owes it: the brand that the event was with when it was sold. */
  brandId: string;
  eventId: string;
  orderId: string;
  typeId?: string;
  basis: "ticket" | "order";
  /**
   * Tickets, also when the commission is per order. Positive in a reversal as well, so readers
   * subtract it by kind; 0 when a refund lowered the price but left each ticket live.
   */
  units: number;
  /** Negative in a reversal. */
  amount: number;
  currency: string;
  /** What the tickets cost, without fees. */
  base: number;
  rate: Rate;
  tier?: { index: number; from_ticket: number };
  /**
   * Present just where tiers applied. Positions count the person's earning tickets within one
   * event.
   */
  positions?: { from: number; to: number };
  reversesEntryId?: number;
  soldAt: number;
  createdAt: number;
}

/**
 * Counted in tickets. Each account starts with its own copy, because the counts are raised in
 * place, and the keys here decide which reasons notEarnedOf adds up.
 */
const NOTHING = { own_order: 0, currency_not_covered: 0, uncovered_tickets: 0, no_terms: 0, not_available: 0 };
type NotEarned = typeof NOTHING;

/** An earned entry with its tickets, and what is left of it. */
interface Line {
  entry: Entry;
  tickets: Item[];
  amount: number;
  units: number;
}

/**
 * One person's standing in one event. The position goes up with each ticket that earns and doesn't
 * go down after a refund, so later sales keep their tier.
 */
interface Account {
  position: number;
  notEarned: NotEarned;
}

/**
 * One per event, under the event's id, and filled by bookOf alone.
 */
interface Book {
  id: string;
  entries: Entry[];
  /** By order: the terms when it was placed and, once it is paid, its lines. */
  sales: Map<string, { terms?: Terms; lines?: Line[] }>;
  accounts: Map<string, Account>;
}

const books = table<Book>();
/**
 * Kept apart from the books because ids run on across all events of a world. The weak keys let a
 * world that is no longer used be freed.
 */
const lastIds = new WeakMap<World, number>();

/** The mark of everything that has been read so far. */
export const lastEntryId = (world: World): number => lastIds.get(world) ?? 0;

function enter(world: World, book: Book, values: Omit<Entry, "id">): Entry {
  lastIds.set(world, lastEntryId(world) + 1);
  // The id has to come last: a reversal is made by copying an earned entry, whose id would
  // otherwise win.
  const entry = { ...values, id: lastEntryId(world) };
  book.entries.push(entry);
  return entry;
}

/** A rate has two decimals at most. Halves go up. */
export function percentOf(amount: number, rate: string): number {
  // Works in whole hundredths of a percent, so no floating-point error creeps in: "7.5" becomes
  // 750, and 2005 × 750 + 5000, divided by 10,000 and cut off, is 150. The amount must be a whole
  // number, as BigInt throws on a fraction.
  const [whole = "0", fraction = ""] = rate.split(".");
  return Number((BigInt(amount) * BigInt(whole + fraction.padEnd(2, "0").slice(0, 2)) + 5000n) / 10_000n);
}

const flatOf = (rate: Rate, currency: string) => rate.amounts?.find((one) => one.currency === currency)?.amount_minor;
const baseOf = ({ price, discount }: Item) => price - discount;

function rateFor({ terms }: Terms, typeId: string, position: number): Pick<Entry, "rate" | "tier"> {
  // The last tier that starts at or before the position, so tiers must be in ascending order. With
  // tiers from 1 and 11, position 10 gets the first and 11 the second. Without tiers the index is
  // -1 and no tier is found.
  const index = terms.tiers?.findLastIndex(({ from_ticket }) => from_ticket <= position) ?? -1;
  const tier = terms.tiers?.[index];
  const ofType = terms.ticket_types?.find(({ ticket_type_id }) => String(ticket_type_id) === typeId);
  // A tier goes before a rate for the ticket type, that before the base, and terms with none of
  // these are themselves the rate.
  const { rate, amounts } = tier ?? ofType ?? terms.base ?? terms;
  return {
    rate: amounts ? { unit: "amount", amounts } : { unit: "percent", rate },
    tier: tier && { index, from_ticket: tier.from_ticket },
  };
}

/**
 * Used for earning and for taking back, with a different price each time: first the price less
 * discount, later what is still charged. Percentages are rounded ticket by ticket, so both sides
 * round alike.
 */
function worthOf({ rate, basis, currency }: Omit<Entry, "id">, tickets: Item[], priceOf: (ticket: Item) => number) {
  if (rate.unit === "percent") return sum(tickets, (ticket) => percentOf(priceOf(ticket), rate.rate!));
  // An amount per order is due once as long as one ticket is left, and 0 when none is. The amount
  // exists because earn leaves out tickets whose currency isn't covered.
  return flatOf(rate, currency)! * (basis === "order" ? Math.min(1, tickets.length) : tickets.length);
}

/**
 * Runs once for an order, when none of its tickets is pending any more. It raises the account's
 * position, so a second run would move the person up the tiers.
 */
function earn(world: World, book: Book, order: Order, terms: Terms | undefined): Line[] {
  const { id: orderId, eventId, currency, placedAt } = order;
  const customerId = order.promoterId!;
  const brandId = world.events.find(eventId)!.ownerId;
  const account = book.accounts.get(customerId) ?? { position: 0, notEarned: { ...NOTHING } };
  book.accounts.set(customerId, account);
  // The email counts besides the id, since a promoter may buy without being signed in to their
  // account.
  const isOwn = order.customerId === customerId || order.billing.email === world.users.find(customerId)?.email;
  const basis = terms?.kind === "flat_per_order" ? "order" : "ticket";

  const groups = new Map<string, Pick<Entry, "rate" | "tier" | "typeId"> & { from: number; tickets: Item[] }>();
  // What was cancelled before it was paid has never earned.
  for (const ticket of order.tickets.filter(({ status }) => status !== "cancelled")) {
    // Looks up the rate for the position this ticket would take. The position itself is raised
    // further down, only if the ticket does earn, so free or own tickets bring nobody closer to a
    // higher tier.
    const found = terms && terms.kind !== "none" ? rateFor(terms, ticket.typeId, account.position + 1) : undefined;
    if (isOwn) account.notEarned.own_order++;
    else if (!found) account.notEarned.no_terms++;
    else if (!baseOf(ticket)) account.notEarned.uncovered_tickets++;
    else if (found.rate.amounts && !flatOf(found.rate, currency)) account.notEarned.currency_not_covered++;
    else {
      // Left out for commission per order, so that tickets of different types fall into one group.
      // With one group for each type, the amount per order would be paid several times.
      const typeId = basis === "ticket" ? ticket.typeId : undefined;
      const key = `${typeId} ${found.tier?.index}`;
      const from = ++account.position;
      // The first ticket of a group sets where it starts; later ones find the group and their own
      // position is not used. An order that crosses a tier gives two groups and so two entries.
      groups.set(key, groups.get(key) ?? { ...found, typeId, from, tickets: [] });
      groups.get(key)!.tickets.push(ticket);
    }
  }

  return [...groups.values()].map(({ from, tickets, ...applied }) => {
    const units = tickets.length;
    const positions = applied.tier && { from, to: from + units - 1 };
    const sale = { kind: "earned", reason: "sale", customerId, brandId, eventId, orderId, currency, basis } as const;
    // Both are the time of the order, also when it was paid later.
    const times = { soldAt: placedAt, createdAt: placedAt };
    // The amount is a placeholder, as worthOf needs the rate, basis and currency that are put
    // together here.
    const values = { ...sale, ...applied, ...times, units, positions, base: sum(tickets, baseOf), amount: 0 };
    const amount = worthOf(values, tickets, baseOf);
    return { entry: enter(world, book, { ...values, amount }), tickets, amount, units };
  });
}

/**
 * Works out what the line is still worth and enters just the difference. If nothing has changed
 * since the last reading it enters nothing, so it can run on every read.
 */
function takeBack(world: World, book: Book, order: Order, line: Line): void {
  const live = line.tickets.filter(isLive);
  const amount = worthOf(line.entry, live, chargedOf);
  if (amount === line.amount && live.length === line.units) return;
  const ended = line.tickets.findLast((ticket) => !isLive(ticket))?.status;
  const why = ended === "sold" ? "resold" : ended === "cancelled" ? "cancelled" : "refund";
  // Starts from the earned entry, so rate, brand and currency stay as they were. A line worth 402
  // with 302 left gets -100. Its time is that of the latest refund; without one, an order from
  // before the world started uses its own time and a newer one the present.
  enter(world, book, {
    ...line.entry,
    kind: "reversed",
    reason: live.length === line.units ? "partial_refund" : why,
    units: line.units - live.length,
    amount: amount - line.amount,
    positions: undefined,
    reversesEntryId: line.entry.id,
    createdAt: order.refunds.at(-1)?.at ?? (order.placedAt < +world.startedAt ? order.placedAt : +world.now()),
  });
  // The next reading compares with what is left now. Without this the same refund would be taken
  // back again on each read.
  Object.assign(line, { amount, units: live.length });
}

function bookOf(world: World, id: string): Book {
  const book = books(world).find(id) ?? books(world).add({ id, entries: [], sales: new Map(), accounts: new Map() });
  for (const order of salesOf(world, id).orders) {
    if (!order.promoterId) continue;
    // The terms are looked up as of the time of the order and kept from the first reading on, even
    // while the order is pending. Later changes of the commission don't reach it.
    const sale = book.sales.get(order.id) ?? {
      terms: effectiveOf(world, { scope: "event", id }, order.promoterId, order.placedAt).structure?.versions[0],
    };
    book.sales.set(order.id, sale);
    if (order.tickets.some(({ status }) => status === "pending")) continue;
    // Lines are made once and kept. The check for refunds follows at once, so an order that was
    // refunded before its first reading gets both entries.
    for (const line of (sale.lines ??= earn(world, book, order, sale.terms))) takeBack(world, book, order, line);
  }
  return book;
}

/** Comes before every change of terms or brand: what has been sold until now keeps the terms of its sale. */
export function settleCommission(world: World, tenant: Tenant): void {
  // Called for its effect: reading a book fixes the terms of each order in it.
  for (const { id } of eventsOf(world, tenant)) bookOf(world, id);
}

/** The tenant's events, and those for which a brand still owes something since they went to another one. */
export const eventsOwedFor = (world: World, tenant: Tenant): EventRow[] => [
  ...eventsOf(world, tenant),
  ...world.events.all(
    (event) =>
      tenant.scope === "brand" &&
      event.ownerId !== tenant.id &&
      !!books(world)
        .find(event.id)
        ?.entries.some(({ brandId }) => brandId === tenant.id),
  ),
];

/** A brand's or an event's entries, or one person's, the oldest first within each event. */
export const entriesOf = (world: World, tenant: Tenant, customerId?: string): Entry[] =>
  eventsOwedFor(world, tenant)
    .flatMap(({ id }) => bookOf(world, id).entries)
    .filter((entry) => tenant.scope === "event" || entry.brandId === tenant.id)
    .filter((entry) => !customerId || entry.customerId === customerId);

export function notEarnedOf(world: World, tenant: Tenant, customerId: string): NotEarned {
  // Looks at the tenant's present events alone, while entriesOf also covers events that have moved
  // to another brand. Someone without an account at an event counts as 0 there.
  const counts = eventsOf(world, tenant).map(({ id }) => bookOf(world, id).accounts.get(customerId)?.notEarned);
  const reasons = Object.keys(NOTHING) as (keyof NotEarned)[];
  return Object.fromEntries(reasons.map((why) => [why, sum(counts, (one) => one?.[why] ?? 0)])) as NotEarned;
}

/**
 * If one unit is 100 minor ones, the exponent is 2; if it is a single one, 0.
 */
export const exponentOf = (currency: string): number => Math.log10(toMinor(1, currency));

/** One per currency. */
export const toTotalsAnswer = (entries: Entry[]) =>
  [...groupBy(entries, ({ currency }) => currency)].map(([currency, rows]) => {
    const amountOf = (of: Entry["kind"]) => sum(rows, ({ kind, amount }) => (kind === of ? Math.abs(amount) : 0));
    const ticketsOf = (some: Entry[]) => sum(some, ({ kind, units }) => (kind === "earned" ? units : -units));
    // An order counts while it has tickets left: 2 earned and 2 reversed give 0, and the filter
    // drops it. Earned and reversed are both shown as positive sums, and the balance keeps the
    // signs: 402, -100 and -302 give 402, 402 and 0.
    return {
      currency,
      exponent: exponentOf(currency),
      tickets: ticketsOf(rows),
      orders: [...groupBy(rows, ({ orderId }) => orderId).values()].filter(ticketsOf).length,
      earned_minor: amountOf("earned"),
      reversed_minor: amountOf("reversed"),
      adjusted_minor: 0,
      balance_minor: sum(rows, ({ amount }) => amount),
    };
  });

export function toEntryAnswer(world: World, entry: Entry) {
  const { id, kind, reason, basis, units, amount, currency, rate, tier, positions, typeId } = entry;
  // The amount per unit is the flat one if there is one for the currency, otherwise an average:
  // 402 for 2 tickets gives 201. A reversal with 0 units is divided by 1, so it shows its whole
  // amount.
  return {
    id,
    kind,
    reason,
    basis,
    units,
    currency,
    rate,
    tier,
    positions,
    order_id: entry.orderId,
    ticket_type: typeId ? { id: Number(typeId), name: ticketTypes(world).find(typeId)?.displayName } : null,
    unit_amount_minor: flatOf(rate, currency) ?? Math.round(Math.abs(amount) / (units || 1)),
    amount_minor: amount,
    exponent: exponentOf(currency),
    base_minor: entry.base,
    reverses_entry_id: entry.reversesEntryId,
    sold_at: toIsoOrNull(entry.soldAt),
    created_at: toIsoOrNull(entry.createdAt),
  };
}
