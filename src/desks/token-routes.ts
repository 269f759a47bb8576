/*
 * Builds the route for desk links through `tokenPage`, whose page module is loaded on demand.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { tokenPage } from "@/portals/token-page";

const DEMO_DESKS = [
  "meal-point",
  "staff-gate",
  "registration",
  "kiosk",
  "kitchen",
  "calendar-feed",
  "backstage-screen",
  "lead-scanner",
];
/**
 * Three bare tokens, then one for each demo desk: "kiosk" becomes "demo-kiosk". Together they make
 * eleven sample views.
 */
const TOKENS = ["ended", "stopped", "cut-off", ...DEMO_DESKS.map((desk) => `demo-${desk}`)];

export const deskTokenRoutes: AppRoute[] = [
  tokenPage("desk", {
    catalogues: ["eventDesks", "eventDesk", "eventCrewMeals", "eventAccreditation"],
    page: async () => (await import("./links/DeskLinkPage")).DeskLinkPage,
    sample: { views: TOKENS.map((token) => ({ params: { token } })) },
  }),
];
