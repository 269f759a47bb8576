import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";
import { travelTokenRoutes } from "./token-routes";

export const travelRoutes: AppRoute[] = [
  ...travelTokenRoutes,
  workspaceSection("accommodation", async () => (await import("./stays/AccommodationSection")).AccommodationSection, {
    catalogues: ["events"],
  }),
  workspaceSection(
    "travel",
    async () => (await import("./reservations/TravelReservationsSection")).TravelReservationsSection,
    { sample: { views: [{ suffix: "?travel_reservation=1" }] } },
  ),
  {
    path: "/travel-earnings",
    right: "staff.reports",
    catalogues: ["travelReports"],
    page: async () => (await import("./money/TravelEarningsPage")).TravelEarningsPage,
  },
  {
    path: "/brand/:id/travel-payouts",
    right: "brand.travelPayouts",
    catalogues: ["travelPayouts", "organisationTravel"],
    page: async () => (await import("./money/BrandTravelPayoutsPage")).BrandTravelPayoutsPage,
    sample: { views: [{ suffix: "?payout=3" }] },
  },
  {
    path: "/travel-commission-statements/:statement_id?/:line_id?",
    right: "staff.statements",
    catalogues: ["travelStatements"],
    page: async () => (await import("./money/TravelCommissionStatementsPage")).TravelCommissionStatementsPage,
    sample: { views: [{ params: { statement_id: "2" } }, { params: { statement_id: "2", line_id: "6" } }] },
  },
];
