/*
 * Sums up one event's orders as totals, a sales curve and the largest groups of cities and
 * sources. Two routes lead to it: one asks for the reader's rights, which also decide on revenue,
 * and the other takes a share token, whose link carries that choice. Both end in answer, which
 * checks analytics for the event's owner and hands recapOf to whenPrepared. The links live in a
 * table of their own, managed under the event, and their expiry is worked out from the creation
 * time whenever it is needed.
 */
import { randomBytes } from "node:crypto";
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { eventFor, may } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import { isLive, mainCurrencyOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { needSalesAnalytics, whenPrepared } from "../report-answers.ts";
import { curveOf, moneyOf, statusOf, tally } from "./event-figures.ts";

const TOP = 7;

interface LinkRow {
  id: string;
  eventId: string;
  token: string;
  include_revenue: boolean;
  expires_in_days: number;
  createdAt: number;
}

const links = table<LinkRow>((world) => [
  {
    id: "1",
    eventId: "107",
    token: "harvest-supper",
    include_revenue: false,
    expires_in_days: 90,
    createdAt: world.startedAt.getTime() - 20 * DAY,
  },
]);

/**
 * The demo link was made 20 days before the world started and lasts 90, so it has 70 days left at
 * the start.
 */
const expiryOf = (link: LinkRow) => new Date(link.createdAt + link.expires_in_days * DAY);

function recapOf(world: World, event: EventRow, withRevenue: boolean) {
  const currency = mainCurrencyOf(event);
  // Tallies and curve all take this one value, so revenue is withheld in a single place. An amount
  // worked out without it would also reach readers who may not see money.
  const money = moneyOf(currency, withRevenue);
  const { orders } = salesOf(world, event.id);
  const totals = tally(orders, currency, money);
  const tickets = orders.flatMap((order) => order.tickets);
  // Also those whose money has gone back since.
  const checkedIn = tickets.filter((ticket) => ticket.checkIn).length;
  // Refunded tickets that were not used are left out here. With 30 checked in and 10 missing, a
  // past event has a no-show rate of 10 / 40 = 0.25; with nobody checked in the rate is null.
  const missing = tickets.filter((ticket) => isLive(ticket) && !ticket.checkIn).length;
  const status = statusOf(world, event);

  /** The largest groups, then one for all the rest. */
  function top(describe: (order: Order) => object | undefined) {
    // The description becomes the key as JSON, so equal objects fall into one group. An undefined
    // description gives an undefined key.
    const groups = [...groupBy(orders, (order) => JSON.stringify(describe(order)))];
    const rows = groups.map(([key, some]) => ({ key, some, ...tally(some, currency, money) }));
    // A group without a key or without tickets gets no row of its own, but its orders still count
    // among the others.
    const best = rows
      .filter(({ key, tickets }) => key && tickets)
      .toSorted((a, b) => b.tickets - a.tickets)
      .slice(0, TOP);
    const others = rows.filter((row) => !best.includes(row)).flatMap(({ some }) => some);
    // Tallied from the orders themselves, so that the named rows and this one cover them all,
    // including orders whose tickets were refunded but whose other money was kept.
    const rest = tally(others, currency, money);
    const named = best.map(({ key, some: _, ...figures }) => ({ ...JSON.parse(key), ...figures }));
    return rest.tickets || rest.net_revenue ? [...named, { other: true, ...rest }] : named;
  }

  return {
    event: {
      event_id: Number(event.id),
      name: event.displayName,
      start_date: event.startDate?.slice(0, 10),
      end_date: event.endDate?.slice(0, 10),
      venue: event.venue?.displayName,
      city: event.venue?.city,
      status,
    },
    include_revenue: withRevenue,
    currency,
    computed_at: world.now().toISOString(),
    totals: {
      ...totals,
      checked_in: checkedIn,
      not_arrived: missing,
      no_show_rate: status === "past" && checkedIn ? missing / (checkedIn + missing) : null,
    },
    sales_curve: curveOf(world, event, currency, money),
    top_cities: top(({ customerId }) => {
      const place = customers(world).find(customerId)?.place;
      return place && { city: place.city, country: place.country };
    }),
    top_sources: top(({ traffic }) => {
      // Direct visits and orders without a source share the key with source null, so they form one
      // untagged group.
      const source = traffic?.source === "direct" ? null : (traffic?.source ?? null);
      return { source, untagged: !source };
    }),
  };
}

function answer(c: Context, event: EventRow, withRevenue: boolean) {
  needSalesAnalytics(c.var.world, event.ownerId);
  // The key names the event and not the choice about revenue, which goes into the callback
  // instead.
  return whenPrepared(c, `recap ${event.id}`, () => ({ recap: recapOf(c.var.world, event, withRevenue) }));
}

export function addRecapRoutes(api: Api): void {
  const { app, world } = api;
  app.get("/api/events/:id/recap", (c) => {
    const event = eventFor(c, "event.audience");
    return answer(c, event, may(world, userOf(c, world), "event.revenue", event.id));
  });

  app.get("/api/recaps/:token", (c) => {
    const [link] = links(world).all(({ token }) => token === c.req.param("token"));
    // An unknown token, an expired link and an event that is gone end in the same 404. A link is
    // already dead at the exact moment of its expiry, as in the expired flag below.
    const event = link && expiryOf(link) > world.now() && world.events.find(link.eventId);
    if (!event) throw new Refusal(404, "This link doesn't work any more");
    return answer(c, event, link.include_revenue);
  });

  addResource(api, {
    path: "events/:eventId/recap-links",
    table: links,
    may: "event.manage",
    only: ["list", "create", "remove"],
    fields: { include_revenue: false, expires_in_days: 30 },
    // The range is tested first and then negated, so a value that is not a number is refused too:
    // NaN fails both comparisons.
    check: ({ expires_in_days: days }) => ({ expires_in_days: !(days >= 1 && days <= 365) && "From 1 to 365 days" }),
    // 24 bytes make 32 characters of base64url, which fit into a path without escaping.
    onCreate: () => ({ token: randomBytes(24).toString("base64url"), createdAt: world.now().getTime() }),
    show: (link) => ({
      id: link.id,
      share_path: `/recap/${link.token}`,
      include_revenue: link.include_revenue,
      created_at: new Date(link.createdAt).toISOString(),
      expires_at: expiryOf(link).toISOString(),
      expired: expiryOf(link) <= world.now(),
    }),
    list: ({ rows }) => ({ data: { links: rows } }),
  });
}
