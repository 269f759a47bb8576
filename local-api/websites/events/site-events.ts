/*
 * Works out which events a website lists, turns them into the answer that the site shows, and adds
 * the routes with which a brand attaches, removes and sorts chosen events. A list starts as pairs
 * of an event and, where somebody chose it, its row; show() then turns the pairs into answers by
 * their places. Unless its settings say "selected", a site follows its brand's upcoming events by
 * date, otherwise the chosen rows. Two tables remember, for a site, which events it knows and the
 * version of its order, which putInOrder() raises so that people who sort at the same time notice
 * each other.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { announcedVenueOf } from "../../events/event-day.ts";
import { clockAt } from "../../events/event-rules.ts";
import { isOnSale, typesOnOffer } from "../../outside/shop.ts";
import { pageOf, paged } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { feeOf } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown, isPublic } from "../../tickets/inventory.ts";
import { isSoldOut, typesForEverybody } from "../../tickets/on-offer.ts";
import type { EventRow, World } from "../../world.ts";
import { brandListings } from "../listing-requests.ts";
import { chosen, chosenEvents, ofSite, sites, type ChosenEventRow, type SiteRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

/** "communityEvent" is a "Community event". */
const nameType = (type = ""): string =>
  type.charAt(0).toUpperCase() + type.slice(1).replaceAll(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

/** An event as a website lists it today. */
export function toSiteEvent(world: World, event: EventRow, row?: ChosenEventRow, place = 0) {
  const types = typesForEverybody(world, event);
  const left = types.filter((type) => !isSoldOut(world, type));
  // Both lists leave out what is sold out: left is what still has tickets, onOffer the part of it
  // that can be bought now.
  const onOffer = typesOnOffer(world, event).filter((type) => left.includes(type));
  // An earlier release may have tickets left that nobody can buy any more.
  const prices = (onOffer.length ? onOffer : left).map(({ faceValue }) => faceValue + feeOf(event, faceValue));
  // A carer's free ticket isn't what the others start from.
  const paid = prices.filter((price) => price > 0);
  const venue = announcedVenueOf(world, event);
  // The times are compared as text. An event without an end counts as past, because an empty text
  // sorts before any other.
  const isPast = (event.endDate ?? "") < clockAt(event, world.now());
  // Tickets that are left but not on offer close the event. With nothing left this part doesn't
  // apply, so that an event on sale can say "sold_out" further down.
  const isClosed = !isOnSale(world, event) || (left.length > 0 && !onOffer.length);
  // With prices of 0, 25 and 40, price_from is 25; with nothing but 0, it is 0. It is null when
  // nothing is left, as Math.min() without values gives Infinity. The availability takes the first
  // case that holds, so a past event says "past" even with tickets left.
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
      venue_name: venue.displayName ?? "",
      city: venue.city ?? "",
      starts_at: event.startDate,
      timezone: event.timezone,
      category: nameType(Object.keys(event.eventType ?? {})[0]),
      price_from: left.length ? Math.min(...(paid.length ? paid : prices)) : null,
      currency: event.currency?.currency,
      availability: isPast ? "past" : isClosed ? "not_on_sale" : left.length ? "on_sale" : "sold_out",
      image_url: event.imageURL,
    },
  };
}

/** Neither a cancelled event is listed, nor one whose day nobody knows. */
const isListed = (event: EventRow) => event.status === "published" && !isCancelled(event) && !isDayUnknown(event);

/**
 * An event without an end is never upcoming, which fits toSiteEvent(), where it is past.
 */
const isUpcoming = (world: World, event: EventRow) =>
  isListed(event) && (event.endDate ?? "") > clockAt(event, world.now());
const byStart = (one: EventRow, other: EventRow) => (one.startDate ?? "").localeCompare(other.startDate ?? "");

