import type { AppRoute } from "@/kernel/frame/route";

export const ticketRoutes: AppRoute[] = [
  { path: "/event/:id/tickets", isEvent: true, page: async () => (await import("./page/EventTickets")).EventTickets },
];
