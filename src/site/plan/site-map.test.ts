/*
 * Checks the plan's calculations without drawing anything: which place a tap finds, where names
 * stand, how the legend counts, where the map's camera goes and which names have room. The cases
 * share one plan and the small builders below, which take corners in plan units.
 */
import { expect, test } from "vitest";
import { cameraFor } from "./base-map";
import { anchorOf, pickSiteMapItemAt, type MapPoint, type MapShape } from "../map-geometry";
import { placeNames, readableNames } from "./readable-names";
import { buildSiteMapLegendEntries } from "../site-map-legend";

const plan = { width: 100, height: 100 };
/**
 * Shapes hold their corners as fractions of the plan, so [50, 70] becomes [0.5, 0.7]. The divisor
 * is the size of `plan` and must change with it.
 */
const place = (id: string, kind: MapShape["kind"], ...points: MapPoint[]) => ({
  id,
  kind,
  points: points.map(([x, y]): MapPoint => [x / 100, y / 100]),
});
const square = (id: string, from: number, to: number) =>
  place(id, "area", [from, from], [to, from], [to, to], [from, to]);

// The tolerance is 10, and a point is still found at one and a half times that: [50, 64] is 14
// from `near`, [50, 66] is 16 away and so falls to the line at 70.
test.each<[string, MapPoint, string | null]>([
  ["the nearer of two points", [50.4, 50], "near"],
  ["a point one and a half tolerances away", [50, 64], "near"],
  ["no point beyond that, but the line under it", [50, 66], "line"],
  ["the small area in the large one", [32, 22], "stall"],
  ["the large area round it", [85, 15], "zone"],
  ["nothing beside them all", [2, 98], null],
])("a tap finds %s", (_, spot, found) => {
  // `far` comes before `near`, so taking the first point within reach would fail. `undrawn` has no
  // corners and must not upset the search.
  const items = [
    square("zone", 10, 90),
    square("stall", 20, 35),
    place("undrawn", "area"),
    place("line", "line", [40, 70], [60, 70]),
    place("far", "point", [51, 50]),
    place("near", "point", [50, 50]),
  ];
  expect(pickSiteMapItemAt(items, spot, plan, 10)).toBe(found);
});

test("a name stands halfway along a line, and inside an area whose middle is outside it", () => {
  // The line is 60 + 40 = 100 long, so its half lies 50 along the first stretch.
  expect(anchorOf(place("", "line", [0, 0], [60, 0], [60, 40]))).toEqual([0.5, 0]);
  // An L whose arms are 20 wide; the middle of its bounds, [50, 50], is outside it.
  const corner = place("", "area", [0, 0], [100, 0], [100, 20], [20, 20], [20, 100], [0, 100]);
  const [x, y] = anchorOf(corner)!;
  expect(x < 0.2 || y < 0.2).toBe(true);
});

test("the legend counts places with the same symbol and words together", () => {
  const drawn = { kind: "point" as const, colour: null, itemType: null, name: "" };
  const toilets = ["Toilets", "toilets", "TOILETS"].map((itemType) => ({ ...drawn, icon: "toilets", itemType }));
  // Without an `itemType` the label comes from the callback for `water`, and from the name for the
  // oak, which has no icon.
  const items = [...toilets, { ...drawn, icon: "water" }, { ...drawn, icon: null, name: "Old oak", colour: "#123456" }];
  const entries = buildSiteMapLegendEntries(items, (icon) => `The ${icon}`);
  expect(entries.map(({ label, colour, count }) => [label, colour, count])).toEqual([
    ["Old oak", "#123456", 1],
    ["The water", "#0ea5e9", 1],
    ["Toilets", "#38bdf8", 3],
  ]);
});

test.each([
  [0, "north", [0, 0.01]],
  [90, "east", [0.01, 0]],
  [180, "south", [0, -0.01]],
])("the top of a plan that is turned by %i° lies to the %s", (rotation, _, [east, north]) => {
  // At the equator a hundredth of a degree is 1113.2 m both ways.
  const placement = { lat: 0, lng: 0, rotation, metres: 2226.4 };
  // The spot is 50 units above the middle, at 22.264 m each: 1113.2 m.
  const { center, zoom } = cameraFor(placement, [50, 0], { pixelsPerUnit: 4 }, plan);
  expect(center.lng).toBeCloseTo(east!, 6);
  expect(center.lat).toBeCloseTo(north!, 6);
  // 400 pixels for the plan's width.
  expect(156_543.034 / 2 ** zoom).toBeCloseTo(2226.4 / 400, 6);
});

test("a name that would lie across a neighbour's waits until the plan is seen larger, or its place is selected", () => {
  const places = [place("toilets", "point", [50, 50]), place("first aid", "point", [55, 50])];
  const names = placeNames(
    places.map((each) => ({ ...each, name: each.id })),
    plan,
  );
  // At 5 pixels per unit the names span 229 to 271 and 248 to 302, so they overlap; both are
  // points, and the earlier one wins.
  expect([...readableNames(names, 0.2)]).toEqual(["toilets"]);
  expect([...readableNames(names, 0.2, "first aid")]).toEqual(["first aid"]);
  // At 20 pixels per unit the names end at 1021 and begin at 1073.
  expect(readableNames(names, 0.05).size).toBe(2);
});
