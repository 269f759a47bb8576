/*
 * Puts the local API together and serves it on this machine. createApi builds one Hono app around
 * a World: shared middleware first, then the routes of each area, then a catch-all for unknown
 * paths. start wraps that app with compression and a check of each API request, adds the built
 * pages if asked, and listens. The routes all work on the same World, which the caller also gets
 * back, so changes made there show in later answers. Hono runs handlers in the order they were
 * registered, so the order of the steps in both functions matters.
 */
import type { AddressInfo } from "node:net";
import { serve } from "@hono/node-server";
import { Hono, type MiddlewareHandler } from "hono";
import { compress } from "hono/compress";
import { cors } from "hono/cors";
import { accountRoutes } from "./account/routes.ts";
import { analyticsRoutes } from "./analytics/routes.ts";
import { Refusal, refuse } from "./answers.ts";
import { SESSION, type AddRoutes } from "./api.ts";
import { artistRoutes } from "./artists/routes.ts";
import { assistantRoutes } from "./assistant/routes.ts";
import { authRoutes } from "./auth/routes.ts";
import { bankingRoutes } from "./banking/routes.ts";
import { addDemoBrands } from "./brands/demo-brands.ts";
import { brandRoutes } from "./brands/routes.ts";
import { deskRoutes } from "./desks/routes.ts";
import { eventRoutes } from "./events/routes.ts";
import { homeRoutes } from "./home/routes.ts";
import { kernelRoutes } from "./kernel/routes.ts";
import { marketingRoutes } from "./marketing/routes.ts";
import { messagingRoutes } from "./messaging/routes.ts";
import { strangeIn } from "./named-requests.ts";
import { orderRoutes } from "./orders/routes.ts";
import { servePages } from "./pages.ts";
import { checkoutSteps } from "./outside/checkout.ts";
import { outsideRoutes } from "./outside/routes.ts";
import { demoSettings, outsideSettings, switchFeaturesOn } from "./outside/settings.ts";
import { peopleRoutes } from "./people/routes.ts";
import { portalRoutes } from "./portals/routes.ts";
import { promoterRoutes } from "./promoters/routes.ts";
import { siteRoutes } from "./site/routes.ts";
import { socialRoutes } from "./social/routes.ts";
import { ticketRoutes } from "./tickets/routes.ts";
import { travelRoutes } from "./travel/routes.ts";
import { venueOperationsRoutes } from "./venue-operations/routes.ts";
import { serveSites } from "./websites/public/serve-sites.ts";
import { websiteRoutes } from "./websites/routes.ts";
import { workspaceRoutes } from "./workspace/routes.ts";
import { addSeatedEvents } from "./tickets/seating/seed.ts";
import { World } from "./world.ts";

export { demoSettings, outsideSettings };
export { addManyDocuments } from "./artists/documents.ts";
export { addManyHireLines } from "./artists/hire/records.ts";
export { addManySets } from "./artists/programme.ts";
export { addManyBrands, addManyMembers } from "./brands/demo-brands.ts";
export { addManyPromotions } from "./marketing/promotions.ts";
export { addManyCues } from "./people/cues.ts";
export { addManyReferrers } from "./marketing/rewards/many-referrers.ts";
export { addManyShifts } from "./people/rota/many-shifts.ts";
export { addManyApplications } from "./promoters/applications/records.ts";
export { switchPromotersOn } from "./promoters/commission/people.ts";
export { addLargeSalesTeam } from "./promoters/insights/large-team.ts";
export { addLargeEvent, sellOneMore } from "./sales/large-event.ts";
export { addManyPlaces } from "./site/map-places.ts";
export { addManyHolds } from "./venue-operations/holds.ts";
export { addLargeSite } from "./websites/large-site.ts";
export { addManyTasks } from "./workspace/tasks.ts";
export { addSeatedEvents };

/**
 * Each area is a list of functions that add routes. An area missing from this list is never
 * registered, and its paths under /api/ end in the 404 below.
 */
const areas: AddRoutes[][] = [
  accountRoutes,
  analyticsRoutes,
  artistRoutes,
  assistantRoutes,
  authRoutes,
  bankingRoutes,
  brandRoutes,
  deskRoutes,
  eventRoutes,
  homeRoutes,
  kernelRoutes,
  marketingRoutes,
  messagingRoutes,
  orderRoutes,
  outsideRoutes,
  peopleRoutes,
  portalRoutes,
  promoterRoutes,
  siteRoutes,
  socialRoutes,
  ticketRoutes,
  travelRoutes,
  venueOperationsRoutes,
  websiteRoutes,
  workspaceRoutes,
];

/**
 * Extra route functions come after the areas and go through the same check for doubles, so they
 * can add routes but not replace one. The check for strange requests belongs to start and doesn't
 * run for an app made here alone.
 */
