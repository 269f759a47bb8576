/*
 * Lists the two pages that are open to everyone and found by a token in their path, with each
 * page's module imported only when `page` is called.
 */
import type { AppRoute } from "@/kernel/frame/route";

export const analyticsTokenRoutes: AppRoute[] = [
  {
    path: "/sales-tracking/:token",
    for: "everyone",
    catalogues: ["events"],
    page: async () => (await import("./performance/SalesTrackingPage")).SalesTrackingPage,
    sample: { params: { token: "winter-lights-agent" }, as: "visitor", unlinked: true },
  },
  {
    path: "/recap/:token",
    for: "everyone",
    catalogues: ["events", "brandSales"],
    page: async () => (await import("./reports/recap/PublicRecapPage")).PublicRecapPage,
    sample: { params: { token: "harvest-supper" }, as: "visitor", unlinked: true },
  },
];
