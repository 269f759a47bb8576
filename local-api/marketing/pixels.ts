import { Refusal } from "../answers.ts";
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
      if (others.some((other) => other.platform === platform && other.pixel_id === pixel_id))
        throw new Refusal(422, "This pixel is already set up for this brand.");
      return { platform: !platform && "Required", pixel_id: !pixel_id && "Required" };
    },
    arrange: (rows) => rows,
    list: ({ rows }) => ({ data: { attributes: { pixels: rows } } }),
  });
}
