import type { Api } from "../../api.ts";
import { joinCheckout, shopPathOf } from "../../outside/checkout.ts";
import { DAY, MINUTE } from "../../clock.ts";
import { isPaidUp, mainCurrencyOf, revenueOf, ticketCountOf, totalsOf } from "../../sales/figures.ts";
import { openSales, salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { fans, ordersOfFan } from "./fans.ts";
import { posts } from "./posts.ts";
import { bump } from "./revisions.ts";

/** What put a link before fans, such as "post:12", "workflow:3" or "campaign:5". */
export type LinkSource = `${"post" | "workflow" | "campaign"}:${string}`;

/** A link to an event's tickets, whose orders are credited to whatever carried it. */
interface LinkRow {
  id: string;
  eventId: string;
  source: LinkSource;
  /** Where it was sent to one fan alone. */
  fanId?: string;
  /** The token of the invitation that it carries. */
  invitation?: string;
  taps: number;
  tappedAt?: string;
}

/** The seeded orders that came from a network followed the latest post about their event there. */
function creditSeededOrders(world: World, links: LinkRow[], ofFlow: LinkRow): void {
  const shown = links.map((link) => {
    const { platform, published_at } = posts(world).find(link.source.slice("post:".length))!;
    return { link, platform, at: fromApiTime(published_at ?? "") };
  });
  for (const eventId of new Set(links.map((link) => link.eventId)))
    for (const order of openSales(world, eventId).orders) {
      if (order.traffic?.medium !== "social" || order.trackingLinkId || order.promoterId) continue;
      const seen = shown.find(
        ({ link, platform, at }) =>
          link.eventId === eventId &&
          platform === order.traffic?.source &&
          at < order.placedAt &&
          order.placedAt < at + 14 * DAY,
      );
      if (!seen) continue;
      // Some have asked under the post, and were sent the link.
      const link = eventId === ofFlow.eventId && Number(order.id) % 6 === 0 ? ofFlow : seen.link;
      order.socialLinkId = link.id;
      link.taps += 7;
    }
}

/** When the seeded campaign reached the fans, some of whom then bought. */
export const pastCampaignAt = (world: World): number => Number(world.startedAt) - 54 * DAY;

function linksOfPastCampaign(world: World): LinkRow[] {
  const at = pastCampaignAt(world);
  return fans(world)
    .all(({ platform }) => platform === "instagram")
    .map((fan) => {
      const link = { id: `c1f${fan.id}`, eventId: "101", source: "campaign:1" as const, fanId: fan.id };
      const order = ordersOfFan(world, fan).find(
        (each) =>
          each.eventId === link.eventId &&
          each.placedAt > at &&
          revenueOf(each) > 0 &&
          !(each.socialLinkId || each.trackingLinkId || each.promoterId),
      );
      if (order) order.socialLinkId = link.id;
      else if (Number(fan.id) % 5) return { ...link, taps: 0 };
      return { ...link, taps: 1, tappedAt: toApiTime((order?.placedAt ?? at + DAY) - 5 * MINUTE) };
    });
}

const links = table<LinkRow>((world) => {
  const ofPosts = posts(world)
    .all(({ event_id }) => event_id !== null)
    .map(({ id, event_id }): LinkRow => ({ id: `p${id}`, eventId: String(event_id), source: `post:${id}`, taps: 0 }));
  const ofFlow: LinkRow = { id: "w1", eventId: "101", source: "workflow:1", taps: 0 };
  creditSeededOrders(world, ofPosts, ofFlow);
  return [...ofPosts, ofFlow, ...linksOfPastCampaign(world)];
});

/** The link of this source to this event, and to this fan where one is named; made when it is first asked for. */
export function linkOf(world: World, source: LinkSource, eventId: string | number, fanId?: string): LinkRow {
  const own = { source, eventId: String(eventId), fanId };
  const [known] = links(world).all(
    (row) => row.source === source && row.eventId === own.eventId && row.fanId === fanId,
  );
  return known ?? links(world).create({ ...own, taps: 0 });
}

const PATH = "/_outside/s";

/** The address that fans are given. */
export const addressOf = (world: World, { id }: LinkRow): string => `${world.origin}${PATH}/${id}`;

export const linksOf = (world: World, source: LinkSource): LinkRow[] =>
  links(world).all((row) => row.source === source);

export const tapsOf = (world: World, source: LinkSource): number => sum(linksOf(world, source), ({ taps }) => taps);

export function ordersThrough(world: World, source: LinkSource): Order[] {
  const own = linksOf(world, source);
  const ids = new Set(own.map(({ id }) => id));
  const events = [...new Set(own.map(({ eventId }) => eventId))];
  return events
    .flatMap((eventId) => salesOf(world, eventId).orders)
    .filter(({ socialLinkId }) => socialLinkId && ids.has(socialLinkId));
}

/** The orders that still count, in the event's own currency. */
function soldBy(event: EventRow | undefined, all: Order[]) {
  const orders = all.filter((order) => ticketCountOf(order) && isPaidUp(order));
  const currency = event ? mainCurrencyOf(event) : "GBP";
  const { tickets, revenue } = totalsOf(orders, currency);
  const currency_exponent = event?.currency?.decimal_places ?? 2;
  return { tickets, orders: orders.length, revenue, currency, currency_exponent };
}

/** What fans have bought through a source's links, as a post, an automatic answer or a campaign reports it. */
export function salesThrough(world: World, source: LinkSource) {
  const [own] = linksOf(world, source);
  return soldBy(world.events.find(own?.eventId), ordersThrough(world, source));
}

/** What an event has sold through the links of all these sources. */
export function socialSalesOf(world: World, event: EventRow, isCounted: (source: LinkSource) => boolean = () => true) {
  const known = links(world);
  const isOwn = ({ socialLinkId }: Order) => !!socialLinkId && isCounted(known.find(socialLinkId)!.source);
  return soldBy(event, salesOf(world, event.id).orders.filter(isOwn));
}

/** Sales are credited to the network where the link was shown. */
function networkOf(world: World, { source, fanId }: LinkRow): string {
  const [kind, id] = source.split(":");
  const shownOn = kind === "post" ? posts(world).find(id) : fans(world).find(fanId);
  return shownOn?.platform ?? "social";
}

export function addSocialLinks({ app, world }: Api): void {
  app.get(`${PATH}/:id`, (c) => {
    const link = links(world).find(c.req.param("id"));
    const event = world.events.find(link?.eventId);
    if (!link || !event) return c.notFound();
    Object.assign(link, { taps: link.taps + 1, tappedAt: toApiTime(world.now()) });
    bump(world, event.ownerId, "activity");
    const traffic = { social: link.id, utm_source: networkOf(world, link), utm_medium: "social" };
    return c.redirect(shopPathOf(event, { ...traffic, ...(link.invitation && { invitation: link.invitation }) }));
  });
  joinCheckout(world, {
    credit: ({ event, params }) =>
      links(world).find(params.social)?.eventId === event.id ? { socialLinkId: params.social } : undefined,
  });
}
