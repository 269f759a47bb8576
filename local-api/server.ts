import { readFile } from "node:fs/promises";
import type { AddressInfo } from "node:net";
import { serve } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { cors } from "hono/cors";
import { addAccountRoutes } from "./account.ts";
import { addAdVideoImportRoutes } from "./ad-video-imports.ts";
import { addAlternativeViewRoutes } from "./alternative-views.ts";
import { addAssistantRoutes } from "./assistant.ts";
import { Refusal, refuse } from "./answers.ts";
import { SESSION, type Api } from "./api.ts";
import { outsideSettings } from "./auth/outside-providers.ts";
import { addAuthRoutes } from "./auth/routes.ts";
import { addBrandRoutes } from "./brands.ts";
import { addEmbedRoutes, OEMBED_PATH } from "./embeds.ts";
import { addEventStatusRoutes } from "./event-status.ts";
import { addEventRoutes } from "./events.ts";
import { addRecentEventRoutes } from "./recent-events.ts";
import { addEventTemplateRoutes } from "./event-templates.ts";
import { addExportTaskRoutes } from "./export-tasks.ts";
import { addFeedbackRoutes } from "./feedback.ts";
import { addHomeRoutes } from "./home/routes.ts";
import { addPlaceRoutes } from "./places.ts";
import { addMeRoutes } from "./me.ts";
import { addSessionRoutes } from "./session.ts";
import { addTaskRoutes } from "./tasks.ts";
import { addAddOnRoutes } from "./tickets/add-ons.ts";
import { addSalesControlRoutes } from "./tickets/sales-control.ts";
import { addSeatMapCreator, SEAT_MAP_CREATOR_PATH } from "./tickets/seat-map-creator.ts";
import { addSeatMapRoutes } from "./tickets/seat-maps.ts";
import { addSlotRemovalRoutes } from "./tickets/slot-removal.ts";
import { addTicketTypeRoutes } from "./tickets/ticket-types.ts";
import { addWalkthroughRoutes } from "./walkthroughs.ts";
import { addUploadRoutes } from "./uploads.ts";
import { World } from "./world.ts";

const areas: ((api: Api) => void)[] = [
  addExportTaskRoutes,
  addPlaceRoutes,
  addUploadRoutes,
  addEmbedRoutes,
  addBrandRoutes,
  addRecentEventRoutes,
  addMeRoutes,
  addTaskRoutes,
  addSessionRoutes,
  addAuthRoutes,
  addAccountRoutes,
  addEventRoutes,
  addEventStatusRoutes,
  addAlternativeViewRoutes,
  addTicketTypeRoutes,
  addSalesControlRoutes,
  addSlotRemovalRoutes,
  addSeatMapRoutes,
  addSeatMapCreator,
  addAddOnRoutes,
  addEventTemplateRoutes,
  addHomeRoutes,
  addWalkthroughRoutes,
  addAssistantRoutes,
  addFeedbackRoutes,
  addAdVideoImportRoutes,
];

export function createApi(world = new World()): Hono {
  // Paths are written without a last slash here, and match requests with one too.
  const app = new Hono({ strict: false });
  app.use(
    "/api/*",
    cors({
      origin: (origin) =>
        /^(ze-rariravo:\/\/-|https:\/\/-\.ze-rariravo|http:\/\/127\.0\.0\.1:\d+)$/.test(origin) ? origin : null,
      credentials: true,
      exposeHeaders: [SESSION],
    }),
  );
  app.onError((error, c) => {
    if (error instanceof Refusal) return refuse(c, error);
    console.error(error);
    return refuse(c, new Refusal(500, "The local API failed"));
  });
  for (const add of areas) add({ app, world });
  app.all("/api/*", (c) => refuse(c, new Refusal(404, `The local API has no ${c.req.method} ${c.req.path}`)));
  return app;
}

export interface ServerOptions {
  port?: number;
  /** The folder of the built pages; without it only the API answers. */
  pages?: string;
  /** Settings that the boot page hands to the dashboard. */
  config?: Record<string, string>;
  world?: World;
}

export interface LocalServer {
  url: string;
  world: World;
  stop: () => Promise<void>;
}

export function start({ port = 0, pages, config = {}, world = new World() }: ServerOptions = {}): Promise<LocalServer> {
  const app = createApi(world);
  if (pages)
    servePages(app, pages, {
      ...outsideSettings,
      OEMBED_URL: OEMBED_PATH,
      SEAT_MAP_CREATOR_HOST: SEAT_MAP_CREATOR_PATH,
      ...config,
    });
  return new Promise((resolve, reject) => {
    const server = serve({ fetch: app.fetch, hostname: "127.0.0.1", port }, (at: AddressInfo) =>
      resolve({
        url: `http://127.0.0.1:${at.port}`,
        world,
        stop: () =>
          new Promise((done) => {
            server.close(() => done());
            if ("closeAllConnections" in server) server.closeAllConnections();
          }),
      }),
    );
    server.once("error", reject);
  });
}

function servePages(app: Hono, pages: string, config: Record<string, string>): void {
  app.use(
    "/assets/*",
    serveStatic({
      root: pages,
      onFound: (_path, c) => c.header("Cache-Control", "public, max-age=31536000, immutable"),
    }),
  );
  app.use("/resources/*", serveStatic({ root: pages }));
  app.get("/version.json", serveStatic({ root: pages }));
  app.get("/manifest.json", serveStatic({ root: pages }));
  app.get("*", async (c) => {
    const page = await readFile(`${pages}/index.html`, "utf8");
    const settings = JSON.stringify(config).replaceAll("<", "\\u003c");
    return c.html(page.replace(/(id="app-config">)[^<]*/, (_, start: string) => start + settings));
  });
}
