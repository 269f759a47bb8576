/*
 * Joins the routes of the feature areas into one table and tells which route a path opens. The
 * table is built once, when the module loads: area pages first, then copies of them under older
 * addresses, then the bare addresses of sections. A lookup narrows the table by comparing path
 * steps, leaves the decision to the router's own matching and remembers the answer. Remembering is
 * sound because the table isn't changed afterwards.
 */
import { matchRoutes } from "react-router";
import { accountRoutes } from "@/account/routes";
import { analyticsRoutes } from "@/analytics/routes";
import { artistRoutes } from "@/artists/routes";
import { assistantRoutes } from "@/assistant/routes";
import { authRoutes } from "@/auth/routes";
import { bankingRoutes } from "@/banking/routes";
import { brandRoutes } from "@/brands/routes";
import { deskRoutes } from "@/desks/routes";
import { eventRoutes } from "@/events/routes";
import { homeRoutes } from "@/home/routes";
import { marketingRoutes } from "@/marketing/routes";
import { messagingRoutes } from "@/messaging/routes";
import { orderRoutes } from "@/orders/routes";
import { peopleRoutes } from "@/people/routes";
import { portalRoutes } from "@/portals/routes";
import { promoterRoutes } from "@/promoters/routes";
import { siteRoutes } from "@/site/routes";
import { socialRoutes } from "@/social/routes";
import { ticketRoutes } from "@/tickets/routes";
import { travelRoutes } from "@/travel/routes";
import { venueOperationsRoutes } from "@/venue-operations/routes";
import { websiteRoutes } from "@/websites/routes";
import { workspaceRoutes } from "@/workspace/routes";
import type { AppRoute } from "@/kernel/frame/route";
import { ROUTE_ALIASES } from "@/kernel/frame/route-aliases";

const getTheAppRoute: AppRoute = {
  path: "/get-app",
  for: "everyone",
  catalogues: ["getTheApp"],
  // The import runs only when the page is asked for, which keeps its code out of the first load.
  page: async () => (await import("./GetTheAppPage")).GetTheAppPage,
  options: { skipSessionFetch: true },
  sample: { unlinked: true },
};

/** The pages that are built, as the feature areas list them. */
export const areaRoutes: AppRoute[] = [
  getTheAppRoute,
  ...accountRoutes,
  ...analyticsRoutes,
  ...artistRoutes,
  ...assistantRoutes,
  ...authRoutes,
  ...bankingRoutes,
  ...brandRoutes,
  ...deskRoutes,
  ...eventRoutes,
  ...homeRoutes,
  ...marketingRoutes,
  ...messagingRoutes,
  ...orderRoutes,
  ...peopleRoutes,
  ...portalRoutes,
  ...promoterRoutes,
  ...siteRoutes,
  ...socialRoutes,
  ...ticketRoutes,
  ...travelRoutes,
  ...venueOperationsRoutes,
  ...websiteRoutes,
  ...workspaceRoutes,
];

/**
 * An alias copies the whole route and changes only its path, so rights and texts stay those of the
 * current page. An older address that an area has a page for gets no copy, and an alias to a path
 * that no area lists yields nothing.
 */
const aliasRoutes = Object.entries(ROUTE_ALIASES).flatMap(([older, current]) =>
  areaRoutes.some(({ path }) => path === older)
    ? []
    : areaRoutes.filter(({ path }) => path === current).map((route) => ({ ...route, path: older })),
);

/**
 * One page serves all three bare addresses, such as `/event/101`, and it has to find out from the
 * address which section is meant.
 */
const sectionStarts = ["/event/:id", "/brand/:id", "/tour/:id"].map((path): AppRoute => ({
  path,
  right: "signedIn",
  page: async () => (await import("./SectionStartPage")).SectionStartPage,
}));

/**
 * Between patterns that rank equally the router takes the earlier one, so the order lets an area's
 * own page win over a section start.
 */
export const routes: AppRoute[] = [...areaRoutes, ...aliasRoutes, ...sectionStarts];

// The router ranks whatever it is given anew, and the menus ask a hundred times a render: it gets the likely ones only.
const leadingSteps = routes.map((route) => ({ route, steps: route.path.replace(/\/([^/]*\?.*|\*)$/, "").split("/") }));

function findRoute(path: string): AppRoute | undefined {
  const asked = path.split("/");
  // `/event/:id/tickets` has the steps "", "event", ":id" and "tickets"; `/event/101/orders` fails
  // at the last one. Longer paths still pass here, so this only shortens the list and
  // `matchRoutes` must settle the rest.
  const likely = leadingSteps.filter(({ steps }) => steps.every((step, at) => step === asked[at] || step[0] === ":"));
  return matchRoutes(
    likely.map(({ route }) => route),
    path,
  )?.at(-1)?.route;
}

const found = new Map<string, AppRoute | undefined>();

/** The route that a path opens. */
export function routeAt(path: string): AppRoute | undefined {
  // Paths without a route are stored as undefined, so `has` is asked; testing the value would
  // search for them again each time.
  if (!found.has(path)) found.set(path, findRoute(path));
  return found.get(path);
}
