// A maps service that draws countries and markers, and searches no places.
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { compress } from "hono/compress";
import type { Api } from "../api.ts";
import { PLACES } from "../sales/customers.ts";
import { installMaps, type Atlas } from "./maps-client.ts";

export const MAPS_SCRIPT_PATH = "/_outside/maps/client.js";

const SIZE = 16_384;

async function writeScript(): Promise<string> {
  const [{ geoMercator, geoPath }, { feature }] = await Promise.all([import("d3-geo"), import("topojson-client")]);
  const file = createRequire(import.meta.url).resolve("world-atlas/countries-50m.json");
  const topology = JSON.parse(await readFile(file, "utf8"));
  const { features } = feature(topology, topology.objects.countries) as unknown as GeoJSON.FeatureCollection;
  const projection = geoMercator().scale(SIZE / 2 / Math.PI);
  const path = geoPath(projection.translate([SIZE / 2, SIZE / 2])).digits(1);
  const atlas: Atlas = {
    size: SIZE,
    countries: features.map((country) => ({ outline: path(country) ?? "", box: path.bounds(country).flat() })),
    cities: PLACES.map(({ city, latitude, longitude }) => ({ name: city, lat: latitude, lng: longitude })),
  };
  return `(${installMaps})(${JSON.stringify(atlas)})`;
}

let script: Promise<string> | undefined;

export function addMaps({ app }: Api): void {
  app.use(MAPS_SCRIPT_PATH, compress());
  app.get(MAPS_SCRIPT_PATH, async (c) =>
    c.body(await (script ??= writeScript()), 200, {
      "Content-Type": "text/javascript",
      "Cache-Control": "max-age=3600",
    }),
  );
}
