import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { isOnSale } from "../../outside/shop.ts";
import { pageOf, paged } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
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

export function addSiteEventRoutes({ app, world }: Api): void {
  const path = `/api/${SITE_PATH}/events`;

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
    return c.json(paged.cursor(pageOf(rows, c.req.query())));
  });

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { shop_product_id: eventId } = await readAttributes<{ shop_product_id?: number }>(c);
    const event = world.events.find(eventId);
    if (event?.ownerId !== brand.id) throw new Refusal(404, "This event doesn't exist");
    const siteId = c.req.param("siteId");
    const rows = ofSite(chosenEvents, world, siteId);
    const row =
      rows.find(({ shop_product_id }) => shop_product_id === event.id) ??
      chosenEvents(world).create(chosen("", siteId, event.id, rows.length));
    return c.json({ data: toSiteEvent(world, event, row, row.sort_order) }, 201);
  });
}
