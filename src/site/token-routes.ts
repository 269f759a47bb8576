/*
 * Declares two token pages, each imported only when its `page` function is called. The first sets
 * its path and prefetch after the spread, so that they win over whatever `tokenPage` gives.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { readLinkAhead } from "@/portals/token-link";
import { tokenPage } from "@/portals/token-page";

export const siteTokenRoutes: AppRoute[] = [
  {
    ...tokenPage("lost-property", {
      catalogues: ["eventKit"],
      page: async () => (await import("./lost-property/LostPropertyReportPage")).LostPropertyReportPage,
      sample: { params: { key: "winter-lights" }, views: [{ params: { key: "closed" } }] },
    }),
    path: "/lost-property/:key",
    prefetch: async (_, { key = "" }) => readLinkAhead("lost-property", key),
  },
  tokenPage("power-sheet", {
    catalogues: ["eventTraders"],
    page: async () => (await import("./power/PowerSheetPage")).PowerSheetPage,
  }),
];
