import type { AppRoute } from "@/kernel/frame/route";

export const deskRoutes: AppRoute[] = [
  {
    path: "/event/:id/checkin",
    right: "event.checkIn",
    catalogues: ["events", "eventSmallItems"],
    page: async () => (await import("./check-in/CheckInStatsPage")).CheckInStatsPage,
    prefetch: async (id) => (await import("./check-in/CheckInStatsPage")).prefetchCheckIns(id),
  },
];
