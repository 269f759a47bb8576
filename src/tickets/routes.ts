/*
 * Declares the pages of the ticket section, each with its address, the right it asks for and the
 * translation catalogues it names. `page` imports a module when it is called, so the code of a
 * page is loaded on demand and not with this list.
 */
import type { AppRoute } from "@/kernel/frame/route";

/**
 * A `?` marks a parameter that may be left out, so `/brand/10/ticket-designs` leads to the designs
 * page without a design id.
 */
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
  {
    path: "/brand/:id/ticket-designs/:designId?",
    right: "brand.view",
    catalogues: ["ticketDesigner"],
    page: async () => (await import("./designs/TicketDesignsRoute")).TicketDesignsRoute,
  },
  {
    path: "/event/:id/auctions",
    right: "event.manage",
    catalogues: ["eventAuctions"],
    page: async () => (await import("./auctions/EventAuctionsPage")).EventAuctionsPage,
  },
  {
    path: "/event/:id/quick-buy-links",
    right: "staff",
    catalogues: ["quickBuyLinks"],
    // Both quick-buy pages come from one module, and each route picks its component by export
    // name.
    page: async () => (await import("./quick-buy/QuickBuyLinksPages")).EventQuickBuyLinksPage,
    sample: { as: "platformStaff" },
  },
  {
    path: "/brand/:id/quick-buy-links",
    right: "staff",
    catalogues: ["quickBuyLinks"],
    page: async () => (await import("./quick-buy/QuickBuyLinksPages")).BrandQuickBuyLinksPage,
    sample: { as: "platformStaff" },
  },
];
