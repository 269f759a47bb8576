/*
 * Checks which item a tap on the map picks and where an item's name stands. The helpers divide by
 * 100, as items store parts of the plan while taps use its own units.
 */
import { expect, test } from "vitest";
import { anchorOf, pickSiteMapItemAt, type MapPoint, type MapShape } from "./map-geometry";

const plan = { width: 100, height: 100 };
const place = (id: string, kind: MapShape["kind"], ...points: MapPoint[]) => ({
  id,
  kind,
  points: points.map(([x, y]): MapPoint => [x / 100, y / 100]),
});
const square = (id: string, from: number, to: number) =>
  place(id, "area", [from, from], [to, from], [to, to], [from, to]);

// With a tolerance of 10, a point wins up to 15 away: at [50, 64] it is 14 off and still beats the
// line, which is only 6 off.
test.each<[string, MapPoint, string | null]>([
  ["the nearer of two points", [50.4, 50], "near"],
  ["a point one and a half tolerances away", [50, 64], "near"],
  ["no point beyond that, but the line under it", [50, 66], "line"],
  ["the small area in the large one", [32, 22], "stall"],
  ["the large area round it", [85, 15], "zone"],
  ["nothing beside them all", [2, 98], null],
])("a tap finds %s", (_, spot, found) => {
  const items = [
    square("zone", 10, 90),
    square("stall", 20, 35),
    place("line", "line", [40, 70], [60, 70]),
    place("far", "point", [51, 50]),
    place("near", "point", [50, 50]),
  ];
  expect(pickSiteMapItemAt(items, spot, plan, 10)).toBe(found);
});

test("a name stands halfway along a line, and inside an area whose middle is outside it", () => {
  // The line is 100 long, so halfway is 50 along its first stretch.
  expect(anchorOf(place("", "line", [0, 0], [60, 0], [60, 40]))).toEqual([0.5, 0]);
  // Its arms are 20 wide, so the middle of the plan lies outside it.
  const corner = place("", "area", [0, 0], [100, 0], [100, 20], [20, 20], [20, 100], [0, 100]);
  const [x, y] = anchorOf(corner)!;
  expect(x < 0.2 || y < 0.2).toBe(true);
});
