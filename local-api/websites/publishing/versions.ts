/*
 * Lists a website's published versions, twenty to a page, and puts a chosen one back. Restoring
 * copies no content: it points the site's row at the version's id and marks the site as published.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { sites, versions } from "../records.ts";
import { SITE_PATH, showSite } from "../sites.ts";

export function addVersionRoutes(api: Api): void {
  const { app, world } = api;
  const path = `${SITE_PATH}/versions`;
  addResource(api, {
    path,
    table: versions,
    may: "brand.manage",
    only: ["list"],
    perPage: 20,
    show: ({ id, version_number, published_at, published_by_name }) => ({
      id: Number(id),
      version_number,
      published_at,
      published_by_name,
    }),
  });

  app.post(`/api/${path}/:id/restore`, (c) => {
    brandFor(c, "brand.manage");
    const { id, siteId } = c.req.param();
    // A version of another site gets the same 404 as one that doesn't exist.
    if (versions(world).find(id)?.siteId !== siteId) throw new Refusal(404, "This version doesn't exist");
    const changes = { status: "published", published_snapshot_id: id, unpublished_reason: null } as const;
    return c.json({ data: showSite(world, sites(world).change(siteId, changes)) });
  });
}
