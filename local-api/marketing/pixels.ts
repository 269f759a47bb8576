import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";

interface PixelRow {
  id: string;
  brandId: string;
  platform: string;
  pixel_id: string;
  pixel_code: string;
}

export const pixels = table<PixelRow>();

export function addPixelRoutes(api: Api): void {
  addResource(api, {
    path: "organizations/:brandId/pixels",
    table: pixels,
    may: "brand.marketing",
    fields: { platform: "", pixel_id: "", pixel_code: "" },
    check: ({ platform, pixel_id }, { others }) => {
      const isKnown = others.some((other) => other.platform === platform && other.pixel_id === pixel_id);
      return {
        platform: !platform && "Required",
        pixel_id: pixel_id ? isKnown && "This pixel is already set up for this brand." : "Required",
      };
    },
    arrange: (rows) => rows,
    list: ({ rows }) => ({ data: { attributes: { pixels: rows } } }),
  });
}
