import type { AppRoute } from "@/kernel/frame/route";

export const analyticsRoutes: AppRoute[] = [
  {
    path: "/event/:id/performance/:tab?",
    right: "event.performance",
    catalogues: ["events", "analytics"],
    page: async () => (await import("./performance/PerformancePage")).PerformancePage,
  },
  {
    path: "/sales-tracking/:token",
    for: "everyone",
    catalogues: ["events"],
    page: async () => (await import("./performance/SalesTrackingPage")).SalesTrackingPage,
    sample: { params: { token: "winter-lights-agent" }, as: "visitor", unlinked: true },
  },
];
