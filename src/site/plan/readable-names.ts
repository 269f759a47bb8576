import { anchorOf, toPlanUnits, type MapPoint, type MapShape } from "../map-geometry";

interface PlacedName {
  id: string;
  kind: MapShape["kind"];
  letters: number;
  anchor: MapPoint;
  /** How wide the place itself is. */
  across: number;
}

type NamedShape = MapShape & { id: string; name: string };

interface Plan {
  width: number;
  height: number;
}

function placeName({ id, kind, points, name }: NamedShape, plan: Plan): PlacedName[] {
  const corners = points.map((point) => toPlanUnits(point, plan));
  const anchor = anchorOf({ kind, points: corners });
  const xs = corners.map(([x]) => x);
  return anchor ? [{ id, kind, letters: name.length, anchor, across: Math.max(...xs) - Math.min(...xs) }] : [];
}

/** The middle of an area takes long to find, and with each step of a drag only the dragged place is a new one. */
const placed = new WeakMap<NamedShape, Plan & { names: PlacedName[] }>();

/** Where the names of places stand, in the plan's units. */
export const placeNames = (items: readonly NamedShape[], { width, height }: Plan): PlacedName[] =>
  items.flatMap((item) => {
    let known = placed.get(item);
    if (known?.width !== width || known.height !== height) {
      known = { width, height, names: placeName(item, { width, height }) };
      placed.set(item, known);
    }
    return known.names;
  });

type Box = [left: number, top: number, right: number, bottom: number];

const meet = (one: Box, other: Box): boolean =>
  one[0] < other[2] && other[0] < one[2] && one[1] < other[3] && other[1] < one[3];

/** In pixels, as places are drawn. */
const LETTER_WIDTH = 6;
const DISC = 12;
const BELOW = { point: 24, line: 4, area: 4 };

/**
 * The places whose names have room at this size of the map. The others' would lie across a symbol or another name, or
 * beyond their own small area, until the plan is seen larger.
 */
export function readableNames(
  names: readonly PlacedName[],
  pixelSize: number,
  selectedId?: string | null,
): ReadonlySet<string> {
  const drawn = names.map(({ id, kind, letters, anchor, across }) => {
    const [x, y] = [anchor[0] / pixelSize, anchor[1] / pixelSize];
    const [half, line] = [(letters * LETTER_WIDTH) / 2, y + BELOW[kind]];
    const isSelected = id === selectedId;
    return {
      id,
      isSelected,
      rank: isSelected ? -1 : ["point", "area", "line"].indexOf(kind),
      fits: kind !== "area" || across / pixelSize >= 2 * half,
      name: [x - half, line - 9, x + half, line + 2] as Box,
      disc: kind === "point" && ([x - DISC, y - DISC, x + DISC, y + DISC] as Box),
    };
  });
  const discs = drawn.filter(({ disc }) => disc);
  const shown: typeof drawn = [];
  for (const next of drawn.toSorted((one, other) => one.rank - other.rank)) {
    const isFree = () =>
      !shown.some(({ name }) => meet(name, next.name)) &&
      !discs.some(({ id, disc }) => disc && id !== next.id && meet(disc, next.name));
    if (next.isSelected || (next.fits && isFree())) shown.push(next);
  }
  return new Set(shown.map(({ id }) => id));
}
