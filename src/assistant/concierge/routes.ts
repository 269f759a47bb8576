/*
 * Builds the same set of concierge pages twice, once below a brand's address and once without a
 * brand, and hands each route a function that imports its page module only when called.
 */
import type { AppRoute, RouteSample } from "@/kernel/frame/route";

const list = async () => (await import("./ConciergeListRoute")).ConciergeListRoute;
const editor = () => import("./editor/editor-routes");
const sources = () => import("./sources/source-routes");

/** The pages open to everybody, and tell those who may not manage the concierge whom to ask. */
function family(base: string, widgetId: string, as?: RouteSample["as"]): AppRoute[] {
  // An empty `base` asks for the `signedIn` right instead of `brand.view`. A route's own sample is
  // spread after `as`, so it adds to the shared one.
  const route = (path: string, page: AppRoute["page"], sample?: RouteSample): AppRoute => ({
    path: `${base}/intelligence/concierge${path}`,
    right: base ? "brand.view" : "signedIn",
    catalogues: ["concierge"],
    page,
    sample: { as, ...sample },
  });
  return [
    route("", list, { unlinked: true }),
    route("/widgets", list),
    route("/widgets/new", async () => (await editor()).ConciergeNewRoute),
    route("/widgets/:widgetId/edit/:tab?", async () => (await editor()).ConciergeEditRoute, { params: { widgetId } }),
    route("/external-sources", async () => (await sources()).ConciergeExternalSourcesRoute),
    route("/reference-pages", async () => (await sources()).ConciergeReferencePagesRoute),
  ];
}

export const conciergeRoutes: AppRoute[] = [...family("/brand/:id", "1"), ...family("", "2", "platformStaff")];
