// A maps service that draws countries and markers, and searches no places.
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { compress } from "hono/compress";
import type { Api } from "../api.ts";
import { PLACES } from "../sales/customers.ts";
import { installMaps, type Atlas } from "./maps-client.ts";

export const MAPS_SCRIPT_PATH = "/_outside/maps/client.js";
export const STILL_MAPS_PATH = "/_outside/maps/still";

/**
 * Side of the square world in the script's units; the projection and the atlas must share it.
 */
const SIZE = 16_384;

/**
 * Turns the function into its own source and calls it on the atlas. The source loses its module's
 * scope in the browser, so what it needs must come through the atlas.
 */
async function writeScript(): Promise<string> {
  const [{ geoMercator, geoPath }, { feature }] = await Promise.all([import("d3-geo"), import("topojson-client")]);
  const file = createRequire(import.meta.url).resolve("world-atlas/countries-50m.json");
  const topology = JSON.parse(await readFile(file, "utf8"));
  const { features } = feature(topology, topology.objects.countries) as unknown as GeoJSON.FeatureCollection;
  // A Mercator world is 2π times its scale wide, so this makes 360 degrees span exactly 16384
  // units. The shift below puts latitude 0, longitude 0 at 8192, 8192 and the left edge at 0.
  const projection = geoMercator().scale(SIZE / 2 / Math.PI);
  const path = geoPath(projection.translate([SIZE / 2, SIZE / 2])).digits(1);
  const atlas: Atlas = {
    size: SIZE,
    countries: features.map((country) => ({ outline: path(country) ?? "", box: path.bounds(country).flat() })),
    cities: PLACES.map(({ city, latitude, longitude }) => ({ name: city, lat: latitude, lng: longitude })),
  };
  return `(${installMaps})(${JSON.stringify(atlas)})`;
}

/** Streets of a place that doesn't exist. */
const STILL_MAP = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 640" width="1280" height="1280">
<rect width="640" height="640" fill="#eef0e6"/><path d="M0 500Q320 440 640 540V640H0Z" fill="#bcd7e6"/>
<path d="M-10 130L650 90M-10 420L650 380M120-10L170 650M520-10L470 650" stroke="#fff" stroke-width="18"/></svg>`;

/**
 * Holds the promise and not the text, so requests that arrive during the first build share it.
 */
let script: Promise<string> | undefined;

export function addMaps({ app }: Api): void {
  app.get(STILL_MAPS_PATH, (c) => c.body(STILL_MAP, 200, { "Content-Type": "image/svg+xml" }));
  // Must be registered before the route, since Hono runs handlers in that order.
  app.use(MAPS_SCRIPT_PATH, compress());
  app.get(MAPS_SCRIPT_PATH, async (c) =>
    c.body(await (script ??= writeScript()), 200, {
      "Content-Type": "text/javascript",
      "Cache-Control": "max-age=3600",
    }),
  );
}
