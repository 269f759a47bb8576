import type { AppRoute } from "@/kernel/frame/route";

export const ticketRoutes: AppRoute[] = [
  {
    path: "/event/:id/tickets",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./page/EventTickets")).EventTickets,
  },
];
