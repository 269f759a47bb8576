/*
 * Lists the addresses of the order pages, each with the right and the catalogues it names and a
 * function that loads its component. The pages sit behind dynamic imports, so their code is asked
 * for when `page` or `prefetch` is called, not when this list is loaded. The orders and the
 * customers also have a `prefetch`, which takes the id from the caller.
 */
import type { AppRoute } from "@/kernel/frame/route";

export const orderRoutes: AppRoute[] = [
  {
    // One route, so that the list stays as it is while an order opens over it.
    path: "/event/:id/orders/all?/:orderId?",
    right: "event.orders",
    catalogues: ["orders"],
    page: async () => (await import("./list/EventOrdersPage")).EventOrdersPage,
    // Imports the query's module and not the page's, so this call doesn't itself ask for the page
    // component. The customers' entry takes both from one module.
    prefetch: async (id) => (await import("./list/orders-query")).prefetchOrders(id),
  },
  {
    path: "/event/:id/guest-tickets",
    right: "event.guests",
    catalogues: ["events", "customers", "orders"],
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
  {
    path: "/event/:id/group-bookings",
    right: "event.manage",
    catalogues: ["groupBookings", "orders", "events"],
    page: async () => (await import("./group-bookings/GroupBookingsPage")).GroupBookingsPage,
  },
  {
    path: "/brand/:id/customers",
    right: "brand.customers",
    catalogues: ["customers"],
    page: async () => (await import("./customers/CustomersPage")).CustomersPage,
    prefetch: async (id) => (await import("./customers/CustomersPage")).prefetchCustomers(id),
  },
];
