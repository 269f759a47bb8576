/*
 * Lists the marketing pages with their paths, the right or audience each one asks for, and the
 * text catalogues it uses. A page is given as an async loader, so its code is fetched when the
 * loader is called and not when this table is read. Pages of the ads console go through `adsPage`,
 * which wraps the loaded component in an access check. The collectives pages of events, brands and
 * tours are generated from one template at the end.
 */
import type { AppRoute } from "@/kernel/frame/route";

/** The ads console says itself why it is closed to somebody. */
const adsPage = (load: AppRoute["page"]) => async () => {
  // Both imports start together, so the check adds no second round of loading after the page. If
  // either import fails, the whole loader rejects.
  const [{ withAdsAccess }, page] = await Promise.all([import("./ads/access"), load()]);
  return withAdsAccess(page);
};

/**
 * Some paths overlap: `/brand/:id/ads/accounts` also fits `/brand/:id/ads/:tab?`. React Router
 * ranks a literal segment above a parameter, whatever the order of the entries.
 */
export const marketingRoutes: AppRoute[] = [
  {
    path: "/event/:id/promotions",
    right: "event.manage",
    catalogues: ["events"],
    // Pages are named exports, so the loader has to pick the component from the imported module;
    // the two names must change together.
    page: async () => (await import("./promotions/PromotionsPage")).PromotionsPage,
  },
  {
    path: "/promo-code-sales",
    for: "everyone",
    catalogues: ["marketing", "events"],
    // This entry has `for` in place of a `right`, as it is open to visitors. Its sample therefore
    // adds a token to the address and opens the page as a visitor.
    page: async () => (await import("./promotions/PromoCodeSalesPage")).PromoCodeSalesPage,
    sample: { suffix: "?token=winter-newsletter", as: "visitor", unlinked: true },
  },
  {
    path: "/event/:id/tracking-links",
    right: "event.trackingLinks",
    catalogues: ["events"],
    // The page and its dialog read their texts from the `events` namespace, which is why that
    // catalogue is named here.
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
    catalogues: ["prizes", "events"],
    // The event's page and the brand's page of rewards are separate modules with separate rights,
    // `event.rewards` and `brand.rewards`.
    page: async () => (await import("./rewards/EventRewards")).EventRewards,
  },
  {
    path: "/event/:id/influencers",
    right: "event.manage",
    catalogues: ["marketing", "prizes", "events", "analytics"],
    // The module sits among the rewards, but the route asks for `event.manage` and not for
    // `event.rewards`.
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
    // The route asks only for `brand.view`, not for `brand.rewards` as the brand's rewards page
    // does, so more viewers get as far as the page's own explanation.
    page: async () => (await import("./rewards/BrandWinners")).BrandWinners,
  },
  {
    path: "/event/:id/marketing-assets",
    right: "event.marketingAssets",
    catalogues: ["marketingAssets"],
    // The event's and the brand's page share this module, so once one of them has been opened the
    // other needs no further download.
    page: async () => (await import("./assets/manage-pages")).EventMarketingAssets,
  },
  {
    path: "/event/:id/marketing-assets/download",
    right: "event.marketingAssets",
    catalogues: ["marketingAssets"],
    page: async () => (await import("./assets/download-pages")).EventAssetDownloads,
  },
  {
    path: "/brand/:id/marketing-assets",
    right: "brand.view",
    catalogues: ["marketingAssets"],
    page: async () => (await import("./assets/manage-pages")).BrandMarketingAssets,
  },
  {
    path: "/brand/:id/marketing-assets/download",
    right: "brand.view",
    catalogues: ["marketingAssets"],
    page: async () => (await import("./assets/download-pages")).BrandAssetDownloads,
  },
  {
    path: "/brand/:id/ads/:tab?",
    right: "brand.view",
    catalogues: ["ads", "adsPerformance"],
    page: adsPage(async () => (await import("./ads/overview/AdsOverviewPage")).AdsOverviewPage),
    sample: { params: { tab: "overview" } },
  },
  {
    path: "/brand/:id/ads/accounts",
    right: "brand.view",
    catalogues: ["ads"],
    page: adsPage(async () => (await import("./ads/accounts/AdAccountsPage")).AdAccountsPage),
  },
  {
    path: "/brand/:id/ads/campaigns",
    right: "brand.view",
    catalogues: ["ads"],
    page: adsPage(async () => (await import("./ads/campaigns/CampaignsPage")).CampaignsPage),
  },
  {
    path: "/brand/:id/ads/campaigns/new",
    right: "brand.view",
    catalogues: ["ads"],
    page: adsPage(async () => (await import("./ads/builder/CampaignBuilderPage")).CampaignBuilderPage),
  },
  {
    path: "/brand/:id/ads/campaigns/:campaignId",
    right: "brand.view",
    catalogues: ["ads", "adsPerformance"],
    page: adsPage(async () => (await import("./ads/campaigns/CampaignPage")).CampaignPage),
    sample: { params: { campaignId: "120" } },
  },
  // The two pages of experiments say themselves why somebody can't use them.
  {
    path: "/event/:id/experiments",
    right: "event.view",
    catalogues: ["experiments"],
    page: async () => (await import("./experiments/ExperimentsPage")).ExperimentsPage,
  },
  {
    path: "/event/:id/experiments/:experimentId/edit/:tab?",
    right: "event.view",
    catalogues: ["experiments", "events"],
    // The sample fills `experimentId` and the optional `tab`, which gives a path ending in
    // `/experiments/751/edit/results`. The `:id` of the event is not part of it.
    page: async () => (await import("./experiments/ExperimentEditorRoute")).ExperimentEditorRoute,
    sample: { params: { experimentId: "751", tab: "results" } },
  },
  // The page says itself why it is closed to somebody.
  {
    path: "/brand/:id/marketing-platform",
    right: "brand.view",
    catalogues: ["marketingPlatform", "events"],
    page: async () => (await import("./integrations/MarketingPlatformPage")).MarketingPlatformPage,
  },
  {
    path: "/brand/:id/meta-ads",
    right: "brand.ads",
    catalogues: ["marketing"],
    // Unlike the pages under `/brand/:id/ads`, the two `meta-ads` pages aren't wrapped by
    // `adsPage`; the route's `brand.ads` right is the condition set here.
    page: async () => (await import("./meta-ads/AdsPage")).AdsPage,
  },
  {
    path: "/brand/:id/meta-ads/new",
    right: "brand.ads",
    catalogues: ["marketing", "events", "ads"],
    page: async () => (await import("./meta-ads/NewAdPage")).NewAdPage,
  },
  {
    path: "/collectives",
    right: "signedIn",
    catalogues: ["collectives"],
    // The path names no event or brand, so the right asks only for a signed-in user.
    page: async () => (await import("./collectives/CollectivesPage")).CollectivesPage,
  },
  {
    path: "/collectives/:collectiveId/:tab?",
    right: "signedIn",
    catalogues: ["collectives"],
    page: async () => (await import("./collectives/CollectivePage")).CollectivePage,
    sample: { params: { collectiveId: "1" } },
  },
  ...(["event", "brand", "tour"] as const).map((host): AppRoute => ({
    path: `/${host}/:id/collectives`,
    right: `${host}.manage`,
    catalogues: ["collectives"],
    // `hostCollectivesPageOf` is called with the host once the module has loaded, so each host
    // gets its own component. For `tour` the entry has the path `/tour/:id/collectives` and the
    // right `tour.manage`.
    page: async () => (await import("./collectives/HostCollectivesPage")).hostCollectivesPageOf(host),
  })),
];
