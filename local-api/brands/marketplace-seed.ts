/*
 * Holds the marketplace's starting rows: vendors, the areas they serve, their deals and their
 * reviews. The last three point to a vendor through vendorId, and vendors 403 to 405 have none of
 * them. PROFILE_FIELDS does double duty, as the defaults that a new row is spread from and as the
 * source of the row's type. The dates of deals and reviews are reckoned from the world's start, so
 * they keep their distance from it.
 */
import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { toApiDay } from "../times.ts";

/** What a listing's editor may set, as it is before the first save. */
export const PROFILE_FIELDS = {
  display_name: "",
  headline: "",
  bio: "",
  avatar_url: "",
  cover_image_url: "",
  location_city: "",
  location_region: "",
  location_country: "",
  website_url: "",
  hire_contact_email: "",
  service_tags: [] as string[],
  genres: [] as string[],
  languages: [] as string[],
  notable_clients: [] as string[],
  min_lead_time_days: null as number | null,
  serves_remote: false,
  serves_worldwide: false,
  year_founded: null as number | null,
  team_size: null as string | null,
  response_time_hours: null as number | null,
  pricing_from: null as number | null,
  pricing_currency: "",
  pricing_unit: null as string | null,
  listing_status: "draft",
};

/**
 * Taken from PROFILE_FIELDS, so a field added there is in this type too. The casts there are
 * needed for it: a bare null or [] would give a type that no number or string fits. The names
 * added below are outside PROFILE_FIELDS, and marketplace.ts drops them from what an editor sends.
 */
export type VendorRow = typeof PROFILE_FIELDS & {
  id: string;
  /** The seeded vendors' brands are not in this world. */
  brand_id?: string;
  vendor_type: string;
  /**
   * 1 for a seeded row, 0 for a profile not yet saved, and one more at each save.
   */
  version: number;
  is_verified?: boolean;
  certifications?: string[];
};

/**
 * What more holds is spread last and overrides the defaults: 404 ends up with DE and EUR, and 405
 * is paused. The spread copies lists by reference, so rows without genres share one array; replace
 * a list, don't push to it.
 */
const vendor = (id: string, type: string, name: string, more: Partial<VendorRow>): VendorRow => ({
  ...PROFILE_FIELDS,
  id,
  vendor_type: type,
  display_name: name,
  version: 1,
  listing_status: "listed",
  location_country: "GB",
  pricing_currency: "GBP",
  languages: ["English"],
  ...more,
});

export const vendors = table<VendorRow>(() => [
  vendor("401", "av_production", "Brightside Sound & Light", {
    headline: "PA, lighting and crew for rooms of 200 to 5,000",
    bio: "We started with one van and two speakers. Today we run three touring rigs, with engineers who know most halls in the South West.",
    location_city: "Bristol",
    website_url: "https://brightside.example",
    hire_contact_email: "hire@brightside.example",
    service_tags: ["PA hire", "Lighting design", "Engineers"],
    genres: ["Folk", "Electronic", "Comedy"],
    notable_clients: ["Northlight Festivals"],
    certifications: ["Working at height", "Electrical safety"],
    min_lead_time_days: 7,
    response_time_hours: 4,
    year_founded: 2009,
    team_size: "medium",
    pricing_from: 850,
    pricing_unit: "per_day",
    is_verified: true,
  }),
  vendor("402", "catering", "Field Kitchen", {
    headline: "Crew meals and street food from local farms",
    location_city: "Kendal",
    service_tags: ["Crew catering", "Vegan menus"],
    pricing_from: 12.5,
    pricing_unit: "per_person",
  }),
  vendor("403", "security_staffing", "Steady Hands", {
    headline: "Door staff and stewards who keep a queue cheerful",
    location_city: "Cardiff",
    is_verified: true,
  }),
  vendor("404", "marketing_agency", "Plakat Studio", {
    headline: "Campaigns that sell the last 20% of tickets",
    location_city: "Berlin",
    location_country: "DE",
    serves_remote: true,
    pricing_from: 2000,
    pricing_currency: "EUR",
    pricing_unit: "per_project",
  }),
  vendor("405", "transport", "Night Owl Coaches", { listing_status: "paused" }),
]);

type OfVendor<Row> = Row & { id: string; vendorId: string };

export const serviceAreas = table<OfVendor<{ place_level: string; name: string; country_code: string }>>(() => [
  { id: "1", vendorId: "401", place_level: "state", name: "South West England", country_code: "GB" },
  { id: "2", vendorId: "401", place_level: "city", name: "Dublin", country_code: "IE" },
]);

/**
 * The first deal ends 60 days after the world's start. The second is a draft, so vendor 402 counts
 * as having no deals.
 */
export const deals = table<OfVendor<{ status: string; valid_until?: string; [more: string]: unknown }>>((world) => [
  {
    id: "1",
    vendorId: "401",
    status: "active",
    headline: "Midweek rigs",
    offer: "20% off",
    description: "For shows from Monday to Wednesday.",
    valid_until: toApiDay(world.startedAt.getTime() + 60 * DAY),
  },
  { id: "2", vendorId: "402", status: "draft", headline: "Free crew breakfast" },
]);

/**
 * Id and date follow from the place in the list: the first review is 20 days old at the start and
 * the third 60, so the newest stands first.
 */
export const reviews = table<OfVendor<{ rating: number; [more: string]: unknown }>>((world) =>
  [
    { vendorId: "401", rating: 5, title: "Ready an hour early", body: "The best sound we have had in the room." },
    {
      vendorId: "401",
      rating: 4,
      body: "The van came late.",
      response_body: "Sorry. We now set out the night before.",
    },
    { vendorId: "402", rating: 5, title: "The crew asked for them again" },
  ].map((review, index) => ({
    ...review,
    id: String(index + 1),
    created_at: new Date(world.startedAt.getTime() - (index + 1) * 20 * DAY).toISOString(),
  })),
);
