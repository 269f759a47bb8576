/*
 * Describes the marketplace's records, the queries that load them and the body that saves a
 * profile. `ProfileValues` is the base: the editor's profile, the directory's vendor and the full
 * listing all spread its fields, so a field added there reaches all of them and the type of the
 * save body. Queries read answers through these records, and `toVendorProfileBody` goes the other
 * way, back to snake case. `version` is one of the shared fields, so a save can tell the server
 * which state it was based on.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isNotFoundError } from "@/kernel/api/http-errors";
import { contentOf, flag, id, list, moment, number, oneOf, optional, parse } from "@/kernel/api/record";
import { readAnswer, record, text, toSnakeCase, version, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";

/**
 * A type is also a segment of the profile's path, as in `brands/11/vendor-profiles/catering`, so
 * renaming one here changes what is requested.
 */
export const VENDOR_TYPES = [
  "collective",
  "equipment_hire",
  "marketing_agency",
  "stage_building",
  "security_staffing",
  "catering",
  "av_production",
  "transport",
  "other",
] as const;
export const TEAM_SIZES = ["solo", "small", "medium", "large", "enterprise"] as const;
/**
 * The values double as translation keys under `pricingUnit`, so a new unit needs a text there as
 * well.
 */
export const PRICING_UNITS = ["per_event", "per_day", "per_hour", "per_person", "per_project"] as const;
export const LISTING_STATUSES = ["draft", "listed", "paused"] as const;
export const PLACE_LEVELS = ["suburb", "city", "state", "country", "continent", "economic_area"] as const;

/** What the editor may change. */
export const ProfileValues = record({
  displayName: text,
  headline: text,
  bio: text,
  avatarUrl: text,
  coverImageUrl: text,
  locationCity: text,
  locationRegion: text,
  locationCountry: text,
  websiteUrl: text,
  hireContactEmail: text,
  serviceTags: list(text),
  genres: list(text),
  languages: list(text),
  notableClients: list(text),
  minLeadTimeDays: optional(number),
  servesRemote: flag,
  servesWorldwide: flag,
  yearFounded: optional(number),
  teamSize: oneOf("", ...TEAM_SIZES),
  responseTimeHours: optional(number),
  /** In whole units of its currency. */
  pricingFrom: optional(number),
  pricingCurrency: text,
  pricingUnit: oneOf("", ...PRICING_UNITS),
  listingStatus: oneOf(...LISTING_STATUSES),
  version,
});

const ServiceArea = record({ id, placeLevel: oneOf("country", ...PLACE_LEVELS), name: text, countryCode: text });
/**
 * Neither a deal nor a review has an id here, so code that lists them has to take its React keys
 * from something else.
 */
const Deal = record({
  headline: text,
  offer: text,
  description: text,
  validFrom: moment,
  validUntil: moment,
  status: oneOf("draft", "active", "paused"),
});
const Review = record({ rating: number, createdAt: moment, title: text, body: text, responseBody: text });

/** Its id is empty until it is first saved. */
export const VendorProfile = record({ ...ProfileValues.fields, id: text, deals: list(Deal), reviews: list(Review) });

/**
 * What the directory knows of each vendor. `rating` is optional, so that a vendor without one can
 * be told from a vendor rated 0.
 */
const Vendor = record({
  ...ProfileValues.fields,
  id,
  vendorType: oneOf("other", ...VENDOR_TYPES),
  isVerified: flag,
  hasDeals: flag,
  rating: optional(number),
  reviewCount: number,
});

/**
 * Everything for a vendor's own page in one answer, service areas included. The editor's profile
 * has no such field and gets its areas through `serviceAreasQuery`.
 */
const Listing = record({
  ...Vendor.fields,
  certifications: list(text),
  portfolio: list(record({ imageUrl: text, title: text })),
  serviceAreas: list(ServiceArea),
  deals: list(Deal),
  reviews: list(Review),
});

/**
 * `ProfileValues` names both the record and its type, so one import gives both. Of the records
 * behind the types below, none is exported itself; other modules get their data through the
 * queries.
 */
export type ProfileValues = Infer<typeof ProfileValues>;
export type ServiceArea = Infer<typeof ServiceArea>;
export type Deal = Infer<typeof Deal>;
export type Review = Infer<typeof Review>;
export type Vendor = Infer<typeof Vendor>;
export type Listing = Infer<typeof Listing>;

export const VENDORS_PATH = "marketplace/vendors";
/**
 * `profileQuery` uses this path for the request and for the cache key alike, so the two can't
 * drift apart.
 */
export const profilePath = (brandId: string, vendorType: string) => `brands/${brandId}/vendor-profiles/${vendorType}`;
export const serviceAreasPath = (profileId: string) => `${VENDORS_PATH}/${profileId}/service-areas`;

/**
 * `names` maps the short filter names to the API's parameters: `deals` goes out as `has_deals`.
 */
export const vendorsQuery = pagedQuery({
  path: VENDORS_PATH,
  of: Vendor,
  names: { type: "vendor_type", verified: "is_verified", deals: "has_deals", remote: "serves_remote" },
});
/**
 * The id is encoded so that a slash or question mark in it stays part of this one segment and
 * can't change the path that is requested.
 */
export const listingQuery = (vendorId: string) =>
  recordQuery({ path: `${VENDORS_PATH}/${encodeURIComponent(vendorId)}`, of: Listing });
/** Empty where the brand has no profile of this type yet. */
export const profileQuery = (brandId: string, vendorType: string) =>
  queryOptions({
    queryKey: keyOfPath(profilePath(brandId, vendorType)),
    async queryFn({ signal }) {
      const answer = await apiClient.get(profilePath(brandId, vendorType), { signal }).catch((failure: unknown) => {
        // Any other failure has to go on to the caller. Swallowed here, a server error would show
        // an empty form over a profile that does exist.
        if (!isNotFoundError(failure)) throw failure;
        return { data: null };
      });
      // A 404 was turned into null data above, so it ends up here together with a success that has
      // no content. Parsing `{}` gives both the shape of a full profile, and the form needs no
      // separate case for a new one.
      return contentOf(answer.data) ? readAnswer(VendorProfile, answer) : parse(VendorProfile, {});
    },
  });
/**
 * Needs the id of a saved profile. With the empty id of a new one, the path would read
 * `marketplace/vendors//service-areas`.
 */
export const serviceAreasQuery = (profileId: string) =>
  listQuery({ path: serviceAreasPath(profileId), of: ServiceArea });

/** Only the fields given are sent. The server clears a choice by null. */
export const toVendorProfileBody = (values: Partial<ProfileValues>) =>
  toSnakeCase({
    ...values,
    ...(values.teamSize === "" && { teamSize: null }),
    ...(values.pricingUnit === "" && { pricingUnit: null }),
  });
