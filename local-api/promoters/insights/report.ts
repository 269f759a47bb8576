// How the members of a brand's teams have performed, from the ledger's orders and visits.
import type { Context } from "hono";
import { groupBy } from "../../analytics/reports/event-figures.ts";
import { eventsInScope } from "../../analytics/event-scope.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { customers } from "../../sales/customers.ts";
import { convert, isLive, revenueOf, sum, ticketCountOf, toDecimal } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { Order, Person, Visit } from "../../sales/records.ts";
import { permissions, recordOf, roleOn, teamOf, type PermissionRow } from "../../teams.ts";
import type { World } from "../../world.ts";
import { toIso } from "../commission/ledger.ts";
import { findingsOf } from "./findings.ts";

const WINDOW_DAYS = 90;
const MOST_LISTED = 500;
/** The currencies for which this report has exchange rates. */
const RATED = new Set(["GBP", "EUR", "USD"]);

type Credits = { orders: Order[]; visits: (Visit & { eventId: string })[] };
type Member = Credits & { id: string; person?: Person; places: PermissionRow[] };

const ratio = (part: number, whole: number) => (whole ? part / whole : null);

/** Everybody with a place in one of the brand's teams, whose id as a user is also their id as a customer. */
function teamsOf(world: World, brandId: string): Map<string, Member> {
  const below = permissions(world).all(
    ({ scope, scopeId }) => scope !== "brand" && recordOf(world, scope, scopeId)?.ownerId === brandId,
  );
  const members = new Map<string, Member>();
  for (const [userId, places] of groupBy([...teamOf(world, "brand", brandId), ...below], (row) => row.userId)) {
    members.set(userId, { id: userId, person: world.users.find(userId), places, orders: [], visits: [] });
  }
  return members;
}

/** The members with all that is credited to them in the request's events, and the ways to count it. */
function openReport(c: Context) {
  const { world } = c.var;
  const brand = brandFor(c, "brand.manage");
  const now = world.now().getTime();
  const { period = "all", currency = brand.currency } = c.req.query();
  const since = period === "all" ? 0 : now - parseInt(period) * DAY;
  const events = eventsInScope(c, brand.id);

  const members = teamsOf(world, brand.id);
  function memberOf(id: string): Member {
    if (!members.has(id))
      members.set(id, { id, person: customers(world).find(id), places: [], orders: [], visits: [] });
    return members.get(id)!;
  }
  const sold = events.flatMap(({ id }) => salesOf(world, id).orders).filter((order) => order.tickets.some(isLive));
  for (const order of sold) if (order.promoterId) memberOf(order.promoterId).orders.push(order);
  for (const { id } of events)
    for (const visit of visitsOf(world, id))
      if (visit.promoterId) memberOf(visit.promoterId).visits.push({ ...visit, eventId: id });

  const hasRate = (code: string) => code === currency || (RATED.has(code) && RATED.has(currency));
  const between = ({ orders, visits }: Credits, from: number, to = Infinity): Credits => ({
    orders: orders.filter(({ placedAt }) => placedAt >= from && placedAt < to),
    visits: visits.filter(({ at }) => at >= from && at < to),
  });
  const count = ({ orders, visits }: Credits) => ({
    visits: visits.length,
    orders: orders.length,
    tickets: sum(orders, ticketCountOf),
  });

  function resultsOf(all: Credits) {
    const { orders, visits } = between(all, since);
    const own = orders.filter(({ customerId, promoterId }) => customerId === promoterId);
    const takings = [...groupBy(orders, (order) => order.currency)].map(
      ([code, its]) => [code, sum(its, revenueOf)] as const,
    );
    const revenue = sum(takings, ([code, amount]) => (hasRate(code) ? convert(amount, code, currency) : 0));
    const times = orders.map(({ placedAt }) => placedAt).toSorted((a, b) => a - b);
    const freeTicketsOf = (order: Order) =>
      order.customerId === order.promoterId
        ? 0
        : order.tickets.filter((one) => isLive(one) && one.price === one.discount).length;
    return {
      ...count({ orders, visits }),
      revenue: Number(toDecimal(revenue, currency)),
      revenue_by_currency: Object.fromEntries(takings.map(([code, amount]) => [code, Number(toDecimal(amount, code))])),
      conversion_rate: ratio(orders.length, visits.length),
      events_with_sales: new Set(orders.map(({ eventId }) => eventId)).size,
      events_with_visits: new Set(visits.map(({ eventId }) => eventId)).size,
      first_sale_at: toIso(times[0]),
      last_sale_at: toIso(times.at(-1)),
      free_tickets: sum(orders, freeTicketsOf),
      own_orders: own.length,
      own_order_tickets: sum(own, ticketCountOf),
      recent: count(between(all, now - WINDOW_DAYS * DAY)),
      prior: count(between(all, now - 2 * WINDOW_DAYS * DAY, now - WINDOW_DAYS * DAY)),
    };
  }

  function headOf({ revenue_by_currency }: ReturnType<typeof resultsOf>) {
    const currencies = Object.keys(revenue_by_currency);
    return {
      generated_at: now,
      period,
      home_currency: brand.currency,
      reporting_currency: currency,
      currencies,
      rates: Object.fromEntries(currencies.filter(hasRate).map((code) => [code, convert(1e6, code, currency) / 1e6])),
      rates_as_of: world.now().toISOString().slice(0, 10),
      unconverted: currencies.filter((code) => !hasRate(code)),
    };
  }
  return { brand, events, members, resultsOf, headOf, ofBrand: count(between({ orders: sold, visits: [] }, since)) };
}

