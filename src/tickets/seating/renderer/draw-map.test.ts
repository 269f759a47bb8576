/*
 * Checks the drawn map through its scene objects and items, with no canvas or font: stub glyphs go
 * into a real pen, and drawMap builds the scene from a small hall. The cases cover where lettering
 * and areas land, how statuses, painting and groups change items in place, and how tiers get
 * colours. Most expected numbers follow from the scale and centre that the draw helper sets.
 */
import { Box3, Color, InstancedMesh } from "three";
import { expect, test } from "vitest";
import { drawMap } from "./draw-map";
import type { DrawingMode } from "./drawing";
import type { Glyphs, Picture } from "./glyphs";
import { Pen } from "./pen";
import { DEFAULT_OPTIONS } from "./scene";
import { COLORS, placesOf, TIER_COLORS, type MapObject, type SeatMapData } from "./seat-map-data";

/**
 * Only the size of a picture is filled in; the cast covers the rest of the canvas or image.
 */
const blank = { width: 1, height: 1 } as Picture;
const glyphs: Glyphs = { text: () => blank, icon: () => blank, picture: async () => blank };

/**
 * The zero matters: drawMap keeps only objects whose deleted is exactly 0.
 */
const object = (id: string, type: string, more?: Partial<MapObject>) => ({ id, type, deleted: 0, x: 0, y: 0, ...more });
/**
 * One row of two seats, 30 and 60 to the right of the section. The first part of a seat's id is
 * its group's id.
 */
const rows = (id: string) => [{ children: [1, 2].map((at) => ({ id: `${id}-1-${at}`, cx: at * 30, cy: 0 })) }];
const group = (id: string, tier: string) => {
  return {
    id,
    tier,
    label: `Group ${id}`,
    groups: [{ label: "A", units: ["1", "2"].map((label) => ({ tier, label })) }],
  };
};
/**
 * Section 1 has tier 7 and standing area 2 has tier 8, so the order of the objects also fixes the
 * order in which tiers get colours.
 */
const hall: SeatMapData = {
  seatmap: [object("1", "section", { children: rows("1") }), object("2", "standing", { width: 10, height: 10 })],
  seatGroups: [group("1", "7"), group("2", "8")],
};

function draw(data: SeatMapData, mode?: DrawingMode) {
  // With scale 2 and centre (10, 20), the map's (0, 0) lands at ((0 - 10) * 2, (20 - 0) * 2) =
  // (-20, 40). A label 24 units lower lands at y = (20 - 24) * 2 = -8.
  const pen = new Pen(2, { ...DEFAULT_OPTIONS, backgroundColor: "#fff", center_x: 10, center_y: 20 }, glyphs);
  return drawMap(pen, data, { ...mode, stageLabel: "Stage" });
}

// The ring gives only label_x, so its label stays at the default spot; a place of its own needs
// both numbers.
test.for<[string, Partial<MapObject>, string[]]>([
  ["a plain stage", {}, ["icon microphone -20,40", "text Stage -20,-8"]],
  ["a ring, which has no icon", { stencil: "ring", label: "Ring", label_x: 5 }, ["text Ring -20,-8"]],
  [
    "a label with its own place",
    { stencil: "dj", label_x: 5, label_y: 6 },
    ["icon headphones -20,40", "text Stage 10,12"],
  ],
  ["a deleted object", { deleted: 1 }, []],
  ["an unknown kind", { type: "fountain" }, []],
  ["standing admission", { type: "general_admission_section" }, ["icon person -20,40", "text Group 1 -20,-8"]],
])("lettering of %s", async ([, more, expected]) => {
  // The type in the case replaces "stencil", since the extra fields are spread last.
  const { pen } = await draw({ ...hall, seatmap: [object("1", "stencil", more)] });
  // Texts and icons carry names, while the background rectangles don't and drop out here.
  const lettering = pen.root.children.filter(({ name }) => name);
  expect(lettering.map(({ name, position }) => `${name} ${position.x},${position.y}`)).toEqual(expected);
});

