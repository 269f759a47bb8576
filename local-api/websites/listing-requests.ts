import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";

/** A website's request to list the events of the brand `brandId`. */
interface ListingRow {
  id: string;
  brandId: string;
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
  ];
});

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
      if (listing.status !== before)
        throw new Refusal(409, "This request has been answered already.", { code: "already_decided" });
      const reason = typeof sent.reason === "string" ? sent.reason : "";
      return { status, reason, decidedAt: toApiTime(world.now()), decidedBy: nameOf(user) };
    });
}
