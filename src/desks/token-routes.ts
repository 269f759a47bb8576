import type { AppRoute } from "@/kernel/frame/route";
import { tokenPage } from "@/portals/token-page";

export const deskTokenRoutes: AppRoute[] = [
  tokenPage("desk", {
    catalogues: [
      "eventDesks",
      "eventDesk",
      "eventCrewMeals",
      "eventStaffDocuments",
      "eventSessions",
      "eventRegistration",
      "eventSmallItems",
    ],
    page: async () => (await import("./links/DeskLinkPage")).DeskLinkPage,
  }),
];
