/*
 * Holds the requests of other websites to list a brand's events, and lets the brand answer them. A
 * table of decisions names the status each one needs and the status it leads to, and every
 * decision becomes an action on the listed resource. Revoking also takes the brand's events off
 * the website, for which the chosen events are searched by site and by owner.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { chosenEvents } from "./records.ts";

/** A website's request to list the events of the brand `brandId`. */
export interface ListingRow {
  /**
   * Identifies the request. `brandId` is the brand that is asked, while `requestingBrand` is the
   * one that asks.
   */
  id: string;
  brandId: string;
  /** The website, where its brand is edited here too. */
  siteId?: string;
  status: "pending" | "active" | "declined" | "revoked" | "cancelled";
  requestingBrand: { name: string };
  site: { name: string };
  note: string;
  createdAt: string;
  reason?: string;
  decidedAt?: string;
  decidedBy?: string;
}

export const brandListings = table<ListingRow>((world) => {
  // Counted back from the world's start, so the sample requests have the same age in every run.
  const daysAgo = (days: number) => toApiTime(world.startedAt.getTime() - days * DAY);
  return [
    {
      id: "1",
      brandId: "10",
      status: "active",
      requestingBrand: { name: "Northlight Festivals" },
      site: { name: "Northlight" },
      note: "",
      createdAt: daysAgo(40),
      decidedAt: daysAgo(39),
      decidedBy: "Mara Lindqvist",
    },
    {
      id: "2",
      brandId: "10",
      status: "pending",
      requestingBrand: { name: "Harbour Radio" },
      site: { name: "What's on in Bristol" },
      note: "We'd like to show your gigs in our weekly guide.",
      createdAt: daysAgo(2),
    },
    {
      id: "3",
      brandId: "11",
      siteId: "1",
      status: "active",
      requestingBrand: { name: "Lantern Hall" },
      site: { name: "Lantern Hall" },
      note: "Your festival ends at our door.",
      createdAt: daysAgo(20),
      decidedAt: daysAgo(18),
      decidedBy: "Mara Lindqvist",
    },
  ];
});

/** The events of a listing that ends leave the website at once. */
export function removeListedEvents(world: World, listing: ListingRow): void {
  // Both conditions are needed: the site may also show its own events or those of further brands.
  // A listing without a `siteId` removes nothing.
  for (const { id, siteId, shop_product_id: eventId } of chosenEvents(world).all())
    if (siteId === listing.siteId && world.events.find(eventId)?.ownerId === listing.brandId)
      chosenEvents(world).remove(id);
}

/**
 * The action's name, the status it requires and the status it sets.
 */
const DECISIONS = [
  ["approve", "pending", "active"],
  ["decline", "pending", "declined"],
  ["revoke", "active", "revoked"],
] as const;

export function addListingRequestRoutes(api: Api): void {
  const path = "brands/:brandId/listing-requests";
  const requests = addResource(api, { path, table: brandListings, may: "brand.manage", only: ["list"] });
  for (const [decision, before, status] of DECISIONS)
    requests.addAction(decision, (listing, { user, sent, world }) => {
      // Approving twice is refused, since the first time made the request "active". So is revoking
      // one that is still "pending".
      if (listing.status !== before)
        throw new Refusal(409, "This request has been answered already.", { code: "already_decided" });
      // The other decisions start from "pending", where no listing is in force yet.
      if (decision === "revoke") removeListedEvents(world, listing);
      // The reason is optional, and anything but text counts as none.
      const reason = typeof sent.reason === "string" ? sent.reason : "";
      return { status, reason, decidedAt: toApiTime(world.now()), decidedBy: nameOf(user) };
    });
}
