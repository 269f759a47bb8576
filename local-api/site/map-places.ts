/*
 * Holds the places drawn on each event's site map and the map itself, and answers questions about
 * how they lie. Points are fractions of the plan's size, so shapes fit whatever its pixels are. A
 * trader's pitch is tied to its trader by `sales_vendor_id`, and a zone is worked out from the
 * shapes each time instead of being stored.
 */
import { anchorOf, isInside, type MapPoint, type MapShape } from "../../src/site/map-geometry.ts";
import { enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { seedMapPlaces, seedSiteMaps } from "./seed-map.ts";

export const mapPlaceFields = {
  kind: "point" as MapShape["kind"],
  /** Parts of the plan's width and height. */
  points: [] as MapPoint[],
  name: "",
  icon: noText,
  colour: noText,
  item_type: noText,
  quantity: noNumber,
  notes: noText,
  stage_id: noNumber,
  /** The trader on this pitch. */
  sales_vendor_id: noNumber,
  department_id: noNumber,
  is_public: false,
};

export const mapPlaces = workspaceTable(mapPlaceFields, seedMapPlaces);
export type MapPlaceRow = WorkspaceRow & typeof mapPlaceFields;

export const siteMapFields = {
  plan: null as { image_url: string; width: number; height: number } | null,
  base_map: null as object | null,
  scale: null as { a: MapPoint; b: MapPoint; metres: number } | null,
  is_published: false,
  public_out_of_date: false,
};

/** One for each event that has begun to draw. */
export const siteMaps = workspaceTable(siteMapFields, seedSiteMaps);

/** Pitches in rows over a plan of their own, for measuring. */
export function addManyPlaces(world: World, eventId: string, count: number): void {
  const plan = { image_url: "", width: 3000, height: 2000 };
  enter(world, "site_map", siteMaps, { ...siteMapFields, plan, eventId });
  for (let place = 0; place < count; place++) {
    // Twenty-five pitches to a row and twenty rows to the plan, so 500 fill it. The pitch at index
    // 30 starts at x 5/25 = 0.2 and y 1/20 = 0.05; a side of 0.03 leaves gaps between neighbours.
    const [x, y] = [(place % 25) / 25, Math.floor(place / 25) / 20];
    const points: MapPoint[] = [
      [x, y],
      [x + 0.03, y],
      [x + 0.03, y + 0.03],
      [x, y + 0.03],
    ];
    const pitch = { name: `Pitch ${place + 1}`, kind: "area" as const, icon: "trader", points };
    enter(world, "site_map_item", mapPlaces, { ...mapPlaceFields, ...pitch, eventId });
  }
}

export const placesOf = (world: World, eventId: string): MapPlaceRow[] =>
  mapPlaces(world).all((place) => place.eventId === eventId);

/**
 * The first place with this trader counts if there are several; null means that the trader has no
 * pitch yet.
 */
export const pitchOf = (world: World, trader: { id: string; eventId: string }): MapPlaceRow | null =>
  placesOf(world, trader.eventId).find(({ sales_vendor_id }) => sales_vendor_id === Number(trader.id)) ?? null;

/** The smallest area that holds a place and is no pitch itself. */
export function zoneOf(world: World, place: MapPlaceRow): { id: number; name: string } | undefined {
  const anchor = anchorOf(place);
  // The size of the box around the shape, not of the shape itself: a triangle 0.2 wide and 0.1
  // high counts as 0.02.
  const size = ({ points }: MapPlaceRow) => {
    const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)];
    return (Math.max(...xs) - Math.min(...xs)) * (Math.max(...ys) - Math.min(...ys));
  };
  // Without an anchor nothing passes the filter, so the place has no zone.
  const [zone] = placesOf(world, place.eventId)
    .filter((area) => area !== place && area.icon !== "trader" && !!anchor && isInside(anchor, area))
    .toSorted((one, other) => size(one) - size(other));
  return zone && { id: Number(zone.id), name: zone.name };
}
