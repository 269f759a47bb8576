import type { AppRoute } from "@/kernel/frame/route";

const tabs = ["holds", "offers", "settlements", "contracts", "spaces", "people", "spend"];

export const venueOperationsRoutes: AppRoute[] = [
  {
    path: "/brand/:id/event-operations/:tab?",
    right: "brand.manage",
    catalogues: ["venueOps", "eventCosts", "eventPeople", "eventContracts"],
    page: async () => (await import("./EventOperationsPage")).EventOperationsPage,
    sample: { params: { tab: "calendar" }, views: tabs.map((tab) => ({ params: { tab } })) },
  },
];
