/*
 * Reports on an event's visits: the raw visits with their devices and places, the campaigns that
 * brought them and the funnel from visit to purchase. Each route starts with trafficOf, which
 * checks access, narrows the visits to the requested days and picks the valid orders those visits
 * led to. The campaign and funnel routes then also call needSalesAnalytics for the event's owner.
 */
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { mainCurrencyOf, revenueOf, ticketCountOf, toDecimal, venueTimeOf } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { Order, Traffic, Visit } from "../../sales/records.ts";
import { needSalesAnalytics, whenPrepared } from "../report-answers.ts";
import { deviceOf, groupsOf, isValid, periodOf } from "./buyers.ts";
import { spotIn } from "./geographics.ts";

/**
 * Visit stages on the left, the names the funnel answers with on the right. The order of the
 * entries is the order of the funnel, since the route takes its steps from Object.keys.
 */
const STAGES = { page: "visit", tickets: "cart", checkout: "checkout", bought: "purchase" };
const UNTAGGED = "(none)";

/**
 * A percentage with one decimal: 1 of 3 gives 333 after rounding, then 33.3. Null stands for a
 * rate that has no base.
 */
const rateOf = (part: number, whole: number) => (whole ? Math.round((part / whole) * 1000) / 10 : null);

export function addTrafficRoutes({ app, world }: Api): void {
  function trafficOf(c: Context) {
    const event = eventFor(c, "event.audience");
    const isInPeriod = periodOf(c, event);
    const visits = visitsOf(world, event.id).filter(({ at }) => isInPeriod(at));
    const bought = new Set(visits.map(({ orderId }) => orderId));
    // An order is in the period because its visit is; its own time isn't looked at.
    const orders = salesOf(world, event.id).orders.filter((order) => bought.has(order.id) && isValid(order));
    return { event, visits, orders };
  }

  app.get("/api/events/:id/relationships/traffic", (c) => {
    const { event, visits } = trafficOf(c);
    const dated = visits.map((visit) => ({ ...visit, created_at: venueTimeOf(event, visit.at) }));
    // The suffix keeps a confirmation's id apart from that of the visit it is made from.
    const confirmations = dated
      .filter(({ stage }) => stage === "bought")
      .map(({ id, created_at }) => ({ id: `${id}-confirmation`, created_at, page: "CONFIRMATION" }));
    return c.json({
      data: {
        event_hour_unique: dated.map(({ id, created_at, traffic }) => ({
          id,
          created_at,
          page: "EVENT",
          ...deviceOf(traffic),
        })),
        confirmation_hour_unique: confirmations,
        [`confirmation_${c.req.query("group_by[]") ?? "day"}_unique`]: confirmations,
        location_unique: dated.flatMap(({ id, created_at, place }) => {
          if (!place) return [];
          // What remains in location is the city, region and country; the coordinates go beside
          // it.
          const { latitude, longitude, ...location } = spotIn(place, id);
          return { id, created_at, location, latitude, longitude };
        }),
      },
    });
  });

  app.get("/api/events/:id/relationships/traffic-campaigns", (c) => {
    const { event, visits, orders } = trafficOf(c);
    needSalesAnalytics(world, event.ownerId);
    const query = c.req.query();
    // Only these three names can index the traffic below; any other value of group_by, or none, is
    // refused with 422.
    const field = (["source", "medium", "campaign"] as const).find((name) => name === query.group_by);
    if (!field) throw new Refusal(422, "Group by source, medium or campaign");
    const currency = mainCurrencyOf(event);
    const seesMoney = may(world, userFor(c, "signedIn"), "event.revenue", event.id);

    // Revenue stays in the currency it was paid in. net_revenue picks the event's main currency
    // out of the list and converts nothing, so 0 there can stand beside revenue in another
    // currency.
    function salesIn(own: Order[]) {
      const revenue = groupsOf(own, (order) => order.currency).map(([code, paid]) => [
        code,
        toDecimal(sum(paid, revenueOf), code),
      ]);
      const revenue_by_currency = Object.fromEntries(revenue);
      // Without the right to see revenue this is false, and spreading false adds no members.
      const money = seesMoney && { net_revenue: revenue_by_currency[currency] ?? 0, revenue_by_currency };
      return { orders: own.length, tickets: sum(own, ticketCountOf), ...money };
    }
    const figuresOf = (seen: Visit[], own: Order[]) => ({
      clicks: seen.filter(({ trackingLinkId }) => trackingLinkId).length,
      visits: seen.length,
      conversion_rate: rateOf(seen.filter(({ stage }) => stage === "bought").length, seen.length),
      ...salesIn(own),
    });
    // The words "direct" and "none" count as no tag, like a missing or empty one. The pattern
    // takes the whole text, so "direct-mail" stays a tag of its own.
    const tagOf = ({ traffic }: { traffic?: Traffic }) => traffic?.[field]?.replace(/^(direct|none)$/, "") || UNTAGGED;

    // Searching comes before paging, so the total counts the matching tags. The report's totals
    // below still cover all visits of the period.
    const groups = searchIn(groupsOf(visits, tagOf), query, ([tag]) => [tag]);
    const { rows, page, perPage, total } = pageOf(groups, query);
    const campaigns = {
      computed_at: world.now(),
      group_by: field,
      currency,
      totals: figuresOf(visits, orders),
      rows: rows.map(([tag, seen]) => {
        // Orders join a row by their own traffic, while clicks and visits come from the visits'
        // traffic.
        const own = orders.filter((order) => tagOf(order) === tag);
        // Orders without a source are left out here, so these rows can add up to less than the
        // campaign's own figures.
        const sources = groupsOf(own, ({ traffic }) => traffic?.source);
        const by_traffic_source = sources.map(([traffic_source, from]) => ({ traffic_source, ...salesIn(from) }));
        return { [field]: tag, untagged: tag === UNTAGGED, ...figuresOf(seen, own), by_traffic_source };
      }),
      pagination: { page, per_page: perPage, total, pages: Math.ceil(total / perPage) },
    };
    return c.json({ data: { campaigns } });
  });

  app.get("/api/events/:id/relationships/traffic-funnel", (c) => {
    const { event, visits, orders } = trafficOf(c);
    needSalesAnalytics(world, event.ownerId);
    const [order, keys] = [Object.keys(STAGES), Object.values(STAGES)];
    // A visit counts for its furthest stage and each one before it: visits that ended at page,
    // tickets and bought give 3, 2, 1, 1.
    const reached = order.map((_, step) => visits.filter(({ stage }) => order.indexOf(stage) >= step).length);
    // The first step has nothing before it, so its rate is null and compared_with is undefined.
    // Only the purchase step carries a number of orders.
    const stages = keys.map((key, step) => ({
      key,
      sessions: reached[step],
      orders: key === "purchase" ? orders.length : null,
      rate_from_previous: rateOf(reached[step]!, reached[step - 1] ?? 0),
      compared_with: keys[step - 1],
    }));
    return whenPrepared(c, `funnel ${event.id}`, () => ({ funnel: { computed_at: world.now(), stages } }));
  });
}
