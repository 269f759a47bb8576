/*
 * Lists the routes for event travel, accommodation, earnings, payouts and commission statements,
 * after those reached by token. Each entry ties an address to the right it asks for and the text
 * catalogues it needs, or leaves that to workspaceSection. Pages are imported inside functions, so
 * their code loads when a page is asked for.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";
import { travelTokenRoutes } from "./token-routes";

const bookingTexts = ["organisationTravel", "travelReports", "eventOps"];

/**
 * Builds a route below an event's travel address, with the same right, texts and page for each.
 * Only a sample can be added, so a caller can't replace the right by way of the last spread.
 */
const bookingPage = (path: string, more: Pick<AppRoute, "sample"> = {}): AppRoute => ({
  path: `/event/:id/travel${path}`,
  right: "event.travel",
  catalogues: bookingTexts,
  page: async () => (await import("./booking/EventTravel")).TravelSectionPage,
  ...more,
});

export const travelRoutes: AppRoute[] = [
  ...travelTokenRoutes,
  {
    path: "/event/:id/travel",
    right: "event.travel",
    catalogues: bookingTexts,
    // The bare address has its own page, from the same module as the deeper ones.
    page: async () => (await import("./booking/EventTravel")).EventTravelPage,
  },
  bookingPage("/bookings"),
  bookingPage("/:type", { sample: { params: { type: "hotels" }, views: [{ params: { type: "flights" } }] } }),
  bookingPage("/:type/:reference", {
    sample: { params: { type: "hotels", reference: "0123456789abcdef0123456789" } },
  }),
  workspaceSection("accommodation", async () => (await import("./stays/AccommodationSection")).AccommodationSection, {
    catalogues: ["events", "eventHotelBlocks"],
    sample: { views: [{ suffix: "?view=blocks" }, { suffix: "?view=blocks&block=1" }] },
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
    sample: { as: "platformStaff" },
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
    // Both parameters are optional, so one page serves the bare address, a statement and a line
    // within it; the samples cover all three.
    page: async () => (await import("./money/TravelCommissionStatementsPage")).TravelCommissionStatementsPage,
    sample: {
      as: "platformStaff",
      views: [{ params: { statement_id: "2" } }, { params: { statement_id: "2", line_id: "6" } }],
    },
  },
  {
    path: "/event/:id/accommodation/:tab?",
    // Who hasn't been given it yet reads so on the page.
    right: "event.manage",
    catalogues: ["accommodation", "eventHotelBlocks"],
    // The samples open five tabs by parameter, then the bookings tab again with a booking named in
    // the query.
    page: async () => (await import("./stays/inventory/EventAccommodation")).EventAccommodation,
    sample: {
      views: [
        ...["room-types", "availability", "charges", "bookings", "guest-list"].map((tab) => ({ params: { tab } })),
        { params: { tab: "bookings" }, suffix: "?booking=1" },
      ],
    },
  },
];
