/*
 * Manages tracking pixels for brands and for events with one table and one set of rules.
 * `addPixels` registers the same resource twice, and a row belongs to whichever owner's id it
 * carries. A further route lets somebody who works on an event read the pixels of the brand that
 * owns it.
 */
import { detectPixelPlatform, validatePixelSnippet } from "../../src/marketing/pixel-snippets.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";

interface PixelRow {
  id: string;
  brandId?: string;
  eventId?: string;
  platform: string;
  pixel_id: string;
  pixel_code: string;
}

const pixels = table<PixelRow>();

export function addPixelRoutes(api: Api): void {
  addPixels(api, "brand", "organizations/:brandId/pixels");
  addPixels(api, "event", "events/:eventId/pixels");
  api.app.get("/api/events/:eventId/organizations/:brandId/pixels", (c) => {
    // The right to the event is enough here. The brand comes from the event's owner, not from the
    // path, so another brand's id in the address changes nothing.
    const { ownerId } = eventFor(c, "event.marketing");
    return c.json({ data: pixels(api.world).all(({ brandId }) => brandId === ownerId) });
  });
}

/**
 * `owner` picks the permission, such as "brand.marketing", and names the owner in the refusal.
 */
function addPixels(api: Api, owner: "brand" | "event", path: string): void {
  addResource(api, {
    path,
    table: pixels,
    may: `${owner}.marketing`,
    fields: { platform: "", pixel_id: "", pixel_code: "" },
    check: ({ platform, pixel_id, pixel_code }, { others }) => {
      // Judges the snippet first, so the platform and duplicate checks below work on code that has
      // passed.
      const verdict = validatePixelSnippet(pixel_code, platform);
      if (!verdict.ok) throw new Refusal(422, verdict.reason);
      // Meta's snippets have no list of hosts to be held against.
      if (platform === "facebook" || platform !== detectPixelPlatform(pixel_code).platform)
        throw new Refusal(422, "This code can't be imported for its platform.");
      // The same id on another platform is no duplicate.
      if (others.some((other) => other.platform === platform && other.pixel_id === pixel_id))
        throw new Refusal(422, `This pixel is already set up for this ${owner}.`);
      return { pixel_id: !pixel_id && "Required" };
    },
    arrange: (rows) => rows,
    // Wraps the rows in `attributes.pixels`, unlike the event route above, which returns a bare
    // list.
    list: ({ rows }) => ({ data: { attributes: { pixels: rows } } }),
  });
}
