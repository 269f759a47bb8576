/*
 * Lends out temporary hosts on which a site's draft can be opened. The route stores a row with an
 * expiry under a random name and answers with that host's address. `previewAt` later turns a
 * request's hostname back into the site, as long as the hour hasn't run out. The same module adds
 * the outside page that lists the sites with a live version.
 */
import { randomBytes } from "node:crypto";
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { HOUR } from "../../clock.ts";
import { addOutsidePage } from "../../outside/frame.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { sites, type SiteRow } from "../records.ts";
import { liveVersionOf, SITE_PATH } from "../sites.ts";
import { addressOf, originOf } from "./addresses.ts";

/** Hosts that show a draft for an hour, by the first part of their names. */
const previews = table<{ id: string; siteId: string; until: number }>();

export function previewAt(world: World, hostname: string): SiteRow | undefined {
  // The row's id is the host's first part, so cutting the ending off gives the key.
  const preview = previews(world).find(hostname.replace(/\.localhost$/, ""));
  // At the very millisecond of `until` the preview is already over.
  return preview && preview.until > world.now().getTime() ? sites(world).find(preview.siteId) : undefined;
}

export function addPreviewRoutes(api: Api): void {
  const { app, world } = api;
  const about = "The published ones, as visitors see them.";
  addOutsidePage(api, { name: "websites", title: "Websites", about }, () =>
    sites(world)
      .all((site) => !!liveVersionOf(world, site))
      .map((site) => html`<p class="card"><a href="${addressOf(world, site)}">${site.name}</a></p>`),
  );

  app.post(`/api/${SITE_PATH}/preview`, (c) => {
    brandFor(c, "brand.manage");
    const id = `preview-${randomBytes(8).toString("hex")}`;
    previews(world).add({ id, siteId: c.req.param("siteId"), until: world.now().getTime() + HOUR });
    return c.json({ data: { url: originOf(world, id) } });
  });
}
