import { anchorOf, isInside, type MapShape } from "./map-geometry.ts";

type Area = MapShape & { icon: string | null; name: string };

/** An area with a trader's symbol, or one that is called a pitch. */
export const isPitch = ({ kind, icon, name }: Pick<Area, "kind" | "icon" | "name">): boolean =>
  kind === "area" && (icon === "trader" || /^pitch\b/i.test(name));

/** The areas that traders can be put on, and the zones, which have pitches inside. */
export function partAreas<Place extends Area>(places: readonly Place[]): { pitches: Place[]; zones: Place[] } {
  const spots = places.filter(isPitch).map((pitch) => ({ pitch, spot: anchorOf(pitch) }));
  const areas = places.filter(({ kind }) => kind === "area");
  const zones = areas.filter((area) =>
    spots.some(({ pitch, spot }) => pitch !== area && !!spot && isInside(spot, area)),
  );
  return { zones, pitches: areas.filter((area) => !zones.includes(area)) };
}