/** Others are announced only where somebody chooses them for a website. */
export const upcomingOf = (world: World, brandId: string) =>
  world.events
    .all((event) => event.ownerId === brandId && isPublic(event) && isUpcoming(world, event))
    .toSorted(byStart);

/**
 * The row is there only if the event comes from a choice; without it, toSiteEvent() answers "auto"
 * and leaves the site's own title, image and other texts null.
 */
type Listed = [event: EventRow, row?: ChosenEventRow];

/**
 * A row whose event can't be found is left out here, but stays in the table.
 */
const chosenOf = (world: World, siteId: string) =>
  ofSite(chosenEvents, world, siteId).flatMap((row): Listed[] => {
    const event = world.events.find(row.shop_product_id);
    return event ? [[event, row]] : [];
  });

/** All upcoming public events of the site's brand, with those that were chosen from other brands. */
function automaticOf(world: World, site: SiteRow): Listed[] {
  const own = upcomingOf(world, site.brandId);
  // An upcoming event that is both the brand's own and chosen appears once, without its row. A
  // private event of the brand isn't in own, so it comes in here if it was chosen.
  const others = chosenOf(world, site.id).filter(([event]) => !own.includes(event) && isUpcoming(world, event));
  return [...own.map((event): Listed => [event]), ...others].toSorted(([one], [other]) => byStart(one, other));
}

const show = (world: World, events: Listed[]) =>
  events.map(([event, row], place) => toSiteEvent(world, event, row, place));

/**
 * Looks one level down: a brand's own events and those of its direct child brands count, but not
 * those of its parent.
 */
const isOfBrand = (world: World, brandId: string, { ownerId }: EventRow) =>
  ownerId === brandId || world.brands.find(ownerId)?.parentId === brandId;

/** What visitors see of the events that a site lists. Another brand's event leaves once that brand makes it private. */
export function eventsOf(world: World, site: SiteRow) {
  const isAutomatic = site.settings.events_source !== "selected";
  const events = isAutomatic ? automaticOf(world, site) : chosenOf(world, site.id);
  // The dates aren't checked here, so a chosen event stays after its end and shows as "past".
  // Filtering comes before show(), which keeps the places free of gaps.
  return show(
    world,
    events.filter(([event]) => isListed(event) && (!event.flagPrivate || isOfBrand(world, site.brandId, event))),
  );
}

/**
 * Callers get the set itself and add to it, and that is how it's remembered.
 */
const known = table<{ id: string; events: Set<string> }>();

/** The events that aren't new to a site: Orin has seen them before, or somebody has taken them off it. */
export const knownEventsOf = (world: World, siteId: string): Set<string> =>
  (known(world).find(siteId) ?? known(world).add({ id: siteId, events: new Set() })).events;

/** How often the order of a site's events has changed, under the site's id. */
const orders = table<{ id: string; version: number }>();

