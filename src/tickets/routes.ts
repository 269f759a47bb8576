import type { AppRoute } from "@/kernel/frame/route";

export const ticketRoutes: AppRoute[] = [
  {
    path: "/event/:id/tickets",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./page/EventTickets")).EventTickets,
  },
  {
    path: "/event/:id/seating",
    right: "event.seating",
    catalogues: ["events"],
    page: async () => (await import("./seating/SeatingPage")).SeatingPage,
    sample: { params: { id: "121" } },
  },
  {
    path: "/event/:id/seating/invitations",
    right: "event.seating",
    catalogues: ["events"],
    page: async () => (await import("./seating/invitations/PredefinedInvitations")).PredefinedInvitations,
    sample: { params: { id: "124" } },
  },
];
