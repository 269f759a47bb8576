// Where the places of a site map lie. All points of a call are in one measure: parts of the plan, or its units.
import { polygonArea, polygonContains } from "d3-polygon";
import polylabel from "polylabel";

export type MapPoint = [x: number, y: number];

export interface MapShape {
  kind: "point" | "line" | "area";
  points: MapPoint[];
}

export const toPlanUnits = ([x, y]: MapPoint, { width, height }: { width: number; height: number }): MapPoint => [
  x * width,
  y * height,
];

const distance = ([x, y]: MapPoint, [otherX, otherY]: MapPoint) => Math.hypot(x - otherX, y - otherY);

/** Where a place's name and symbol stand: halfway along a line, and in an area as far from its sides as can be. */
export function anchorOf({ kind, points }: MapShape): MapPoint | undefined {
  const [first] = points;
  if (!first || kind === "point") return first;
  if (kind === "area" && points.length > 2) {
    const reach = Math.max(...points.map((point) => distance(point, first)));
    const [x, y] = polylabel([points], reach / 100);
    return [x, y];
  }
  const steps = points
    .slice(1)
    .map((end, index) => ({ from: points[index]!, end, length: distance(points[index]!, end) }));
  let left = steps.reduce((total, { length }) => total + length, 0) / 2;
  for (const { from, end, length } of steps) {
    if (left <= length && length > 0) {
      const part = left / length;
      return [from[0] + (end[0] - from[0]) * part, from[1] + (end[1] - from[1]) * part];
    }
    left -= length;
  }
  return first;
}

function distanceToSegment(spot: MapPoint, from: MapPoint, end: MapPoint): number {
  const [dx, dy] = [end[0] - from[0], end[1] - from[1]];
  const along = ((spot[0] - from[0]) * dx + (spot[1] - from[1]) * dy) / (dx * dx + dy * dy || 1);
  const part = Math.min(1, Math.max(0, along));
  return distance(spot, [from[0] + dx * part, from[1] + dy * part]);
}

type Side = [from: MapPoint, end: MapPoint];

const sidesOf = ({ kind, points }: MapShape): Side[] => {
  const [first, ...others] = points;
  if (!first) return [];
  return [...(others.length ? others : [first]), ...(kind === "area" ? [first] : [])].map((end, index) => [
    points[index]!,
    end,
  ]);
};

const sideOfLine = ([[x, y], [endX, endY]]: Side, [spotX, spotY]: MapPoint) =>
  Math.sign((endX - x) * (spotY - y) - (endY - y) * (spotX - x));

/** Lines that only touch don't cross. */
const doCross = (one: Side, other: Side) =>
  sideOfLine(one, other[0]) * sideOfLine(one, other[1]) < 0 &&
  sideOfLine(other, one[0]) * sideOfLine(other, one[1]) < 0;

/** An area such as a bow tie, which has no inside that could be told from its outside. */
export function hasCrossingSides(points: MapPoint[]): boolean {
  const sides = sidesOf({ kind: "area", points });
  return sides.some((side, index) => sides.slice(index + 1).some((other) => doCross(side, other)));
}

/** A move of the whole shape that leaves it on the plan. One that lies outside can come back. */
export function stepOnPlan(points: MapPoint[], step: MapPoint): MapPoint {
  const within = (by: number, axis: 0 | 1) => {
    const ats = points.map((point) => point[axis]);
    return Math.min(Math.max(0, 1 - Math.max(...ats)), Math.max(Math.min(0, -Math.min(...ats)), by));
  };
  return [within(step[0], 0), within(step[1], 1)];
}

/** How far apart two places are where they come closest: nothing where they touch, or one stands in the other. */
export function gapBetween(one: MapShape, other: MapShape): number {
  const holds = (outer: MapShape, { points: [spot] }: MapShape) => !!spot && isInside(spot, outer);
  const [sides, otherSides] = [sidesOf(one), sidesOf(other)];
  if (holds(one, other) || holds(other, one)) return 0;
  if (sides.some((side) => otherSides.some((each) => doCross(side, each)))) return 0;
  const reach = (spots: MapPoint[], lines: Side[]) =>
    spots.flatMap((spot) => lines.map(([from, end]) => distanceToSegment(spot, from, end)));
  return Math.min(...reach(one.points, otherSides), ...reach(other.points, sides));
}

export const isInside = (spot: MapPoint, { kind, points }: MapShape): boolean =>
  kind === "area" && points.length > 0 && polygonContains(points, spot);

/** How well a place fits a tap: its rank, and its distance or size among those of one rank. */
function fitOf(spot: MapPoint, shape: MapShape, tolerance: number): [rank: number, size: number] | undefined {
  const { kind, points } = shape;
  if (kind === "area") return isInside(spot, shape) ? [2, Math.abs(polygonArea(points))] : undefined;
  if (kind === "point") {
    const away = points[0] ? distance(spot, points[0]) : Infinity;
    return away <= tolerance * 1.5 ? [0, away] : undefined;
  }
  const away = Math.min(...points.slice(1).map((end, index) => distanceToSegment(spot, points[index]!, end)));
  return away <= tolerance ? [1, away] : undefined;
}

/**
 * The place under a tap, which is in plan units like the tolerance. Points win over lines and lines over areas; of
 * several areas the smallest wins, so that a stall is found before the zone round it.
 */
export function pickSiteMapItemAt(
  items: readonly (MapShape & { id: string })[],
  spot: MapPoint,
  plan: { width: number; height: number },
  tolerance: number,
): string | null {
  let best: { id: string; fit: [number, number] } | undefined;
  for (const { id, kind, points } of items) {
    const fit = fitOf(spot, { kind, points: points.map((point) => toPlanUnits(point, plan)) }, tolerance);
    if (fit && (!best || fit[0] < best.fit[0] || (fit[0] === best.fit[0] && fit[1] < best.fit[1]))) best = { id, fit };
  }
  return best?.id ?? null;
}
