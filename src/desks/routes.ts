/*
 * Lists the desk routes: those opened by a token, then an event's check-in page.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { deskTokenRoutes } from "./token-routes";

export const deskRoutes: AppRoute[] = [
  ...deskTokenRoutes,
  {
    path: "/event/:id/checkin",
    right: "event.checkIn",
    catalogues: ["events", "eventSmallItems"],
    page: async () => (await import("./check-in/CheckInStatsPage")).CheckInStatsPage,
    // Imports the same module as `page`, so prefetching also loads the page's code.
    prefetch: async (id) => (await import("./check-in/CheckInStatsPage")).prefetchCheckIns(id),
  },
];
