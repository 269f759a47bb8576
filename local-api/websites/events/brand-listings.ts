/*
 * Lets a website ask other brands whether it may list their events, and follow or withdraw those
 * requests. A request starts as "pending"; while it is pending or "active" the same brand can't be
 * asked again, and after "declined" there is a wait. Only an active request opens the brand's
 * upcoming events. Requests are read through ofSite, so a site sees its own and no others.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { brandFor, userFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import { brandListings, removeListedEvents, type ListingRow } from "../listing-requests.ts";
import { sites } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { toSiteEvent, upcomingOf } from "./site-events.ts";

const WAIT_DAYS = 7;

/** A website's own side of its requests to list events of other brands. */
export function addBrandListingRoutes({ app, world }: Api): void {
  const path = `/api/${SITE_PATH}/brand-listings`;
  const ofSite = (siteId: string) => brandListings(world).all((listing) => listing.siteId === siteId);
  // Adds the name of the brand that was asked, read afresh from the brands and not stored with the
  // request.
  const show = (listing: ListingRow) => {
    const { id, displayName: name } = world.brands.find(listing.brandId)!;
    return { ...listing, brand: { id, name } };
  };
  // Searches within the site's own requests, so the id of another site's request gives the same
  // 404 as an unknown one.
  function listingAt({ siteId = "", id = "" }: Record<string, string>): ListingRow {
    const listing = ofSite(siteId).find((each) => each.id === id);
    if (!listing) throw new Refusal(404, "This request doesn't exist any more");
    return listing;
  }

  app.get(path, (c) => {
    brandFor(c, "brand.manage");
    return c.json({ data: ofSite(c.req.param("siteId")).toReversed().map(show) });
  });

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    const sent = await readAttributes<{ event_url?: string; brand_id?: number; note?: string }>(c);
    // Takes the last part of the path that isn't empty: "/event/lantern-night/?from=mail" gives
    // "lantern-night". Query and fragment go first, since they may contain slashes.
    const slug = sent.event_url?.split(/[?#]/)[0]!.split("/").findLast(Boolean);
    const [event] = slug ? world.events.all((each) => each.slug === slug) : [];
    // The owner of the event that was found goes before a brand_id that was sent along.
    const asked = world.brands.find(event?.ownerId ?? sent.brand_id);
    // Errors are put on the field that the caller filled in, the address or the brand.
    const field = sent.event_url === undefined ? "brand_id" : "event_url";
    // Brands directly below the site's brand count as its own.
    const isOwn = asked?.id === brand.id || asked?.parentId === brand.id;
    // Has to come before the code below, which relies on asked being there.
    refuseFields({ [field]: !asked ? "There is no event at this address" : isOwn && "These events are your own" });

    // Only the latest request to this brand counts, so an older refusal no longer matters once a
    // newer request exists.
    const last = ofSite(site.id).findLast((each) => each.brandId === asked!.id);
    const isOpen = last?.status === "pending" || last?.status === "active";
    // The wait runs from the moment of the answer: declined on a Monday at noon, the brand can be
    // asked again from noon the next Monday. In other cases 0 lies in the past and blocks nothing.
    const waitsUntil = last?.status === "declined" ? Date.parse(last.decidedAt!) + WAIT_DAYS * DAY : 0;
    refuseFields({
      [field]: isOpen
        ? "You have asked this brand already"
        : waitsUntil > world.now().getTime() && `You can ask this brand again ${WAIT_DAYS} days after its answer`,
    });
    const listing = brandListings(world).create({
      brandId: asked!.id,
      siteId: site.id,
      status: "pending",
      requestingBrand: { name: brand.displayName },
      site: { name: site.name },
      note: sent.note ?? "",
      createdAt: toApiTime(world.now()),
    });
    return c.json({ data: show(listing) }, 201);
  });

  app.post(`${path}/:id/withdraw`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const listing = listingAt(c.req.param());
    const { status } = await readAttributes<{ status?: string }>(c);
    // The caller sends the status it last saw. If the brand has answered since, the two differ and
    // nothing is withdrawn, so nobody cancels an agreement they haven't seen.
    if (status !== listing.status) throw new Refusal(409, "The brand has answered meanwhile", { code: "answered" });
    removeListedEvents(world, listing);
    const decidedBy = nameOf(userFor(c, "brand.manage", brand.id));
    // A cancelled request is neither open nor declined, so the site can ask the same brand again
    // without a wait.
    Object.assign(listing, { status: "cancelled", reason: "", decidedAt: toApiTime(world.now()), decidedBy });
    return c.json({ data: show(listing) });
  });

  app.get(`${path}/:id/events`, (c) => {
    brandFor(c, "brand.manage");
    const listing = listingAt(c.req.param());
    // Pending, declined and cancelled requests all stop here; the events are open only while the
    // brand agrees.
    if (listing.status !== "active") throw new Refusal(403, "This brand hasn't agreed");
    return c.json({ data: upcomingOf(world, listing.brandId).map((event) => toSiteEvent(world, event)) });
  });
}