const toPerson = ({ id, person }: Member) => ({
  customer_id: id,
  first_name: person?.firstName,
  last_name: person?.lastName,
  email: person?.email,
  account_deleted: !person,
});

function standingOf({ places }: Member, brandId: string) {
  const active = places.filter(({ enabled }) => enabled);
  const [ofBrand] = active.filter(({ scope }) => scope === "brand");
  const below = active.filter(({ scope }) => scope !== "brand");
  return {
    status: ofBrand ? "brand" : below.length ? "event" : "former",
    brand_role: ofBrand?.role,
    via_parent_brand: !!ofBrand && ofBrand.scopeId !== brandId,
    event_roles: [...new Set(below.map(({ role }) => role))],
    active_event_memberships: below.filter(({ scope }) => scope === "event").length,
    active_tour_memberships: below.filter(({ scope }) => scope === "tour").length,
    former_memberships: places.length - active.length,
    is_promoter: active.some(({ role }) => role === "promoter"),
  };
}

export function addPromoterReportRoutes({ app, world }: Api): void {
  app.get("/api/brands/:id/relationships/promoters", (c) => {
    const { brand, members, resultsOf, headOf, ofBrand } = openReport(c);
    const all = [...members.values()];
    const team = resultsOf({
      orders: all.flatMap(({ orders }) => orders),
      visits: all.flatMap(({ visits }) => visits),
    });
    const rows = all
      .map((member) => ({ ...toPerson(member), ...standingOf(member, brand.id), ...resultsOf(member) }))
      .toSorted((a, b) => b.tickets - a.tickets || b.visits - a.visits)
      .map((row, place) => ({
        ...row,
        rank: row.tickets ? place + 1 : null,
        share_of_tickets: ratio(row.tickets, team.tickets),
      }));
    const having = (test: (row: (typeof rows)[number]) => unknown) => rows.filter(test).length;
    const totals = {
      ...team,
      members: rows.length,
      brand_team: having(({ status }) => status === "brand"),
      event_team: having(({ status }) => status === "event"),
      former: having(({ status }) => status === "former"),
      members_with_sales: having(({ tickets }) => tickets),
      members_with_visits: having(({ visits }) => visits),
      brand_orders: ofBrand.orders,
      brand_tickets: ofBrand.tickets,
      attributed_share: ratio(team.tickets, ofBrand.tickets),
    };
    const promoters = {
      ...headOf(team),
      momentum_window_days: WINDOW_DAYS,
      totals,
      members: rows.slice(0, MOST_LISTED),
      truncated: rows.length > MOST_LISTED,
      insights: findingsOf(rows, ofBrand.tickets),
    };
    return c.json({ data: { promoters } });
  });

  app.get("/api/brands/:id/relationships/promoters/:customerId", (c) => {
    const { brand, events, members, resultsOf, headOf } = openReport(c);
    const member = members.get(c.req.param("customerId"));
    if (!member) throw new Refusal(404, "This person has no results here");
    const userId = member.places[0]?.userId ?? "";
    const results = events.map(({ id, displayName }) => {
      const isHere = ({ eventId }: { eventId: string }) => eventId === id;
      const figures = resultsOf({ orders: member.orders.filter(isHere), visits: member.visits.filter(isHere) });
      return { event_id: id, name: displayName, on_team: !!roleOn(world, userId, "event", id), ...figures };
    });
    const promoter = {
      ...headOf(resultsOf(member)),
      ...toPerson(member),
      memberships: member.places.map(({ scope, scopeId, role, enabled }) => ({
        scope: scope === "brand" && scopeId !== brand.id ? "parent_brand" : scope,
        scope_name: recordOf(world, scope, scopeId)?.displayName,
        role,
        active: enabled,
      })),
      events: results.filter(({ visits, orders }) => visits || orders).toSorted((a, b) => b.tickets - a.tickets),
    };
    return c.json({ data: { promoter } });
  });
}
