/*
 * Turns blocks and standing areas of the map into meshes. Each drawing function builds a shape,
 * adds it to the pen's root and registers it with the drawing, so that later status changes
 * repaint it and the pointer can find it. Labels are drawn apart from the shape, so repainting
 * leaves them alone. Sizes and points come in map units and are scaled here or by the pen; in the
 * scene, y grows upwards.
 */
import { Mesh, Shape, ShapeGeometry, Vector2, type Object3D } from "three";
import type { Drawing } from "./drawing";
import type { ItemFacts } from "./map-item";
import { cornersOf, groupOf, placed, type Pen } from "./pen";
import {
  COLORS,
  SEAT_GROUP_TYPES,
  type MapObject,
  type Point,
  type SeatGroup,
  type SeatMapData,
} from "./seat-map-data";

/**
 * An area stands for its whole group, so its id is also the group id. Ids become strings because
 * the drawing looks areas up by string keys.
 */
function factsOf({ id }: MapObject, { label }: SeatGroup, facts: Pick<ItemFacts, "sgType" | "tierId" | "centre">) {
  return { ...facts, id: String(id), sgId: String(id), label, sectionLabel: label, rowLabel: label };
}

type Edges = NonNullable<SeatMapData["blocks"]>[string]["edges"];

/** A block is placed without the shift to the map's centre, and its corners grow upwards. */
export function drawBlock(drawing: Drawing, block: MapObject, group: SeatGroup, edges: Edges): void {
  const { pen } = drawing;
  const corners = [edges.topLeft, edges.topRight, edges.bottomRight, edges.bottomLeft].map(({ x, y }) =>
    new Vector2(x, y).multiplyScalar(pen.scale),
  );
  // The outline is a child of the mesh, so it moves with it and is reached when the registered
  // shape is repainted.
  const shape = new Mesh(new ShapeGeometry(new Shape(corners))).add(pen.outline(corners, COLORS.BOOKED));
  pen.root.add(placed(shape, pen.offset(block)));
  // Adds a quarter of each of the four corners to the block's position. The sum starts from a
  // fresh vector because addScaledVector changes the one it is called on.
  const centre = corners.reduce((sum, corner) => sum.addScaledVector(corner, 1 / 4), new Vector2().copy(pen.at(block)));
  // The first unit of the first row speaks for the whole block. Without one the tier is "", for
  // which no tier colour is set aside.
  const tierId = String(group.groups?.[0]?.units[0]?.tier ?? "");
  drawing.registerShape(factsOf(block, group, { sgType: SEAT_GROUP_TYPES.BLOCK, tierId, centre }), shape);
  pen.text(group.label, centre, { color: "#000", size: 12 });
}