export function addSiteEventRoutes({ app, world }: Api): void {
  const path = `/api/${SITE_PATH}/events`;
  // A site's version starts at 1 when it's first asked for.
  const orderOf = (siteId: string) => orders(world).find(siteId) ?? orders(world).add({ id: siteId, version: 1 });

  /** A brand lists its own events, and those of brands that have agreed. */
  const mayList = (brandId: string, siteId: string, event: EventRow) =>
    isOfBrand(world, brandId, event) ||
    brandListings(world).all(
      (each) => each.siteId === siteId && each.brandId === event.ownerId && each.status === "active",
    ).length > 0;

  // Attaching the same event twice gives the row that is already there, so an event has no second
  // place in the list. The order's version stays as it is.
  function attach(siteId: string, event: EventRow) {
    const rows = ofSite(chosenEvents, world, siteId);
    const row =
      rows.find(({ shop_product_id }) => shop_product_id === event.id) ??
      chosenEvents(world).create({ ...chosen("", siteId, event.id, rows.length), brandId: event.ownerId });
    return toSiteEvent(world, event, row, row.sort_order);
  }
  // Expects all rows of the site in their new order, and numbers them 0, 1, 2 and so on.
  function putInOrder(siteId: string, rows: ChosenEventRow[]): void {
    for (const [place, row] of rows.entries()) row.sort_order = place;
    orderOf(siteId).version++;
  }

  app.get(`${path}/auto`, (c) => {
    brandFor(c, "brand.manage");
    const events = automaticOf(world, sites(world).find(c.req.param("siteId"))!);
    return c.json({ data: show(world, pageOf(events, c.req.query()).rows) });
  });

  app.get(path, (c) => {
    brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    // The whole list is shown before it's cut into pages, so sort_order counts on from page to
    // page. The version goes along for the caller to send back as expected_version.
    const { data } = paged.cursor(pageOf(show(world, chosenOf(world, site.id)), c.req.query()));
    return c.json({ data: { ...data, lock_version: orderOf(site.id).version } });
  });

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { shop_product_id: eventId } = await readAttributes<{ shop_product_id?: number }>(c);
    const event = world.events.find(eventId);
    // An event that the brand may not list gets the same answer as one that doesn't exist.
    if (!event || !mayList(brand.id, c.req.param("siteId"), event)) throw new Refusal(404, "This event doesn't exist");
    return c.json({ data: attach(c.req.param("siteId"), event) }, 201);
  });

  app.post(`${path}/from-link`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { url = "" } = await readAttributes<{ url?: string }>(c);
    // new URL() throws on text that isn't a link, hence the question first. A missing link is
    // refused below in the same way.
    const link = URL.canParse(url) ? new URL(url) : undefined;
    if (!link || !/^https?:$/.test(link.protocol)) throw new Refusal(422, "Enter the link to an event's tickets");
    // A slash at the end leaves an empty last part, which findLast() skips:
    // "/events/summer-night/" gives "summer-night".
    const slug = link.pathname.split("/").findLast(Boolean);
    const siteId = c.req.param("siteId");
    const event = world.events.all((each) => each.slug === slug && mayList(brand.id, siteId, each))[0];
    // A link that matches no event the brand may list isn't an error: it goes back as it is, and
    // nothing is stored.
    if (!event) return c.json({ data: { kind: "external", external_url: link.href } });
    return c.json({ data: { kind: "attached", event: attach(siteId, event) } });
  });

  app.delete(`${path}/:eventId`, (c) => {
    brandFor(c, "brand.manage");
    const { siteId, eventId } = c.req.param();
    const rows = ofSite(chosenEvents, world, siteId);
    for (const row of rows) if (row.shop_product_id === eventId) chosenEvents(world).remove(row.id);
    // This also keeps Orin from listing the event again by herself. Removing an event that isn't
    // chosen succeeds too.
    knownEventsOf(world, siteId).add(eventId);
    return c.body(null, 204);
  });

  app.put(`${path}/order`, async (c) => {
    brandFor(c, "brand.manage");
    const siteId = c.req.param("siteId");
    const sent = await readAttributes<{ order?: number[]; expected_version?: number }>(c);
    const rows = ofSite(chosenEvents, world, siteId);
    // A function, because it's needed in two states: as things are when the request is refused,
    // and with the new version after sorting.
    const list = () => ({
      items: show(world, chosenOf(world, siteId)),
      lock_version: orderOf(siteId).version,
    });
    const ids = (sent.order ?? []).map(String);
    // The ids have to name every row once. For rows 4, 7 and 9, [9, 4] is too short, and [9, 4, 4]
    // lacks 7. This also catches an event that was attached or removed meanwhile, which doesn't
    // raise the version.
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
    // The position counts in the list without the moved event: A to 2 in A, B, C, D gives B, C, A,
    // D. A position beyond the end puts it last, so the answer tells where it really went.
    const next = rows.filter((row) => row !== moved).toSpliced(position, 0, moved);
    putInOrder(siteId, next);
    return c.json({ data: { position: next.indexOf(moved) } });
  });
}
