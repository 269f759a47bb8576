import type { AppRoute } from "@/kernel/frame/route";

export const marketingRoutes: AppRoute[] = [
  {
    path: "/event/:id/promotions",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./promotions/PromotionsPage")).PromotionsPage,
  },
  {
    path: "/promo-code-sales",
    for: "everyone",
    catalogues: ["marketing", "events"],
    page: async () => (await import("./promotions/PromoCodeSalesPage")).PromoCodeSalesPage,
    sample: { suffix: "?token=winter-newsletter", as: "visitor", unlinked: true },
  },
  {
    path: "/event/:id/tracking-links",
    right: "event.trackingLinks",
    catalogues: ["events"],
    page: async () => (await import("./tracking-links/TrackingLinksPage")).TrackingLinksPage,
  },
  {
    path: "/event/:id/pre-registration",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./pre-registration/PreRegistrationPage")).PreRegistrationPage,
  },
  {
    path: "/event/:id/rewards",
    right: "event.rewards",
    catalogues: ["prizes"],
    page: async () => (await import("./rewards/EventRewards")).EventRewards,
  },
  {
    path: "/event/:id/influencers",
    right: "event.manage",
    catalogues: ["marketing", "prizes", "events", "analytics"],
    page: async () => (await import("./rewards/influencers/InfluencersPage")).InfluencersPage,
  },
  {
    path: "/brand/:id/rewards",
    right: "brand.rewards",
    catalogues: ["prizes"],
    page: async () => (await import("./rewards/BrandRewards")).BrandRewards,
  },
  // The page says itself why it is closed to somebody.
  {
    path: "/brand/:id/winners",
    right: "brand.view",
    catalogues: ["prizes"],
    page: async () => (await import("./rewards/BrandWinners")).BrandWinners,
  },
];
