/*
 * Maps the paths of the event screens to their pages, each with its condition for entry and the
 * text catalogues it names. A page is a function around a dynamic import, so its module is
 * requested when the function is called and not when this table loads.
 */
import type { AppRoute } from "@/kernel/frame/route";

/**
 * In these paths `:id` is an event's id under "/event/" and a brand's under "/brand/".
 */
export const eventRoutes: AppRoute[] = [
  {
    path: "/events",
    right: "signedIn",
    catalogues: ["events"],
    // The import has to stay inside the function; a static one would load the page together with
    // the table. The function resolves to the component itself, picked from the module by its
    // exported name.
    page: async () => (await import("./lists/EventsPage")).EventsPage,
  },
  {
    path: "/events/new",
    right: "signedIn",
    catalogues: ["events"],
    page: async () => (await import("./wizard/EventWizardPage")).EventWizardPage,
    options: { hideFooter: true },
  },
  {
    path: "/experiences",
    right: "staff",
    catalogues: ["events"],
    page: async () => (await import("./lists/ExperiencesPage")).ExperiencesPage,
    sample: { as: "platformStaff" },
  },
  {
    path: "/brand/:id/events",
    right: "brand.view",
    catalogues: ["events", "brands"],
    // Seeing a brand's events takes "brand.view", while its series and templates below take
    // "brand.manage".
    page: async () => (await import("./lists/BrandEventList")).BrandEventList,
  },
  {
    path: "/event/:id/details",
    right: "event.manage",
    catalogues: ["events", "marketing"],
    page: async () => (await import("./details/DetailsPage")).DetailsPage,
  },
  {
    path: "/event/:id/settings",
    right: "event.manage",
    catalogues: ["events", "aiAssistantSales", "ticketDesigner"],
    // "aiAssistantSales" is the catalogue from which `useChannelChange` takes its error texts.
    page: async () => (await import("./settings/EventSettingsPage")).EventSettingsPage,
  },
  {
    path: "/event/:id/nft",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./settings/nft/NftPage")).NftPage,
  },
  {
    path: "/event/:id/contact",
    right: "event.contacts",
    catalogues: ["events"],
    page: async () => (await import("./settings/contact/ContactPage")).ContactPage,
  },
  {
    path: "/event/:id/forms",
    right: "event.manage",
    catalogues: ["eventForms", "customers"],
    // This entry doesn't name "events", so a text from that catalogue would need it added here.
    page: async () => (await import("./forms/EventFormsPage")).EventFormsPage,
  },
  {
    path: "/event/:id/faq",
    right: "event.manage",
    catalogues: ["events"],
    page: async () => (await import("./faq/EventFAQ")).EventFAQ,
  },
  {
    path: "/event/:id/notes",
    right: "event.notes",
    catalogues: ["events"],
    page: async () => (await import("./notes/EventNotesPage")).EventNotesPage,
    sample: { as: "platformStaff" },
  },
  {
    path: "/event/:id/sponsors",
    right: "event.sponsorTeam",
    catalogues: ["eventSponsors"],
    page: async () => (await import("./sponsors/EventSponsorsPage")).EventSponsorsPage,
  },
  {
    path: "/brand/:id/event-series",
    right: "brand.manage",
    catalogues: ["socialSeries", "event-series"],
    page: async () => (await import("./series/EventSeriesPage")).EventSeriesPage,
  },
  {
    path: "/brand/:id/event-templates",
    right: "brand.manage",
    catalogues: ["eventTemplates", "events"],
    page: async () => (await import("./brand-templates/BrandTemplatesPage")).BrandTemplatesPage,
  },
  {
    path: "/start",
    for: "everyone",
    catalogues: ["events", "auth"],
    // This entry has `for` in the place where the others have `right`.
    page: async () => (await import("./guest-start/GuestStartPage")).GuestStartPage,
    sample: { as: "visitor", unlinked: true },
  },
];
