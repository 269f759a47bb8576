import type { AppRoute } from "@/kernel/frame/route";

export const eventRoutes: AppRoute[] = [
  {
    path: "/event/:id/details",
    isEvent: true,
    page: async () => (await import("./details/DetailsPage")).DetailsPage,
  },

  {
    path: "/events/new",
    page: async () => (await import("./wizard/EventWizardPage")).EventWizardPage,
    options: { hideFooter: true },
  },
];