// Expected corners are the least x and y, then the greatest. The plain rectangle covers 0 to 100
// across and -10 to 50 down, which gives -20 to 180 and 60 to -60 in the scene.
test.for<[Partial<MapObject>, number[]]>([
  [{ standingAreaShape: "rect" }, [-20, -60, 180, 60]],
  [{ standingAreaShape: "ring" }, [-20, -60, 180, 60]],
  [{ standingAreaShape: "oval" }, [-20, -60, 180, 60]],
  [{ standingAreaShape: "oval", rect_type: "top_rect" }, [-20, 20, 180, 140]],
  [{ standingAreaShape: "rect", rotation: 90 }, [-40, 40, 80, 240]],
  [{ standingAreaShape: "multiple_rects", rects: [{ x: 10, y: 0, width: 20, height: 10 }] }, [80, -10, 120, 10]],
])("a standing area of %j lies where its map says", async ([shape, corners]) => {
  // The label is hidden because its mesh would count towards the bounding box.
  const size = { x: 50, y: 20, width: 100, height: 60, inner_width: 40, inner_height: 20, hideSectionLabel: true };
  const { pen } = await draw({ ...hall, seatmap: [object("2", "standing", { ...size, ...shape })] });
  const { min, max } = new Box3().setFromObject(pen.root);
  expect([min.x, min.y, max.x, max.y].map(Math.round)).toEqual(corners);
});

test("a painted seat keeps its colour through a new status, and takes the status's when it is restored", async () => {
  const drawing = await draw(hall);
  // The round seats share one instanced mesh, and instance 0 is the first seat, 1-1-1.
  const mesh = [...drawing.targets.keys()].find((target) => target instanceof InstancedMesh)!;
  const shown = () => {
    const color = new Color();
    mesh.getColorAt(0, color);
    return `#${color.getHexString()}`;
  };
  // An id that matches no seat is passed over without an error.
  drawing.recolorSeats(
    [
      { seatId: "1-1-1", color: "#123456" },
      { seatId: "none", color: "#000" },
    ],
    [],
  );
  // The status is stored although the painted colour hides it, which is why restoring the seat
  // shows the blocked colour.
  drawing.statusesUpdate({ "1-1-1": "blocked" });
  expect(shown()).toBe("#123456");
  drawing.recolorSeats([], [{ seatId: "1-1-1" }]);
  expect(shown()).toBe(COLORS.BLOCKED);

  // Group ids may be numbers; they are compared as strings. Seat 1-1-1 belongs to group 1, so
  // activating only group 2 disables it, and an empty list enables all seats again.
  drawing.activateGroups([2]);
  expect(drawing.seats.get("1-1-1")?.isClickable).toBe(false);
  drawing.activateGroups([]);
  expect(drawing.seats.get("1-1-1")?.isClickable).toBe(true);
});

test("blocks and standing areas can be clicked only while they have a free place", async () => {
  const corner = { x: 0, y: 0 };
  const edges = {
    topLeft: corner,
    topRight: { x: 9, y: 0 },
    bottomRight: { x: 9, y: -9 },
    bottomLeft: { x: 0, y: -9 },
  };
  // With block edges given, section 1 is drawn as one block, so the areas are the block and then
  // the standing area.
  const drawing = await draw({ ...hall, blocks: { 1: { edges } } });
  const states = () => [...drawing.areas.values()].map((area) => [area.status, area.isClickable]);
  // The status of 12-1 belongs to group 12 and must not count for group 1 or 2, however alike the
  // ids look.
  drawing.statusesUpdate({ "1-1-1": "booked", "1-1-2": "available", "2-1": "blocked", "12-1": "available" });
  expect(states()).toEqual([
    ["available", true],
    ["blocked", false],
  ]);
  // A blocked place leaves a block booked; only a standing area takes over the blocked status.
  drawing.statusesUpdate({ "1-1-1": "booked", "1-1-2": "blocked", "2-1": "available" });
  expect(states()).toEqual([
    ["booked", false],
    ["available", true],
  ]);
});

test("when ticket types are assigned, tiers have their colours and all but the chosen one fade", async () => {
  // Tier 7 is met first and takes the first colour, tier 8 the second. Since 7 is selected, the
  // area of tier 8 fades to 0.3.
  const drawing = await draw(hall, { enableTicketTypeAssign: true, selectedTierId: "7" });
  expect(drawing.seats.get("1-1-1")).toMatchObject({ color: TIER_COLORS[0], opacity: 1 });
  expect(drawing.areas.get("2")).toMatchObject({ color: TIER_COLORS[1], opacity: 0.3 });
});

test("places are named as tickets name them", () => {
  expect(placesOf(hall, ["1-1-1", "2-1", "21-1"]).map(({ name }) => name)).toEqual([
    "Group 1 A1",
    "Group 1 A2",
    "Group 2 1",
  ]);
});
