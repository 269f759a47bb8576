// Serves the built dashboard as a web server should.
import { readFile } from "node:fs/promises";
import { serveStatic } from "@hono/node-server/serve-static";
import type { Hono, MiddlewareHandler } from "hono";
import { compress } from "hono/compress";
import { etag } from "hono/etag";
import { headersAt, withConfig } from "../app/page-policy.ts";

const keptFor =
  (cacheControl: string): MiddlewareHandler =>
  async (c, next) => {
    // The handlers behind this one answer first, because the lifetime depends on their status.
    await next();
    c.header("X-Content-Type-Options", "nosniff");
    // An error gets no lifetime, so a file that is missing now isn't kept as missing for a year.
    if (c.res.status < 400) c.header("Cache-Control", cacheControl);
  };

export function servePages(app: Hono, root: string, configAt: (origin: string) => Record<string, string>): void {
  const file = serveStatic({ root, precompressed: true });
  const missing: MiddlewareHandler = async (c) => c.text("Not found", 404);
  // A file that isn't found falls through to the 404 here, before the catch-all below could answer
  // with the page.
  app.get("/assets/*", keptFor("public, max-age=31536000, immutable"), file, missing);
  app.get("/resources/*", keptFor("public, max-age=3600"), etag(), file, missing);
  app.on("GET", ["/version.json", "/manifest.json"], keptFor("no-cache"), etag(), file, missing);

  app.get("*", compress(), etag(), async (c) => {
    const built = await readFile(`${root}/index.html`, "utf8");
    const page = withConfig(built, configAt(new URL(c.req.url).origin));
    // The headers are made from the finished page, after its settings are filled in.
    return c.html(page, 200, headersAt(c.req.path, page));
  });
}
