// What buyers have achieved, counted from the ledger, with the boosts that make it count more.
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { addResource } from "../../resource.ts";
import { isAwaitingPayment, ticketCountOf } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { eventsOf, isOf, SCOPES, timeOf, type Owned } from "./scope.ts";
import { settingsOf } from "./settings.ts";

/**
 * One thing a customer did, with its time and what it counts before boosts. Deeds without a
 * customer are skipped when scores are added up.
 */
type Deed = [customerId: string | undefined, at: number, worth: number];

/** Those whose tickets count. What still waits for approval or payment may never come to anything. */
export const countedOrdersOf = (world: World, event: EventRow) =>
  salesOf(world, event.id).orders.filter((order) => ticketCountOf(order) && !isAwaitingPayment(order));

/**
 * Each entry lists the deeds of one event, whatever their time. Time limits and boosts are left to
 * scoresOf.
 */
const DEEDS = {
  referred_tickets(world: World, event: EventRow): Deed[] {
    const referred = countedOrdersOf(world, event).filter(({ referrerId }) => referrerId);
    // Who referred each buyer. For a buyer with several referred orders, the last one decides.
    const toldBy = new Map(referred.map(({ customerId, referrerId }) => [customerId, referrerId]));
    return referred.flatMap((order) => {
      // If Ann referred Bob and Bob referred Cem, Cem's 2 tickets count 2 for Bob and, with this
      // setting on, 2 for Ann as well. It goes only one step further back.
      const indirect = settingsOf(event).countIndirectForPrizes ? toldBy.get(order.referrerId!) : undefined;
      // The set keeps someone who is both the direct and the indirect referrer from being counted
      // twice for an order.
      return [...new Set([order.referrerId, indirect])].map((id): Deed => [id, order.placedAt, ticketCountOf(order)]);
    });
  },
  link_clicks: (world: World, event: EventRow) =>
    visitsOf(world, event.id).map(({ referrerId, at }): Deed => [referrerId, at, 1]),
  // Guest orders bring their holder no score.
  tickets_bought: (world: World, event: EventRow) =>
    countedOrdersOf(world, event)
      .filter(({ channel }) => channel !== "guest")
      .map((order): Deed => [order.customerId, order.placedAt, ticketCountOf(order)]),
  // The map keeps one entry for each customer, so several orders for an event count as one visit.
  // An event that hasn't ended or was cancelled gives none.
  events_attended: (world: World, event: EventRow) => [
    ...new Map(
      (hasEnded(world, event) && !isCancelled(event) ? countedOrdersOf(world, event) : []).map(
        (one): [string, Deed] => [one.customerId, [one.customerId, one.placedAt, 1]],
      ),
    ).values(),
  ],
};

/**
 * `key` is what prizes and boosts store, `counts` the deeds behind it, so several metrics can
 * share one way of counting.
 */
const metric = (key: string, counts: keyof typeof DEEDS, scope: string, supports_rank = false) => ({
  key,
  counts,
  label_key: `metrics.${counts}`,
  scope,
  subject_types: scope === "event" && counts === "referred_tickets" ? ["customer", "pack"] : ["customer"],
  supports_rank,
  supports_window: counts !== "events_attended",
  supports_boost: !supports_rank && counts !== "events_attended",
});

export const METRICS = [
  metric("referred_tickets", "referred_tickets", "event"),
  metric("link_clicks", "link_clicks", "event"),
  metric("tickets_bought", "tickets_bought", "event"),
  metric("top_referrer", "referred_tickets", "event", true),
  metric("brand_referred_tickets", "referred_tickets", "brand"),
  metric("brand_tickets_bought", "tickets_bought", "brand"),
  metric("events_attended", "events_attended", "brand"),
  metric("brand_top_referrer", "referred_tickets", "brand", true),
];

/**
 * Undefined for null or an unknown key, which callers take as nothing to score.
 */
export const metricOf = (key: string | null) => METRICS.find((each) => each.key === key);

interface BoostRow extends Owned {
  id: string;
  name: string;
  metrics: string[];
  /**
   * Between 1.5 and 10, as the check below demands.
   */
  multiplier: number;
  starts_at: string;
  /**
   * No longer part of the boost: a deed at exactly this time counts at its plain worth.
   */
  ends_at: string;
}

const boosts = table<BoostRow>((world) => {
  const day = (ahead: number) => `${toApiTime(+world.startedAt + ahead * DAY).slice(0, 10)} 09:00:00`;
  const boost = { name: "Last push", metrics: ["referred_tickets"], multiplier: 2 };
  return [{ id: "1", eventId: "101", ...boost, starts_at: day(5), ends_at: day(8) }];
});

/**
 * What scoring needs to know of a prize: its owner, its metric and an optional time span.
 */
type Counted = Owned & { metric: string | null; count_from?: string | null; count_until?: string | null };

/** Each customer's score, the highest first. */
export function scoresOf(world: World, prize: Counted): Map<string, number> {
  const counts = metricOf(prize.metric)?.counts;
  if (!counts) return new Map();
  // A missing limit leaves that side open. Both limits are included, unlike the end of a boost.
  const from = prize.count_from ? timeOf(world, prize, prize.count_from) : -Infinity;
  const until = prize.count_until ? timeOf(world, prize, prize.count_until) : Infinity;
  // Boosts are matched by what they count, not by key: one for "referred_tickets" also lifts
  // "top_referrer" for the same owner.
  const windows = boosts(world)
    .all((boost) => isOf(prize)(boost) && boost.metrics.some((key) => metricOf(key)?.counts === counts))
    .map((boost) => ({
      ...boost,
      from: timeOf(world, boost, boost.starts_at),
      to: timeOf(world, boost, boost.ends_at),
    }));
  const scores = new Map<string, number>();
  // An owner with several events gets one total for each customer across all of them.
  for (const event of eventsOf(world, prize))
    for (const [id, at, worth] of DEEDS[counts](world, event)) {
      if (!id || at < from || at > until) continue;
      // The time of the deed decides, not the time of scoring. Only the first matching boost is
      // used, so multipliers don't add up: 3 tickets at 2 make 6.
      const multiplier = windows.find((boost) => boost.from <= at && at < boost.to)?.multiplier ?? 1;
      scores.set(id, (scores.get(id) ?? 0) + worth * multiplier);
    }
  // A map keeps the order of insertion, so going through the result gives the ranking. Customers
  // with equal scores stay in the order in which they were first met.
  return new Map([...scores].sort((a, b) => b[1] - a[1]));
}

export function addBoostRoutes(api: Api): void {
  for (const { path, may } of SCOPES)
    addResource(api, {
      path: `${path}/boosts`,
      table: boosts,
      may,
      fields: { name: "", metrics: [], multiplier: 2, starts_at: "", ends_at: "" },
      // Two boosts clash only if they share a metric and their times overlap. One may start at the
      // very moment another ends, since both comparisons are strict.
      check: ({ name, metrics, multiplier, starts_at, ends_at }, { others }) => ({
        name: !name.trim() && "Required",
        metrics: !metrics.length && "Required",
        multiplier: (multiplier < 1.5 || multiplier > 10) && "Must be between 1.5 and 10",
        starts_at:
          others.some(
            (one) =>
              one.starts_at < ends_at && starts_at < one.ends_at && one.metrics.some((key) => metrics.includes(key)),
          ) && "Another boost already counts this at that time",
        ends_at: ends_at <= starts_at && "The end must come after the start",
      }),
    });
}
