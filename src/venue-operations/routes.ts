/*
 * Registers the event operations page with its right, its text catalogues, its loaders and its
 * sample addresses.
 */
import type { AppRoute } from "@/kernel/frame/route";

/**
 * The calendar is missing here, as the sample's own params already show it.
 */
const tabs = ["holds", "offers", "settlements", "contracts", "spaces", "people", "spend"];

export const venueOperationsRoutes: AppRoute[] = [
  {
    path: "/brand/:id/event-operations/:tab?",
    right: "brand.manage",
    catalogues: ["venueOps", "eventCosts", "eventPeople", "eventContracts", "eventOps"],
    page: async () => (await import("./page/EventOperationsPage")).EventOperationsPage,
    // An address without a tab means the calendar; the other tabs prefetch nothing.
    async prefetch(id, { tab = "calendar" }) {
      if (tab === "calendar") await (await import("./calendar/calendar-items")).prefetchCalendar(id);
    },
    sample: {
      params: { tab: "calendar" },
      views: [
        { suffix: "?hold=2" },
        ...tabs.map((tab) => ({ params: { tab } })),
        { params: { tab: "offers" }, suffix: "?offer=6" },
        { params: { tab: "settlements" }, suffix: "?settlement=8" },
        { params: { tab: "people" }, suffix: "?person=crew:11101" },
      ],
    },
  },
];
