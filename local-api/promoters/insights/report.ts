// How the members of a brand's teams have performed, from the ledger's orders and visits.
import type { Context } from "hono";
import { eventsInScope } from "../../analytics/event-scope.ts";
import { dayOf, firstDayOf } from "../../analytics/reports/event-figures.ts";
import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import { canConvert, PER_DOLLAR } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import { permissions, recordOf, roleOn, teamOf, type PermissionRow } from "../../teams.ts";
import { toApiDay, toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import { findingsOf } from "./findings.ts";
import { ratio, saleOf, Tally, WINDOW_DAYS } from "./tally.ts";

/**
 * Caps the rows that are sent, not what is counted: totals and insights are worked out from all
 * the rows before the cut.
 */
const MOST_LISTED = 500;

/** Everybody's places in the brand's teams. A member has one id as a user and as a customer. */
function placesOf(world: World, brandId: string) {
  // A tour or event counts if its record belongs to this brand. Disabled places are kept here,
  // since `standingOf` needs them to tell a former member.
  const below = permissions(world).all(
    ({ scope, scopeId }) => scope !== "brand" && recordOf(world, scope, scopeId)?.ownerId === brandId,
  );
  return groupBy([...teamOf(world, "brand", brandId), ...below], (row) => row.userId);
}

/** Adds up what the request covers, in all and by `keyOf`; what gets no key is left out. */
function openReport(c: Context, keyOf: (promoterId: string, eventId: string) => string | undefined) {
  const { world } = c.var;
  const brand = brandFor(c, "brand.manage");
  // One moment for all the tallies, so that their windows begin and end together.
  const now = world.now().getTime();
  const { period = "all", currency = brand.currency } = c.req.query();
  const from = firstDayOf(world, period);
  // `ofBrand` takes in each order, credited or not, but no visits. `ofAll` takes in just what gets
  // a key, so on one person's report it holds that person alone.
  const [ofBrand, ofAll] = [new Tally(now), new Tally(now)];
  const tallies = new Map<string, Tally>();
  const tallyOf = (key: string) => tallies.get(key) ?? tallies.set(key, new Tally(now)).get(key)!;

  for (const event of eventsInScope(c, brand.id)) {
    const { id } = event;
    // Without a first day everything counts. Otherwise whole days of the event are compared, and
    // the first day itself is included.
    const isInPeriod = (at: number) => !from || dayOf(event, at) >= from;
    for (const order of salesOf(world, id).orders) {
      // A sale outside the period is still passed on, with `counts` false, because the windows of
      // momentum don't depend on the period. With a period of 7 days, an order from 40 days ago
      // still belongs to the recent window.
      const [sale, counts] = [saleOf(order), isInPeriod(order.placedAt)];
      ofBrand.addSale(sale, counts);
      const key = order.promoterId && keyOf(order.promoterId, id);
      if (!key) continue;
      ofAll.addSale(sale, counts);
      // This makes the tally even if the sale lies outside the period, so a key can stand for
      // results that are all zero.
      tallyOf(key).addSale(sale, counts);
    }
    for (const { promoterId, at } of visitsOf(world, id)) {
      const key = promoterId && keyOf(promoterId, id);
      if (!key) continue;
      const counts = isInPeriod(at);
      ofAll.addVisit(at, id, counts);
      tallyOf(key).addVisit(at, id, counts);
    }
  }

  const all = ofAll.resultsIn(currency);
  const currencies = Object.keys(all.revenue_by_currency);
  const unconverted = currencies.filter((code) => !canConvert(code, currency));
  // Filtering comes before the rates, as a code missing from PER_DOLLAR would give NaN. A rate
  // goes through the dollar: with 0.8 of the reporting currency and 1.6 of the other to a dollar,
  // it is 0.8 / 1.6 = 0.5.
  const known = currencies.filter((code) => canConvert(code, currency));
  return {
    brand,
    all,
    ofBrand: ofBrand.resultsIn(currency),
    keys: [...tallies.keys()],
    // A key that was never met gets an empty tally, so a member who sold nothing reads as zeros.
    // `keys` was copied before that and doesn't grow.
    resultsOf: (key: string) => tallyOf(key).resultsIn(currency),
    head: {
      generated_at: now,
      period,
      home_currency: brand.currency,
      reporting_currency: currency,
      currencies,
      rates: Object.fromEntries(known.map((code) => [code, PER_DOLLAR[currency]! / PER_DOLLAR[code]!])),
      rates_as_of: toApiDay(world.now()),
      unconverted,
    },
  };
}

function toPerson(world: World, id: string) {
  // Sales outlive accounts. An id found in neither table keeps its row, without a name and marked
  // as deleted.
  const person = world.users.find(id) ?? customers(world).find(id);
  return {
    customer_id: id,
    first_name: person?.firstName,
    last_name: person?.lastName,
    email: person?.email,
    account_deleted: !person,
  };
}

function standingOf(places: PermissionRow[], brandId: string) {
  const active = places.filter(({ enabled }) => enabled);
  // The first active place on a brand gives the role. Its scope can be a brand other than the one
  // asked for, which is then reported as the parent.
  const [ofBrand] = active.filter(({ scope }) => scope === "brand");
  const below = active.filter(({ scope }) => scope !== "brand");
  // An active brand place outranks places on tours and events. Without an active place the person
  // is "former", even if they never had one and are known from sales alone. `left_at` is then the
  // latest removal; if no date is known the maximum is 0, which is turned into undefined so that
  // it doesn't read as 1970.
  return {
    status: ofBrand ? "brand" : below.length ? "event" : "former",
    brand_role: ofBrand?.role,
    via_parent_brand: !!ofBrand && ofBrand.scopeId !== brandId,
    event_roles: [...new Set(below.map(({ role }) => role))],
    active_event_memberships: below.filter(({ scope }) => scope === "event").length,
    active_tour_memberships: below.filter(({ scope }) => scope === "tour").length,
    former_memberships: places.length - active.length,
    left_at: active.length
      ? null
      : toIsoOrNull(Math.max(0, ...places.map(({ removedAt = 0 }) => removedAt)) || undefined),
    is_promoter: active.some(({ role }) => role === "promoter"),
  };
}

export function addPromoterReportRoutes({ app, world }: Api): void {
  app.get("/api/brands/:id/relationships/promoters", (c) => {
    const { brand, all, ofBrand, keys, resultsOf, head } = openReport(c, (promoterId) => promoterId);
    const places = placesOf(world, brand.id);
    // Joins those on the team, who may have sold nothing, with those who sold or were visited but
    // have no place any longer. The set keeps somebody who is both from being listed twice.
    const rows = [...new Set([...places.keys(), ...keys])]
      .map((id) => Object.assign(resultsOf(id), toPerson(world, id), standingOf(places.get(id) ?? [], brand.id)))
      .toSorted((a, b) => b.tickets - a.tickets || b.visits - a.visits);
    const having = (test: (row: (typeof rows)[number]) => unknown) => rows.filter(test).length;
    const totals = {
      ...all,
      members: rows.length,
      brand_team: having(({ status }) => status === "brand"),
      event_team: having(({ status }) => status === "event"),
      former: having(({ status }) => status === "former"),
      members_with_sales: having(({ tickets }) => tickets),
      members_with_visits: having(({ visits }) => visits),
      brand_orders: ofBrand.orders,
      brand_tickets: ofBrand.tickets,
      attributed_share: ratio(all.tickets, ofBrand.tickets),
    };
    // Ranks rely on the sorting above: tickets of 12, 12 and 0 give the ranks 1, 2 and null. The
    // two shares differ in their base: if 40 of the brand's 100 tickets are credited, a member
    // with 10 has a share of 10 / 40 = 0.25, while `attributed_share` is 0.4.
    const promoters = {
      ...head,
      momentum_window_days: WINDOW_DAYS,
      totals,
      members: rows.slice(0, MOST_LISTED).map((row, place) => ({
        ...row,
        rank: row.tickets ? place + 1 : null,
        share_of_tickets: ratio(row.tickets, all.tickets),
      })),
      truncated: rows.length > MOST_LISTED,
      insights: findingsOf(rows, ofBrand.tickets),
    };
    return c.json({ data: { promoters } });
  });

  app.get("/api/brands/:id/relationships/promoters/:customerId", (c) => {
    const id = c.req.param("customerId");
    // Here the keys are events, and other people's sales get none, so each tally holds what this
    // one person did at one event.
    const { brand, keys, resultsOf, head } = openReport(c, (promoterId, eventId) =>
      promoterId === id ? eventId : undefined,
    );
    const places = placesOf(world, brand.id).get(id) ?? [];
    // An event can be listed without a place on its team, as the keys come from sales and visits;
    // `on_team` tells the two apart.
    const events = keys.map((eventId) => ({
      event_id: eventId,
      name: world.events.find(eventId)?.displayName,
      on_team: !!roleOn(world, id, "event", eventId),
      ...resultsOf(eventId),
    }));
    // An unknown id is answered with empty lists and no name. Events whose sales and visits all
    // lie outside the period are dropped from the list, though their keys still count as a tie to
    // the brand.
    const promoter = {
      ...head,
      // A stranger's name is none of the brand's business.
      ...(places.length + keys.length > 0 && toPerson(world, id)),
      memberships: places.map(({ scope, scopeId, role, enabled, joinedAt, removedAt }) => ({
        scope: scope === "brand" && scopeId !== brand.id ? "parent_brand" : scope,
        scope_name: recordOf(world, scope, scopeId)?.displayName,
        role,
        joined_at: toIsoOrNull(joinedAt),
        removed_at: toIsoOrNull(removedAt),
        active: enabled,
      })),
      events: events.filter(({ visits, orders }) => visits || orders).toSorted((a, b) => b.tickets - a.tickets),
    };
    return c.json({ data: { promoter } });
  });
}
