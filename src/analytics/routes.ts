/*
 * Lists the analytics pages for the router, each with its path, the right it asks for and the
 * catalogues it uses. Page modules are imported inside functions, so their code loads when a page
 * is asked for rather than with this table. The token routes come first and carry `for` instead of
 * a right.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { analyticsTokenRoutes } from "./token-routes";

export const analyticsRoutes: AppRoute[] = [
  ...analyticsTokenRoutes,
  {
    path: "/event/:id/performance/:tab?",
    right: "event.performance",
    catalogues: ["events", "analytics", "salesReportEmails"],
    page: async () => (await import("./performance/PerformancePage")).PerformancePage,
    // Imports the same module as `page`, which is loaded once however often it is asked for, and
    // starts on the sales of the event with this id.
    prefetch: async (id) => (await import("./performance/PerformancePage")).prefetchSales(id),
    sample: { views: [{ params: { tab: "my-commission" }, as: "promoter" }] },
  },
  {
    path: "/event/:id/traffic/:tab?",
    right: "event.audience",
    catalogues: ["events", "trafficCampaigns"],
    page: async () => (await import("./audience/traffic/EventTrafficPage")).EventTrafficPage,
  },
  {
    path: "/event/:id/demographics/:tab?",
    right: "event.audience",
    catalogues: ["events", "analytics"],
    // Shares its module with the brand's demographics below, so opening either page loads the code
    // of both, though they ask for different rights.
    page: async () => (await import("./audience/demographics/DemographicsPages")).EventDemographicsPage,
  },
  {
    path: "/brand/:id/demographics/:tab?",
    right: "brand.view",
    catalogues: ["events", "analytics"],
    page: async () => (await import("./audience/demographics/DemographicsPages")).BrandDemographicsPage,
  },
  {
    path: "/event/:id/geographics",
    right: "event.audience",
    catalogues: ["events", "agent", "home"],
    page: async () => (await import("./audience/geographics/EventGeographicsPage")).EventGeographicsPage,
  },
  {
    path: "/brand/:id/geographics",
    right: "brand.view",
    catalogues: ["events"],
    page: async () => (await import("./audience/geographics/BrandGeographics")).BrandGeographics,
  },
  {
    path: "/event/:id/insights/:tabId?",
    right: "event.view",
    catalogues: ["events", "eventComparison", "onSaleReplay"],
    // The on-sale replay opens here, with "on-sale-replay" as the `tabId`, which is why its
    // catalogue is listed.
    page: async () => (await import("./reports/insights/EventInsights")).EventInsights,
  },
  {
    path: "/event/:id/recap",
    right: "event.view",
    catalogues: ["events", "brandSales"],
    // Uses the same two catalogues as the recap that opens by a token.
    page: async () => (await import("./reports/recap/EventRecap")).EventRecap,
  },
  {
    path: "/brand/:id/performance",
    right: "brand.view",
    catalogues: ["brandSales", "events", "agent", "home"],
    page: async () => (await import("./reports/brand-sales/BrandSales")).BrandSales,
  },
];
