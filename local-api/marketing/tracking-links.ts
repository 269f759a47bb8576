/*
 * Keeps the tracking links of events and works out what they brought. A visitor opens a link's
 * public address and is redirected to the shop with the link's id in the query; at the checkout,
 * `credit` reads that id and marks the order with it. Clicks, orders and revenue aren't stored on
 * the link, but counted from the visits and orders that carry its id.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { nameOf, slugOf } from "../names.ts";
import { joinCheckout, shopPathOf } from "../outside/checkout.ts";
import { outsidePage } from "../outside/frame.ts";
import { addResource } from "../resource.ts";
import { linkOwner } from "../sales/customers.ts";
import { grossOf, itemsOf, mainCurrencyOf, ticketCountOf, toDecimal, totalsOf } from "../sales/figures.ts";
import { salesOf, visitsOf } from "../sales/ledger.ts";
import { SEEDED_LINKS } from "../sales/seed-credits.ts";
import { groupBy, sum } from "../rows.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

interface TrackingLinkRow {
  id: string;
  eventId: string;
  name: string;
  promoterId: number | string | null;
}

const PUBLIC_PATH = "/_outside/t";

/**
 * Seeds without a promoter get null rather than undefined, since the code below tells such links
 * apart with `!== null`.
 */
const trackingLinks = table<TrackingLinkRow>(() =>
  SEEDED_LINKS.map(({ id, eventId, name, promoterId = null }) => ({ id, eventId, name, promoterId })),
);

/** Each promoter of an event gets a link to its copy. */
export function copyPromoterLinks(world: World, sourceId: string, eventId: string): void {
  for (const row of trackingLinks(world).all((one) => one.eventId === sourceId && one.promoterId !== null))
    trackingLinks(world).create({ ...row, eventId });
}

/**
 * Visits and orders both carry `trackingLinkId`, so one test serves for counting clicks and sales.
 */
const creditedTo =
  (linkId: string) =>
  ({ trackingLinkId }: { trackingLinkId?: string }): boolean =>
    trackingLinkId === linkId;

/** What a link has brought, in each currency. */
export function trackingLinkResults(world: World, eventId: string, linkId: number | null) {
  const link = trackingLinks(world).find(linkId ?? undefined);
  // Covers two cases at once: a link that doesn't exist and a link of another event both give
  // null.
  if (link?.eventId !== eventId) return null;
  const isOwn = creditedTo(link.id);
  // Orders for which `ticketCountOf` gives 0 are left out, here and in the list of links, so that
  // both count the same orders.
  const orders = salesOf(world, eventId).orders.filter((order) => isOwn(order) && ticketCountOf(order));
  // Amounts in different currencies can't be added up, so each currency gets its own entry;
  // without orders `sales` is an empty list.
  const currencies = groupBy(orders, ({ currency }) => currency);
  return {
    tracking_link: { id: Number(link.id), name: link.name },
    clicks: visitsOf(world, eventId).filter(isOwn).length,
    sales: [...currencies].map(([currency, own]) => ({
      currency,
      orders: own.length,
      gross_total: Number(toDecimal(sum(own.flatMap(itemsOf), grossOf), currency)),
    })),
  };
}

export function addTrackingLinkRoutes(api: Api): void {
  const { app, world } = api;
  const promoterOf = ({ promoterId }: TrackingLinkRow) => linkOwner(world, promoterId ?? undefined);

  addResource(api, {
    path: "events/:eventId/tracking-links",
    table: trackingLinks,
    may: "event.manage",
    only: ["list", "create", "remove"],
    fields: { name: "", promoterId: null },
    // A null promoter is allowed and makes a link that credits nobody; any other value must lead
    // to a known promoter. A name of spaces alone counts as empty.
    check: (row) => ({
      name: !row.name.trim() && "Enter a name",
      promoterId: row.promoterId !== null && !promoterOf(row) && "There is no such promoter",
    }),
    one: (trackingLink) => ({ trackingLink }),
    show(row, { origin }) {
      const event = world.events.find(row.eventId)!;
      // The list shows a single revenue figure, in the event's main currency, whereas
      // `trackingLinkResults` has one for each currency.
      const [currency, promoter] = [mainCurrencyOf(event), promoterOf(row)];
      const isOwn = creditedTo(row.id);
      const orders = salesOf(world, event.id).orders.filter((order) => isOwn(order) && ticketCountOf(order));
      return {
        ...row,
        promoterName: promoter ? nameOf(promoter) : null,
        url: `${origin}${PUBLIC_PATH}/${row.id}`,
        redirectUrl: origin + shopPathOf(event),
        clicks: visitsOf(world, event.id).filter(isOwn).length,
        orders: orders.length,
        revenue: toDecimal(totalsOf(orders, currency).revenue, currency),
        currency,
      };
    },
  });

  app.get(`${PUBLIC_PATH}/:id`, (c) => {
    const link = trackingLinks(world).find(c.req.param("id"));
    const event = world.events.find(link?.eventId);
    if (!link || !event) return c.html(outsidePage("Shop", html`<p class="card">There is no such link.</p>`), 404);
    const tags = { utm_source: "tracking-link", utm_medium: "link", utm_campaign: slugOf(link.name) };
    // `link` is what `credit` looks for at the checkout; the `utm_` tags play no part in crediting
    // the order.
    return c.redirect(shopPathOf(event, { link: link.id, ...tags }));
  });

  joinCheckout(world, {
    credit({ event, params }) {
      const link = trackingLinks(world).find(params.link);
      // A link credits only orders for its own event. An unknown id ends here too, as its
      // `eventId` is undefined.
      if (link?.eventId !== event.id) return undefined;
      // Spreading null adds nothing, so an order through a link without a promoter gets no
      // `promoterId` at all. Number ids become strings.
      return { trackingLinkId: link.id, ...(link.promoterId && { promoterId: String(link.promoterId) }) };
    },
  });
}
