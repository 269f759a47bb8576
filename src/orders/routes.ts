import type { AppRoute } from "@/kernel/frame/route";

export const orderRoutes: AppRoute[] = [
  {
    path: "/event/:id/guest-tickets",
    right: "event.guests",
    catalogues: ["events", "customers"],
    page: async () => (await import("./guest-tickets/EventGuestTickets")).EventGuestTickets,
  },
  {
    path: "/event/:id/invitations",
    right: "event.guests",
    catalogues: ["events"],
    page: async () => (await import("./invitations/EventInvitation")).EventInvitation,
  },
  {
    path: "/event/:id/delegations",
    right: "event.manage",
    catalogues: ["delegations", "events"],
    page: async () => (await import("./delegations/EventDelegations")).EventDelegations,
  },
];