function piecesOf(pen: Pen, area: MapObject): Object3D[] {
  const { x, y, width = 0, height = 0, inner_width: innerWidth = 0, inner_height: innerHeight = 0 } = area;
  // Thickness of the frame around the opening: 100 by 60 with an opening of 40 by 20 gives a band
  // of 20 and a side of 30.
  const [band, side] = [(height - innerHeight) / 2, (width - innerWidth) / 2];
  // An oval with its band at the top is the usual one mirrored in y, position included, so all
  // pieces and outlines must use the same sign.
  const flip = area.standingAreaShape === "oval" && area.rect_type === "top_rect" ? -1 : 1;
  // Offsets run from the area's middle to the piece's middle, in map units.
  const piece = (dx: number, dy: number, across: number, down: number, outline?: string) =>
    placed(pen.rectangle(across, down, COLORS.BOOKED, outline), pen.offset({ x: x + dx, y: flip * (y + dy) }));
  const outline = (points: Point[], rotation?: number) => {
    const scaled = points.map((point) => pen.offset({ x: point.x, y: flip * point.y }));
    return placed(pen.outline(scaled, COLORS.BOOKED), pen.offset({ x, y: flip * y }), rotation);
  };
  // With an opening 40 wide and sides of 30, the sides lie at -35 and 35, each reaching from 20 to
  // 50 away from the middle. They take the full height, so they overlap the bands at the corners.
  const sides = () => [-1, 1].map((way) => piece((way * (innerWidth + side)) / 2, 0, side, height));
  const bandAt = (way: number) => piece(0, (way * (innerHeight + band)) / 2, width, band);

  switch (area.standingAreaShape) {
    case "ring": {
      const outlines = [cornersOf(width, height), cornersOf(innerWidth, innerHeight)].map((each) => outline(each));
      // The rectangles get no outline of their own; the outer and inner edges are added instead,
      // which leaves the seams between pieces unlined.
      return [bandAt(-1), bandAt(1), ...sides(), ...outlines];
    }
    case "oval": {
      const [right, bottom] = [width / 2, height / 2];
      const half = [
        { x: right, y: bottom },
        { x: right, y: -bottom },
        { x: right - side, y: -bottom },
        { x: right - side, y: bottom - side },
      ];
      // The right half is mirrored in reverse order, so the points form one continuous path around
      // the U instead of crossing it.
      const whole = [...half, ...half.toReversed().map((point) => ({ ...point, x: -point.x }))];
      return [bandAt(1), ...sides(), outline(whole, flip < 0 ? area.rotation : 0)];
    }
    case "multiple_rects":
      // Each rectangle's position is relative to the area's. Without rectangles the group is
      // empty, but the area is still registered and labelled.
      return (area.rects ?? []).map((rect) => piece(rect.x, rect.y, rect.width, rect.height, COLORS.BOOKED));
    default:
      return [piece(0, 0, width, height, COLORS.BOOKED)];
  }
}

/** In the middle of the area, or of its band where it has an opening; relative to the map's point (0, 0). */
function labelSpotOf({ scale }: Pen, area: MapObject): Point {
  const { x, y, height = 0, inner_height: inner = 0, rotation = 0 } = area;
  // Middle of the band: y 20, height 60 and opening 20 give 20 + (20 + 20) / 2 = 40, which is -40
  // in the scene, or 40 for a band at the top.
  const inBand = (y + (inner + (height - inner) / 2) / 2) * (area.rect_type === "top_rect" ? 1 : -1);
  const spot =
    Math.abs(rotation) === 90 ? { x: (y * rotation) / 90, y: (x * rotation) / 90 } : { x, y: inner ? inBand : -y };
  // The label's own shift is added after the turn, so it follows the scene's axes and label_y
  // grows upwards.
  return { x: (spot.x + (area.label_x ?? 0)) * scale, y: (spot.y + (area.label_y ?? 0)) * scale };
}

export function drawStandingArea(drawing: Drawing, area: MapObject, group: SeatGroup): void {
  const { pen } = drawing;
  const origin = pen.at({ x: 0, y: 0 });
  // The pieces already carry the area's position, so the group sits at the map's point (0, 0) and
  // the rotation turns the area around that point, not around its own middle.
  const shape = placed(groupOf(...piecesOf(pen, area)), origin, area.rotation);
  const centre = new Vector2().copy(labelSpotOf(pen, area)).add(origin);
  pen.root.add(shape);
  const tierId = String(group.tier ?? "");
  drawing.registerShape(factsOf(area, group, { sgType: SEAT_GROUP_TYPES.STANDING, tierId, centre }), shape);

  // Comes after the registration, so an area with a hidden label still takes statuses and clicks.
  if (area.hideSectionLabel) return;
  for (const spot of area.labelPositions ?? [])
    pen.text(group.label, pen.at(spot), { color: "#000", size: area.size ?? 15, rotation: spot.rotation });
  const look = { color: "#000", opacity: 0.9, size: (area.size ?? 12) * pen.scale, rotation: area.label_rotation };
  // Even an empty list of label positions suppresses this single label.
  if (!area.labelPositions) pen.text(group.label, centre, look);
}
