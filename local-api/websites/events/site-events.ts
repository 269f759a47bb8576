import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { isOnSale } from "../../outside/shop.ts";
import { pageOf, paged } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { stockOf, ticketTypes } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import { chosen, chosenEvents, ofSite, sites, type ChosenEventRow, type SiteRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

/** "communityEvent" is a "Community event". */
const nameType = (type = ""): string =>
  type.charAt(0).toUpperCase() + type.slice(1).replaceAll(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

/** An event as a website lists it today. */
export function toSiteEvent(world: World, event: EventRow, row?: ChosenEventRow, place = 0) {
  const types = ticketTypes(world).all(
    ({ eventId, active, flagHidden }) => eventId === event.id && active && !flagHidden,
  );
  const left = types.filter((type) => stockOf(world, type) > 0);
  const now = world.now().toISOString().replace("T", " ");
  const isPast = (event.endDate ?? "") < now;
  return {
    shop_product_id: Number(event.id),
    source: row ? "selected" : "auto",
    sort_order: place,
    is_featured: row?.is_featured ?? place < 3,
    title: row?.title ?? null,
    subtitle: row?.subtitle ?? null,
    date: row?.date ?? null,
    image_url: row?.image_url ?? null,
    slug: row?.slug ?? null,
    event: {
      name: event.displayName,
      slug: event.slug,
      venue_name: event.venue?.displayName ?? "",
      city: event.venue?.city ?? "",
      starts_at: event.startDate,
      timezone: event.timezone,
      category: nameType(Object.keys(event.eventType ?? {})[0]),
      price_from: left.length ? Math.min(...left.map(({ faceValue }) => faceValue)) : null,
      currency: event.currency?.currency,
      availability: isPast ? "past" : !isOnSale(world, event) ? "not_on_sale" : left.length ? "on_sale" : "sold_out",
      image_url: event.imageURL,
    },
  };
}

const upcomingOf = (world: World, brandId: string) =>
  world.events
    .all(
      ({ ownerId, status, endDate }) =>
        ownerId === brandId && status === "published" && (endDate ?? "") > isoNow(world),
    )
    .toSorted((one, other) => (one.startDate ?? "").localeCompare(other.startDate ?? ""));
const isoNow = (world: World) => world.now().toISOString().replace("T", " ");

/** What a site lists: all upcoming public events of its brand, or those chosen for it. */
export function eventsOf(world: World, site: SiteRow) {
  if (site.settings.events_source !== "selected")
    return upcomingOf(world, site.brandId).map((event, place) => toSiteEvent(world, event, undefined, place));
  return ofSite(chosenEvents, world, site.id).flatMap((row, place) => {
    const event = world.events.find(row.shop_product_id);
    return event ? [toSiteEvent(world, event, row, place)] : [];
  });
}

/** How often the order of a site's events has changed, under the site's id. */
const orders = table<{ id: string; version: number }>();

export function addSiteEventRoutes({ app, world }: Api): void {
  const path = `/api/${SITE_PATH}/events`;
  const orderOf = (siteId: string) => orders(world).find(siteId) ?? orders(world).add({ id: siteId, version: 1 });

  function attach(siteId: string, event: EventRow) {
    const rows = ofSite(chosenEvents, world, siteId);
    const row =
      rows.find(({ shop_product_id }) => shop_product_id === event.id) ??
      chosenEvents(world).create({ ...chosen("", siteId, event.id, rows.length), brandId: event.ownerId });
    return toSiteEvent(world, event, row, row.sort_order);
  }
  function putInOrder(siteId: string, rows: ChosenEventRow[]): void {
    for (const [place, row] of rows.entries()) row.sort_order = place;
    orderOf(siteId).version++;
  }

  app.get(`${path}/auto`, (c) => {
    const brand = brandFor(c, "brand.manage");
    return c.json({
      data: upcomingOf(world, brand.id).map((event, place) => toSiteEvent(world, event, undefined, place)),
    });
  });

  app.get(path, (c) => {
    brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    const rows = eventsOf(world, { ...site, settings: { events_source: "selected" } });
    const { data } = paged.cursor(pageOf(rows, c.req.query()));
    return c.json({ data: { ...data, lock_version: orderOf(site.id).version } });
  });

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { shop_product_id: eventId } = await readAttributes<{ shop_product_id?: number }>(c);
    const event = world.events.find(eventId);
    if (event?.ownerId !== brand.id) throw new Refusal(404, "This event doesn't exist");
    return c.json({ data: attach(c.req.param("siteId"), event) }, 201);
  });

  app.post(`${path}/from-link`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { url = "" } = await readAttributes<{ url?: string }>(c);
    const link = URL.canParse(url) ? new URL(url) : undefined;
    if (!link || !/^https?:$/.test(link.protocol)) throw new Refusal(422, "Enter the link to an event's tickets");
    const slug = link.pathname.split("/").findLast(Boolean);
    const event = world.events.all((each) => each.ownerId === brand.id && each.slug === slug)[0];
    if (!event) return c.json({ data: { kind: "external", external_url: link.href } });
    return c.json({ data: { kind: "attached", event: attach(c.req.param("siteId"), event) } });
  });

  app.delete(`${path}/:eventId`, (c) => {
    brandFor(c, "brand.manage");
    const { siteId, eventId } = c.req.param();
    const rows = ofSite(chosenEvents, world, siteId);
    for (const row of rows) if (row.shop_product_id === eventId) chosenEvents(world).remove(row.id);
    return c.body(null, 204);
  });

  app.put(`${path}/order`, async (c) => {
    brandFor(c, "brand.manage");
    const siteId = c.req.param("siteId");
    const sent = await readAttributes<{ order?: number[]; expected_version?: number }>(c);
    const rows = ofSite(chosenEvents, world, siteId);
    const list = () => ({
      items: eventsOf(world, { ...sites(world).find(siteId)!, settings: { events_source: "selected" } }),
      lock_version: orderOf(siteId).version,
    });
    const ids = (sent.order ?? []).map(String);
    const isWhole = ids.length === rows.length && rows.every((row) => ids.includes(row.shop_product_id));
    if (!isWhole || (sent.expected_version ?? orderOf(siteId).version) !== orderOf(siteId).version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: list() });
    const placeOf = (row: ChosenEventRow) => ids.indexOf(row.shop_product_id);
    putInOrder(
      siteId,
      rows.toSorted((one, other) => placeOf(one) - placeOf(other)),
    );
    return c.json({ data: list() });
  });

  app.put(`${path}/:eventId/position`, async (c) => {
    brandFor(c, "brand.manage");
    const { siteId, eventId } = c.req.param();
    const { position = 0 } = await readAttributes<{ position?: number }>(c);
    const rows = ofSite(chosenEvents, world, siteId);
    const moved = rows.find((row) => row.shop_product_id === eventId);
    if (!moved) throw new Refusal(404, "This event isn't on the website any more");
    const next = rows.filter((row) => row !== moved).toSpliced(position, 0, moved);
    putInOrder(siteId, next);
    return c.json({ data: { position: next.indexOf(moved) } });
  });
}