export function createApi(world = new World(), ...more: AddRoutes[]): Hono {
  // Paths are written without a last slash here, and match requests with one too.
  const app = new Hono({ strict: false });
  // Browsers hide response headers from scripts of another origin unless they are exposed, and
  // refuse to send custom ones that aren't allowed. A new custom header therefore has to be added
  // to the right list here.
  app.use(
    "/api/*",
    cors({
      origin: (origin) =>
        /^(ze-rariravo:\/\/-|https:\/\/-\.ze-rariravo|http:\/\/127\.0\.0\.1:\d+)$/.test(origin) ? origin : null,
      credentials: true,
      allowHeaders: [
        "Content-Type",
        SESSION,
        "Idempotency-Key",
        "X-Agent-Page-Context",
        "x-sca-token",
        "Additional-Cookies",
        "Cache-Control",
        "X-Source-Origin",
      ],
      exposeHeaders: [SESSION, "x-sca-session-code", "Content-Disposition", "X-Page-Count", "Retry-After"],
    }),
  );
  // A route can throw a Refusal from any depth to give its answer. Any other error is logged in
  // full here, while the client gets only a general 500.
  app.onError((error, c) => {
    if (error instanceof Refusal) return refuse(c, error);
    console.error(error);
    return refuse(c, new Refusal(500, "The local API failed"));
  });
  // Has to stand before the routes, which read the world from the context. The clock catches up
  // first, so a handler never starts before that is done.
  app.use((c, next) => {
    c.set("world", world);
    world.clock.catchUp();
    return next();
  });
  app.use(serveSites(world));
  // A world may be served more than once, and each area joins its checkout anew.
  for (const { id } of checkoutSteps(world).all()) checkoutSteps(world).remove(id);
  for (const add of [...areas.flat(), ...more]) add({ app, world });
  // Runs after every area has added its routes, and throws while the app is being built, so a
  // double shows at start-up and not at some later request.
  checkNoRouteTwice(app);
  // Must stay last, since it matches every method and path under /api/ and would otherwise answer
  // in place of the real routes.
  app.all("/api/*", (c) => refuse(c, new Refusal(404, `The local API has no ${c.req.method} ${c.req.path}`)));
  return app;
}

/** The second of two would never be asked. */
function checkNoRouteTwice({ routes }: Hono): void {
  const known = new Set<string>();
  // Middleware and catch-alls are registered under ALL and may overlap with routes, so they don't
  // count as doubles.
  for (const { method, path } of routes.filter((route) => route.method !== "ALL")) {
    // Parameter names don't matter for matching, so they are dropped: /events/:id and
    // /events/:eventId both become /events/: and clash. A fixed part beside a parameter, such as
    // /events/new, isn't reported.
    const route = `${method} ${path.replaceAll(/:\w+/g, ":")}`;
    if (known.has(route)) throw new Error(`${method} ${path} is registered twice.`);
    known.add(route);
  }
}

/** As a stranger's server would, it takes nothing that the platform doesn't know. */
const refuseStrange: MiddlewareHandler = async (c, next) => {
  const { method, url, headers } = c.req.raw;
  // A request without a body often has no Content-Type, so Accept stands in for it.
  const type = headers.get("Content-Type") ?? headers.get("Accept") ?? "";
  // The routes read the body themselves.
  const sent = c.req.raw.clone();
  // A body that is empty or can't be parsed becomes undefined instead of an error, and strangeIn
  // still gets the method, address and type. In a multipart form with a repeated field name, only
  // the last value is kept.
  const body: unknown = await (
    type.startsWith("multipart/") ? sent.formData().then(Object.fromEntries) : sent.json()
  ).catch(() => undefined);
  const strange = strangeIn(method, new URL(url), type, body);
  // Answers before any route runs, so a refused request changes nothing through them. The message
  // names everything strange at once.
  if (strange.length) return refuse(c, new Refusal(400, `The platform doesn't know ${strange.join(", ")}`));
  return next();
};

export interface ServerOptions {
  /**
   * Left out or 0, the system picks a free port, so several servers can run side by side.
   */
  port?: number;
  /** The folder of the built pages; without it only the API answers. */
  pages?: string;
  /** Settings that the boot page hands to the dashboard. */
  config?: Record<string, string>;
  /**
   * Pass one to prepare data before serving or to share it; otherwise a new world is made.
   */
  world?: World;
  /** As under `npm start`: every feature is on, the host counts as the product's own, and public links lead to the shop. */
  isDemo?: boolean;
}

export interface LocalServer {
  url: string;
  world: World;
  stop: () => Promise<void>;
}

/**
 * Errors while the app is being built, such as a double route, are thrown at once, while a failure
 * to listen rejects the promise. The demo additions go into the world before its routes are made.
 */
export function start(options: ServerOptions = {}): Promise<LocalServer> {
  const { port = 0, pages, config, world = new World(), isDemo } = options;
  if (isDemo) switchFeaturesOn(world);
  if (isDemo) addDemoBrands(world);
  if (isDemo) addSeatedEvents(world);
  const app = new Hono({ strict: false }).use("/api/*", compress(), refuseStrange).route("/", createApi(world));
  // Pages are added after the API. Where settings share a name the later source wins: the common
  // ones, then those of the demo, then the caller's config.
  if (pages)
    servePages(app, pages, (origin) => ({ ...outsideSettings, ...(isDemo && demoSettings(origin)), ...config }));
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: app.fetch, hostname: "127.0.0.1", port }, (at: AddressInfo) => {
      // The real port is known only once the server listens, so the world's origin is set here,
      // before the promise hands out the address.
      world.origin = `http://127.0.0.1:${at.port}`;
      resolve({
        url: world.origin,
        world,
        // close alone waits for open connections, and a browser's idle ones could hold it up, so
        // they are cut off too. The check is there because an HTTP/2 server has no such method.
        stop: () =>
          new Promise((done) => {
            server.close(() => done());
            if ("closeAllConnections" in server) server.closeAllConnections();
          }),
      });
    });
    // Covers a port that is already taken, which would otherwise leave the promise pending.
    server.once("error", reject);
  });
}
