/*
 * Lists the routes for brands, teams, tours, webhooks, the marketplace and the partner's users.
 * Each entry ties a path to the right that it asks for, the translation catalogues of its screen
 * and a function that loads the page. The imports inside those functions are dynamic, so a
 * screen's code is fetched when its function is called, not with this list. Some entries add a
 * `sample` with the user, parameters or query that their screen needs.
 */
import type { AppRoute } from "@/kernel/frame/route";

/**
 * `catalogues` has to cover the namespaces of the page and of the parts that it renders. The
 * marketplace rows, for example, read from "marketplace", so each marketplace route names it.
 */
export const brandRoutes: AppRoute[] = [
  {
    path: "/brand/:id/team",
    right: "brand.manage",
    catalogues: ["brands", "events", "team", "promoterApplications", "promoterCommission"],
    // One module serves three routes, with a component each for brands, events and tours. A change
    // to `TeamPage` can therefore touch all three.
    page: async () => (await import("./team/TeamPage")).BrandTeam,
  },
  {
    path: "/event/:id/team",
    right: "event.manage",
    catalogues: ["brands", "events", "team", "promoterApplications", "promoterCommission"],
    page: async () => (await import("./team/TeamPage")).EventTeam,
  },
  {
    path: "/tour/:id/team",
    right: "tour.manage",
    catalogues: ["brands", "events", "team"],
    page: async () => (await import("./team/TeamPage")).TourTeam,
  },
  {
    path: "/tours",
    right: "signedIn",
    catalogues: ["events"],
    page: async () => (await import("./tours/ToursPage")).ToursPage,
  },
  {
    path: "/tours/new",
    right: "signedIn",
    catalogues: ["events", "auth"],
    page: async () => (await import("./tours/NewTourPage")).NewTourPage,
  },
  {
    path: "/tour/:id/details",
    right: "tour.manage",
    catalogues: ["brands", "events", "marketing", "team"],
    page: async () => (await import("./tours/TourDetails")).TourDetails,
  },
  {
    path: "/tour/:id/performance",
    right: "tour.performance",
    catalogues: ["events"],
    // Asks for `tour.performance`, unlike the team and details routes with their `tour.manage`, so
    // the two rights can be held apart.
    page: async () => (await import("./tours/TourPerformance")).TourPerformance,
  },

  {
    path: "/brands",
    right: "signedIn",
    catalogues: ["brands"],
    page: async () => (await import("./list/BrandsPage")).BrandsPage,
  },
  {
    path: "/brand/:id/details",
    right: "brand.manage",
    catalogues: ["brands", "events", "marketing", "websiteBuilder"],
    page: async () => (await import("./settings/BrandDetails")).BrandDetails,
  },
  {
    path: "/brand/:id/sub-brand",
    right: "brand.manage",
    catalogues: ["brands", "events"],
    page: async () => (await import("./settings/NewSubBrandPage")).NewSubBrandPage,
  },
  {
    path: "/brand/:id/notes",
    right: "brand.notes",
    catalogues: ["brands"],
    // The right is `brand.notes`, not `brand.manage`. The tests expect the API to refuse these
    // notes to `USERS.owner`, so a sample user without staff rights wouldn't do.
    page: async () => (await import("./notes/BrandSupportNotes")).BrandSupportNotes,
    sample: { as: "platformStaff" },
  },
  {
    path: "/users",
    right: "staff",
    catalogues: ["brands"],
    page: async () => (await import("./partner-users/PartnerUsersPage")).PartnerUsersPage,
    sample: { as: "platformStaff" },
  },
  {
    path: "/shopify/:type/redirect-url",
    right: "signedIn",
    catalogues: ["marketing"],
    // `:type` is a parameter of the path, so the sample has to fill it in: with "brand" the path
    // becomes `/shopify/brand/redirect-url`.
    page: async () => (await import("./shopify/ShopifyRedirectPage")).ShopifyRedirectPage,
    sample: { params: { type: "brand" }, unlinked: true },
  },
  ...(
    [
      ["brand", "brand.manage"],
      ["event", "event.manage"],
      ["tour", "tour.manage"],
    ] as const
  ).map(([scope, right]) => ({
    path: `/${scope}/:id/webhooks`,
    right,
    catalogues: ["webhooks"],
    // Three routes come from one pattern: "event" gives `/event/:id/webhooks` with the right
    // `event.manage`. All three load the same component, and nothing here tells it which scope it
    // is in. `as const` keeps each right a literal type instead of a plain string.
    page: async () => (await import("./webhooks/WebhooksPage")).WebhooksPage,
  })),
  {
    path: "/brand/:id/guidelines",
    right: "brand.manage",
    catalogues: ["brandGuidelines"],
    page: async () => (await import("./guidelines/BrandGuidelinesPage")).BrandGuidelinesPage,
  },
  {
    path: "/brand/:id/venues",
    right: "brand.manage",
    catalogues: ["venuePages"],
    page: async () => (await import("./venues/VenuesPage")).VenuesPage,
  },
  {
    path: "/brand/:id/venues/:venueId",
    right: "brand.manage",
    catalogues: ["venuePages"],
    // The path names both the brand and the venue, but the right asked for is the brand's; there
    // is none for a single venue here.
    page: async () => (await import("./venues/VenuePageScreen")).VenuePageScreen,
    sample: { params: { venueId: "301" } },
  },
  {
    path: "/marketplace",
    right: "signedIn",
    catalogues: ["marketplace"],
    page: async () => (await import("./marketplace/MarketplacePage")).MarketplacePage,
  },
  {
    path: "/marketplace/vendors/:vendorId",
    right: "signedIn",
    catalogues: ["marketplace"],
    // The sample has to be a vendor that can be shown. A paused one, such as 405 in the tests,
    // only gives "Vendor not available".
    page: async () => (await import("./marketplace/VendorListingPage")).VendorListingPage,
    sample: { params: { vendorId: "401" } },
  },
  {
    // The page itself sends home whoever isn't staff.
    path: "/marketplace/manage",
    right: "signedIn",
    catalogues: ["marketplace"],
    // The brand and the vendor type are read from the query, not from the path, so the sample
    // supplies them as a suffix. Picking another type on the page changes `type` in the address.
    page: async () => (await import("./marketplace/MarketplaceManagePage")).MarketplaceManagePage,
    sample: { as: "platformStaff", suffix: "?brand=10&type=catering", unlinked: true },
  },
];
