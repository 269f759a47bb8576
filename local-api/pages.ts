// Serves the built dashboard as a web server should.
import { readFile } from "node:fs/promises";
import { serveStatic } from "@hono/node-server/serve-static";
import type { Hono, MiddlewareHandler } from "hono";
import { compress } from "hono/compress";
import { etag } from "hono/etag";
import { dashboardPolicy, SCRIPT_ORIGINS } from "../app/page-policy.ts";
import { isLinkPage } from "../src/kernel/link-pages.ts";

/** Signing in, tags and the social network's kit: the desktop application does without their scripts. */
const BROWSER_SCRIPT_ORIGINS = [
  "https://accounts.google.com",
  "https://appleid.cdn-apple.com",
  "https://www.googletagmanager.com",
  "https://connect.facebook.net",
];

const originOf = (address = "") => (URL.canParse(address) ? new URL(address).origin : "");

const keptFor =
  (cacheControl: string): MiddlewareHandler =>
  async (c, next) => {
    await next();
    c.header("X-Content-Type-Options", "nosniff");
    if (c.res.status < 400) c.header("Cache-Control", cacheControl);
  };

export function servePages(app: Hono, root: string, configAt: (origin: string) => Record<string, string>): void {
  const file = serveStatic({ root, precompressed: true });
  const missing: MiddlewareHandler = async (c) => c.text("Not found", 404);
  app.get("/assets/*", keptFor("public, max-age=31536000, immutable"), file, missing);
  app.get("/resources/*", keptFor("public, max-age=3600"), etag(), file, missing);
  app.on("GET", ["/version.json", "/manifest.json"], keptFor("no-cache"), etag(), file, missing);

  app.get("*", keptFor("no-cache"), compress(), etag(), async (c) => {
    const config = configAt(new URL(c.req.url).origin);
    const configured = Object.keys(config).flatMap(
      (name) => (name.endsWith("_SCRIPT") && originOf(config[name])) || [],
    );
    const isByLink = isLinkPage(c.req.path);
    const scriptOrigins = isByLink ? [] : [...SCRIPT_ORIGINS, ...BROWSER_SCRIPT_ORIGINS, ...configured];
    const settings = JSON.stringify(config).replaceAll("<", "\\u003c");
    const built = await readFile(`${root}/index.html`, "utf8");
    const page = built.replace(/(id="app-config">)[^<]*/, (_, start: string) => start + settings);
    return c.html(page, 200, {
      "Content-Security-Policy": dashboardPolicy(page, scriptOrigins, originOf(config.API_BASE)),
      "Referrer-Policy": isByLink ? "no-referrer" : "strict-origin-when-cross-origin",
    });
  });
}
