// The buyers whose links bring friends, and the cash back that they earn.
import { refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { pageOf, paged, searchIn } from "../../paging.ts";
import { eventFor, may } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import {
  chargedOf,
  convert,
  isByEventPass,
  isLive,
  mainCurrencyOf,
  ticketCountOf,
  toDecimal,
  toMinor,
  venueTimeOf,
} from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { Item, Order } from "../../sales/records.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import { DEFAULT_LADDER } from "./default-ladder.ts";
import { countedOrdersOf } from "./metrics.ts";

/** The event's cash back. A figure that it lacks or has as 0 is the one that events start with. */
export const tiersOf = (event: EventRow) =>
  ([1, 2, 3] as const).map((tier) => ({
    sales: event[`referralTier${tier}Sales`] || DEFAULT_LADDER[`referralTier${tier}Sales`],
    percentage: event[`referralTier${tier}Percentage`] || DEFAULT_LADDER[`referralTier${tier}Percentage`],
  }));

/** Buyers were promised the ladder that they bought under. */
export function refuseLockedLadder(before: EventRow, after: EventRow, user: UserRow): void {
  // The ladder stays open before the first sale, while links are switched off, and for client
  // support.
  if (!before.hasSales || before.flagDisableReferral || user.ksRole === "ks_client_support_admin") return;
  const names = Object.keys(after).filter((name) => name.startsWith("referralTier")) as (keyof EventRow)[];
  // Unset and null count as equal, and so does sending the present value again; a form that
  // returns the whole event isn't refused for that.
  const changed = names.filter((name) => (after[name] ?? null) !== (before[name] ?? null));
  refuseFields(Object.fromEntries(changed.map((name) => [name, "Cash back can't change once tickets are sold"])));
}

const ticketRevenueOf = (order: Order) => sum(order.tickets, chargedOf);

/** What is still to go back of an order whose buyer has earned this share of each ticket's price. */
function cashBackDueOf(order: Order, share: number): number {
  if (isByEventPass(order)) return 0;
  // Rounded for each ticket, in minor units, so an order's total is the sum of whole amounts.
  const earnedBy = ({ price, discount }: Item) => Math.round((price - discount) * share);
  // A ticket at 2000 with a share of 0.2 earns 400; with 100 refunded, 300 is still due, and with
  // 500 refunded, 0. The floor is set for each ticket, so too much on one doesn't reduce what is
  // due on another.
  return sum(order.tickets.filter(isLive), (ticket) => Math.max(0, earnedBy(ticket) - ticket.refunded));
}

function referrersOf(world: World, event: EventRow) {
  const found = new Map<string, { id: string; referred: Order[]; own: Order[]; clicks: number }>();
  // Makes an empty entry on first use, so a link with clicks but no sales gives a referrer too.
  const entry = (id: string) => found.get(id) ?? found.set(id, { id, referred: [], own: [], clicks: 0 }).get(id)!;
  const orders = countedOrdersOf(world, event);
  for (const order of orders) if (order.referrerId) entry(order.referrerId).referred.push(order);
  for (const { referrerId } of visitsOf(world, event.id)) if (referrerId) entry(referrerId).clicks++;
  // Uses `get`, not `entry`: buying alone makes nobody a referrer. It has to run after both loops
  // above, or own orders of referrers not yet found would be lost.
  for (const order of orders) found.get(order.customerId)?.own.push(order);
  const tiers = tiersOf(event);
  return [...found.values()].map((one) => {
    const tickets = sum(one.referred, ticketCountOf);
    // Takes the last tier whose sales are reached, so the tiers must rise. With 3, 6 and 10
    // tickets for 20, 50 and 100 percent, 7 tickets give 0.5 and 2 give 0.
    return { ...one, tickets, share: (tiers.findLast(({ sales }) => sales <= tickets)?.percentage ?? 0) / 100 };
  });
}

function referralsOf(world: World, event: EventRow) {
  const main = mainCurrencyOf(event);
  const currencies = [main, ...Object.keys(event.additionalCurrencies ?? {})];
  const { orders } = salesOf(world, event.id);
  const referrers = referrersOf(world, event);

  // Sums of major units pick up floating-point noise; going through minor units rounds it away.
  const roundedIn = (currency: string, major: number) => Number(toDecimal(toMinor(major, currency), currency));
  /** In major units: what was paid in one currency, or all of it in the main one. */
  const amountOf = (some: Order[], only?: string, minorOf = ticketRevenueOf) => {
    // Without a currency each order is compared with its own, so all of them pass and are
    // converted to the main one below.
    const paid = some.filter(({ currency }) => currency === (only ?? currency));
    const minor = sum(paid, (order) => convert(minorOf(order), order.currency, only ?? main));
    return Number(toDecimal(minor, only ?? main));
  };
  const dueTo = ({ own, share }: (typeof referrers)[number], only?: string) =>
    amountOf(own, only, (order) => cashBackDueOf(order, share));
  const totalsOf = (only?: string) => ({
    revenue_generated: amountOf(
      referrers.flatMap(({ referred }) => referred),
      only,
    ),
    refunds_due_without_fee: roundedIn(
      only ?? main,
      sum(referrers, (one) => dueTo(one, only)),
    ),
    total_ticket_revenue: amountOf(orders, only),
  });
  const figuresOf = (one: (typeof referrers)[number], only?: string) => ({
    revenue_generated: amountOf(one.referred, only),
    original_price: amountOf(one.own, only),
    refund_due: dueTo(one, only),
  });
  const byCurrency = (figures: (code: string) => object) =>
    Object.fromEntries(currencies.map((code) => [code, figures(code)]));

  // Counts clicks by the venue's calendar day, not the server's. Days without clicks have no
  // entry, and the dates sort correctly as text.
  const days = new Map<string, number>();
  for (const { referrerId, at } of visitsOf(world, event.id)) {
    const date = referrerId && venueTimeOf(event, at).slice(0, 10);
    if (date) days.set(date, (days.get(date) ?? 0) + 1);
  }
  // Counts each buyer once. The share rate below is 0 without buyers instead of a division by
  // zero, and is capped at 100 because people whose links were merely clicked count as referrers
  // too: 3 referrers among 12 buyers give 25.
  const buyers = new Set(orders.map(({ customerId }) => customerId)).size;
  const totals = totalsOf();
  return {
    statistics: {
      ...totals,
      refunds_due: totals.refunds_due_without_fee,
      breakdown_by_currency: byCurrency(totalsOf),
      share_rate: buyers && Math.min(100, (100 * referrers.length) / buyers),
      total_impressions: sum(referrers, ({ clicks }) => clicks),
      total_impressions_by_date: [...days].sort().map(([date, impressions]) => ({ date, impressions })),
      referral_tiers: tiersOf(event),
    },
    referrers: referrers.map((one) => {
      // Relies on every referrer being a known customer; an unknown id would throw here.
      const { firstName, lastName, email, phone, place } = customers(world).find(one.id)!;
      return {
        referrer_id: one.id,
        first_name: firstName,
        last_name: lastName,
        email,
        phone,
        city: place?.city,
        country: place?.country,
        sales_referred: one.tickets,
        impressions: one.clicks,
        ...figuresOf(one),
        breakdown_by_currency: byCurrency((code) => figuresOf(one, code)),
      };
    }),
  };
}

export function addReferralRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/relationships/referrals", (c) => {
    const event = eventFor(c, "event.view");
    const user = userOf(c, world);
    // Rights work in two steps: without sight of revenue the answer is empty, and without managing
    // rights it has the figures but no names.
    if (!may(world, user, "event.revenue", event.id)) return c.json({ data: {} });
    const { statistics, referrers } = referralsOf(world, event);
    return c.json({ data: { statistics, referrers: may(world, user, "event.manage", event.id) ? referrers : [] } });
  });

  // A pack is a buyer with the friends who bought through their link.
  app.get("/api/events/:eventId/rewards/packs", (c) => {
    // Drops referrers whose links brought clicks but no tickets, as there is no pack without
    // friends.
    const packs = referrersOf(world, eventFor(c, "event.manage"))
      .filter(({ tickets }) => tickets)
      .sort((a, b) => b.tickets - a.tickets)
      .map(({ id, referred, tickets }) => {
        const leader = customers(world).find(id)!;
        // The leader counts as a member, and a friend with several orders counts once: two
        // friends, one of whom bought twice, make 3. The ticket count covers what the friends
        // bought, not the leader's own orders.
        const members_count = new Set([id, ...referred.map(({ customerId }) => customerId)]).size;
        return { id, leader: { name: nameOf(leader), email: leader.email }, members_count, tickets_count: tickets };
      });
    const found = searchIn(packs, c.req.query(), ({ leader }) => [leader.name, leader.email]);
    return c.json(paged.meta(pageOf(found, c.req.query())));
  });
}
