import { matchPath } from "react-router";
import type { AppRoute } from "@/kernel/frame/route";

// The pages that menus and links lead to and the dashboard doesn't have yet. Each stands for everything below it too.
// An area's own route takes a page's place by itself; strike the name out here when you add one.
const COMING = {
  "": [
    "brands",
    "tours",
    "marketplace",
    "my-commission",
    "capital-portal",
    "travel-earnings",
    "travel-commission-statements",
  ],
  "/event/:id": [
    "performance",
    "insights",
    "traffic",
    "demographics",
    "geographics",
    "recap",
    "seating",
    "passes",
    "membership",
    "gift-cards",
    "auctions",
    "forms",
    "faq",
    "team",
    "settings",
    "orders",
    "invitations",
    "guest-tickets",
    "group-bookings",
    "delegations",
    "bulk-invoices",
    "messaging",
    "email-templates",
    "checkin",
    "promotions",
    "tracking-links",
    "embeds",
    "experiments",
    "rewards",
    "sponsors",
    "marketing-assets",
    "site",
    "management",
    "accommodation",
    "travel",
    "contact",
  ],
  "/brand/:id": [
    "performance",
    "customers",
    "promoters",
    "demographics",
    "geographics",
    "winners",
    "travel-payouts",
    "details",
    "team",
    "payments",
    "event-templates",
    "ticket-designs",
    "webhooks",
    "messaging",
    "email-templates",
    "marketing-assets",
    "embeds",
    "rewards",
    "social",
    "ads",
    "marketing-platform",
    "websites",
    "venues",
    "event-series",
    "event-operations",
    "intelligence",
    "support-inbox",
    "banking",
    "financial-setup",
    "onboarding",
  ],
  "/tour/:id": ["details", "performance", "webhooks"],
};

const guestStart: AppRoute = {
  path: "/start",
  for: "everyone",
  page: async () => (await import("./GuestStartComingPage")).GuestStartComingPage,
};

const screens = () => import("./ComingPage");

/** The routes that stand in for pages which none of the real routes serves. */
export function comingRoutes(real: AppRoute[]): AppRoute[] {
  const page = async () => (await screens()).ComingPage;
  const startPage = async () => (await screens()).SectionStartPage;
  const all = Object.entries(COMING).flatMap(([base, names]): AppRoute[] => [
    ...(base ? [{ path: base, page: startPage, right: "signedIn" as const }] : []),
    ...names.map((name) => ({ path: `${base}/${name}/*`, page, right: "signedIn" as const })),
  ]);
  return [guestStart, ...all].filter(
    ({ path }) => !real.some((route) => matchPath(route.path, path.replace(/\/\*$/, ""))),
  );
}
