/*
 * Declares the routes of classic messaging and of the e-mail template pages, for events and
 * brands. Page modules are imported only when page is called, which keeps them out of the initial
 * load.
 */
import type { AppRoute } from "@/kernel/frame/route";

export const classicMessagingRoutes: AppRoute[] = [
  ...["classic", "sms"].map((tab): AppRoute => ({
    path: `/event/:id/messaging/${tab}`,
    right: "event.manage",
    catalogues: ["events", "marketing", "messaging"],
    page: async () => (await import("./EventMessaging")).EventMessaging,
    sample: { unlinked: true },
  })),
  {
    path: "/brand/:id/messaging/classic",
    right: "brand.manage",
    catalogues: ["brands", "marketing"],
    page: async () => (await import("./BrandMessaging")).BrandMessaging,
  },
  ...["", "/classic"].flatMap((end): AppRoute[] => [
    {
      path: `/event/:id/email-templates${end}`,
      right: end ? "event.manage" : "event.messaging",
      catalogues: ["marketing"],
      page: async () => (await import("./templates/entries")).EventCreateTemplate,
      sample: { unlinked: true },
    },
    {
      path: `/brand/:id/email-templates${end}`,
      right: end ? "brand.manage" : "brand.messaging",
      catalogues: ["marketing"],
      page: async () => (await import("./templates/entries")).BrandCreateTemplate,
      sample: { unlinked: true },
    },
  ]),
];
