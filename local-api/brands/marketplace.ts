/*
 * Serves the vendor marketplace from two sides: signed-in users search and open listed vendors,
 * and staff edit the profiles that brands offer there. Ratings and deal marks are worked out from
 * the reviews and deals at each request and aren't stored. A profile is made on its first save,
 * and its version keeps later saves from overwriting one another.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { addResource } from "../resource.ts";
import { brandFor, userFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { toApiDay } from "../times.ts";
import { deals, PROFILE_FIELDS, reviews, serviceAreas, vendors, type VendorRow } from "./marketplace-seed.ts";

export function addMarketplaceRoutes(api: Api): void {
  const { app, world } = api;
  const of = (id: string) => (row: { vendorId: string }) => row.vendorId === id;
  // Days are compared as text. A deal is still current on its last day, and one without a last day
  // gets "9999", which sorts after the others.
  const isCurrent = ({ status, valid_until = "9999" }: { status: string; valid_until?: string }) =>
    status === "active" && valid_until >= toApiDay(world.now());

  // Vendor 401 is seeded with ratings 5 and 4, which gives 9 / 2 = 4.5. With no reviews the rating
  // is null, as 0 / 0 would be NaN.
  function show(row: VendorRow) {
    const given = reviews(world).all(of(row.id));
    return {
      ...row,
      rating: given.length ? sum(given, ({ rating }) => rating) / given.length : null,
      review_count: given.length,
      has_deals: deals(world).all(of(row.id)).some(isCurrent),
    };
  }

  const worksIn = (row: VendorRow, country: string) =>
    row.serves_worldwide ||
    [{ country_code: row.location_country }, ...serviceAreas(world).all(of(row.id))].some(
      ({ country_code }) => country_code.toUpperCase() === country.toUpperCase(),
    );

  app.get("/api/marketplace/vendors", (c) => {
    userFor(c, "signedIn");
    const query = c.req.query();
    const listed = vendors(world).all(({ listing_status }) => listing_status === "listed");
    // The filters follow show because has_deals exists only in its result.
    const found = searchIn(listed, query, (row) => [
      row.display_name,
      row.headline,
      row.location_city,
      ...row.service_tags,
    ])
      .map(show)
      .filter((row) => !query.vendor_type || row.vendor_type === query.vendor_type)
      .filter((row) => !query.country || worksIn(row, query.country))
      .filter((row) =>
        (["is_verified", "has_deals", "serves_remote"] as const).every((mark) => !query[mark] || row[mark]),
      );
    return c.json(paged.meta(pageOf(found, query)));
  });

  app.get("/api/marketplace/vendors/:id", (c) => {
    userFor(c, "signedIn");
    const row = vendors(world).find(c.req.param("id"));
    // An unknown id and a paused or draft vendor get the same answer.
    if (row?.listing_status !== "listed") throw new Refusal(404, "This vendor isn't listed");
    // Visitors see current deals alone, while toProfile also gives drafts and ended ones.
    const parts = {
      service_areas: serviceAreas(world).all(of(row.id)),
      deals: deals(world).all(of(row.id)).filter(isCurrent),
      reviews: reviews(world).all(of(row.id)),
    };
    return c.json({ data: { ...show(row), ...parts } });
  });

  /** A profile that hasn't been saved yet has no id. */
  function profileFor(c: Context): VendorRow {
    userFor(c, "staff");
    const brand = brandFor(c, "brand.view");
    const vendor_type = c.req.param("type") ?? "";
    const [row] = vendors(world).all((each) => each.brand_id === brand.id && each.vendor_type === vendor_type);
    const known = { display_name: brand.displayName, pricing_currency: brand.currency };
    // Not stored yet: the empty id sends the save to create, and version 0 is what the first save
    // must send.
    return row ?? { ...PROFILE_FIELDS, ...known, id: "", brand_id: brand.id, vendor_type, version: 0 };
  }
  const toProfile = (row: VendorRow) => ({
    data: { ...row, deals: deals(world).all(of(row.id)), reviews: reviews(world).all(of(row.id)) },
  });

  app.get("/api/brands/:id/vendor-profiles/:type", (c) => c.json(toProfile(profileFor(c))));

  app.put("/api/brands/:id/vendor-profiles/:type", async (c) => {
    // Awaited before the row is fetched. With no await from there to the save, no other request
    // can come between the version check and the write.
    const sent = await readAttributes(c);
    const row = profileFor(c);
    // If two people open version 3, the first save makes it 4, and the second, still sending 3, is
    // refused and given the present profile.
    if (sent.version !== row.version) throw new Refusal(409, "Somebody else has changed this", toProfile(row));
    const values = Object.fromEntries(Object.entries(sent).filter(([name]) => name in PROFILE_FIELDS));
    const saved = { ...row, ...values, version: row.version + 1 };
    // A draft may go without a name; a listing may not.
    refuseFields({ display_name: saved.listing_status === "listed" && !saved.display_name.trim() && "Required" });
    return c.json(toProfile(row.id ? vendors(world).add(saved) : vendors(world).create(saved)));
  });

  addResource(api, {
    path: "marketplace/vendors/:vendorId/service-areas",
    table: serviceAreas,
    may: "staff",
    only: ["list", "create", "remove"],
    fields: { place_level: "country", name: "", country_code: "" },
    check: ({ name }) => ({ name: !name && "Required" }),
    arrange: (rows) => rows,
  });
}
