import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";

interface PixelRow {
  id: string;
  brandId?: string;
  eventId?: string;
  platform: string;
  pixel_id: string;
  pixel_code: string;
}

export const pixels = table<PixelRow>();

export function addPixelRoutes(api: Api): void {
  addPixels(api, "brand", "organizations/:brandId/pixels");
  addPixels(api, "event", "events/:eventId/pixels");
}

function addPixels(api: Api, owner: "brand" | "event", path: string): void {
  addResource(api, {
    path,
    table: pixels,
    may: `${owner}.marketing`,
    fields: { platform: "", pixel_id: "", pixel_code: "" },
    check: ({ platform, pixel_id }, { others }) => {
      if (others.some((other) => other.platform === platform && other.pixel_id === pixel_id))
        throw new Refusal(422, `This pixel is already set up for this ${owner}.`);
      return { platform: !platform && "Required", pixel_id: !pixel_id && "Required" };
    },
    arrange: (rows) => rows,
    list: ({ rows }) => ({ data: { attributes: { pixels: rows } } }),
  });
}
