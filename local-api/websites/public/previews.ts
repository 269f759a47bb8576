import { randomBytes } from "node:crypto";
import type { Api } from "../../api.ts";
import { HOUR } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { sites, type SiteRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { originOf } from "./addresses.ts";

/** Hosts that show a draft for an hour, by the first part of their names. */
const previews = table<{ id: string; siteId: string; until: number }>();

export function previewAt(world: World, hostname: string): SiteRow | undefined {
  const preview = previews(world).find(hostname.replace(/\.localhost$/, ""));
  return preview && preview.until > world.now().getTime() ? sites(world).find(preview.siteId) : undefined;
}

export function addPreviewRoutes({ app, world }: Api): void {
  app.post(`/api/${SITE_PATH}/preview`, (c) => {
    brandFor(c, "brand.manage");
    const id = `preview-${randomBytes(8).toString("hex")}`;
    previews(world).add({ id, siteId: c.req.param("siteId"), until: world.now().getTime() + HOUR });
    return c.json({ data: { url: originOf(world, id) } });
  });
}
