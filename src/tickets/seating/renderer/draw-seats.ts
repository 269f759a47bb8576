/*
 * Draws single seats: those of sections, with their row labels, loose tables and badges, and those
 * of round tables. Round seats of a section are gathered first and then drawn as one instanced
 * mesh, while other shapes are registered one by one. In both cases the item paints its shape as
 * soon as it is registered and again at each change. Seat positions and ticket data come from two
 * lists that are matched by row and index.
 */
import { CircleGeometry, Color, InstancedMesh, Matrix4, Vector2, type Object3D } from "three";
import type { Drawing } from "./drawing";
import type { ItemFacts } from "./map-item";
import { groupOf, placed, type Pen } from "./pen";
import { COLORS, SEAT_GROUP_TYPES, SEAT_TYPES } from "./seat-map-data";
import type { MapObject, MapSeat, Point, SeatGroup } from "./seat-map-data";

/**
 * Above the default order of 0, which stages and standing areas have unless told otherwise.
 */
const SEAT_ORDER = 2;

function factsOf(object: MapObject, group: SeatGroup, row: number, at: number, centre: Point): ItemFacts {
  // Row and seat indices must mean the same in the map object and in its group. A missing row or
  // unit leaves the label and tier empty.
  const { label: rowLabel = "", units = [] } = group.groups?.[row] ?? {};
  return {
    id: object.children![row]!.children![at]!.id,
    sgId: String(object.id),
    sgType: SEAT_GROUP_TYPES.SEATED,
    tierId: String(units[at]?.tier ?? ""),
    label: units[at]?.label ?? "",
    sectionLabel: group.label,
    rowLabel,
    centre,
    isExternalLink: object.isExternalLink,
    externalLink: units[at]?.external_link,
  };
}

function inOrder<Shape extends Object3D>(shape: Shape, order: number): Shape {
  shape.traverse((part) => (part.renderOrder = order));
  return shape;
}

function markWheelchair(pen: Pen, seat: MapSeat, centre: Point): void {
  if (seat.type === SEAT_TYPES.WHEELCHAIR)
    pen.icon("wheelchair", centre, "#1d2026", pen.options.seat_circle_radius * 1.5, 102);
}

function looseTable(pen: Pen, { table_shape: shape, width = 28, height = 28, size = 14 }: MapSeat): Object3D {
  if (shape === "rect") return pen.rectangle(width, height, COLORS.DARK_GREY);
  // The arc is a child of the disc, so both are placed and repainted together.
  return pen.disc(size, COLORS.DARK_GREY).add(pen.arc(size, COLORS.DARK_GREY));
}

/** A section's round seats are the instances of one mesh. Having one opacity, they fade by mixing with the background. */
function drawRoundSeats(drawing: Drawing, seats: ItemFacts[]): void {
  const { pen } = drawing;
  const disc = new CircleGeometry(pen.options.seat_circle_radius * pen.scale, 32);
  // The material is white because three.js multiplies it by the instance colour; another fill
  // would tint each seat.
  const mesh = inOrder(new InstancedMesh(disc, pen.fill("white"), seats.length), SEAT_ORDER);
  const background = new Color(pen.options.backgroundColor);
  const items = seats.map((facts, index) => {
    mesh.setMatrixAt(index, new Matrix4().makeTranslation(facts.centre.x, facts.centre.y, 0));
    // Registering paints at once, and the first setColorAt creates instanceColor, so it exists
    // when it is flagged below.
    return drawing.register(facts, (color, opacity) => {
      // An opacity of 0.3 moves the colour 70% of the way to the background; at 1 the colour stays
      // pure.
      mesh.setColorAt(index, new Color(color).lerp(background, 1 - opacity));
      mesh.instanceColor!.needsUpdate = true;
    });
  });
  // The items must stay in the order of the instances, since an instance's index is what finds its
  // item.
  drawing.targets.set(mesh, items);
  pen.root.add(mesh);
}

export function drawSeatedSection(drawing: Drawing, section: MapObject, group: SeatGroup): void {
  const { pen } = drawing;
  const round: ItemFacts[] = [];
  const inSection = (x: number, y: number) => pen.at({ x: section.x + x, y: section.y + y });
  const radius = pen.options.seat_circle_radius;
  // The lightness of the background decides: above 0.3 the row labels are dark, otherwise white.
  const ink = new Color(pen.options.backgroundColor).getHSL({ h: 0, s: 0, l: 0 }).l > 0.3 ? COLORS.DARK_GREY : "#fff";

  section.children?.forEach(({ children: seats = [] }, row) => {
    seats.forEach((seat, at) => {
      const facts = factsOf(section, group, row, at, inSection(seat.cx, seat.cy));
      // For shapes that aren't round seats. The extra facts let a loose table have a fixed colour
      // and refuse clicks and statuses.
      const add = (shape: Object3D, order: number, more?: Partial<ItemFacts>) => {
        pen.root.add(inOrder(placed(shape, facts.centre), order));
        drawing.registerShape({ ...facts, ...more }, shape);
      };
      // Has to come before the size check, because a loose table may have a width and height and
      // would then pass for a rectangular seat.
      if (seat.table_shape)
        add(looseTable(pen, seat), -1, { objectType: "UNCLICKABLE_TABLE", color: COLORS.DARK_GREY });
      else if (seat.width && seat.height)
        add(pen.rectangle(seat.width, seat.height, COLORS.AVAILABLE, COLORS.AVAILABLE), SEAT_ORDER);
      else round.push(facts);
      markWheelchair(pen, seat, facts.centre);
    });
    const label = group.groups?.[row]?.label;
    // The label stands 2.4 seat radii to the left of the row's first seat, so a row without seats
    // gets none.
    if (label && seats[0]) pen.text(label, inSection(seats[0].cx - radius * 2.4, seats[0].cy), { color: ink });
  });
  if (round.length) drawRoundSeats(drawing, round);

  // A badge's own text size is used as it is; only the default of 16 grows with the scale.
  for (const { text, size = 16 * pen.scale, rotation, ...box } of section.badges ?? []) {
    pen.root.add(placed(pen.rectangle(box.width, box.height, COLORS.DARK_GREY), pen.at(box), rotation));
    pen.text(text, pen.at(box), { color: "#fff", size, rotation });
  }
}

function halfDisc(pen: Pen, radius: number, isLeft: boolean): Object3D {
  // Start angle and sweep: the left half runs from 90 to 270 degrees, the right from -90 to 90.
  const half = [isLeft ? Math.PI / 2 : -Math.PI / 2, Math.PI] as const;
  const ends = [1, -1].map((side) => ({ x: 0, y: side * radius * pen.scale }));
  // The mark keeps the dividing line white when the seat is repainted.
  const separation = Object.assign(pen.line(ends, "#fff"), { renderOrder: 101, userData: { isFixed: true } });
  const seat = pen.disc(radius, COLORS.AVAILABLE, ...half).add(pen.arc(radius, COLORS.AVAILABLE, ...half));
  // The line is added after the order is set, so it keeps its 101 and stays above the half disc at
  // 100.
  return inOrder(seat, 100).add(separation);
}

/** A table is placed without the shift to the map's centre. */
export function drawTable(drawing: Drawing, table: MapObject, group: SeatGroup): void {
  const { pen } = drawing;
  const radius = pen.options.seat_circle_radius - 2;
  // Only the first row of a table is read.
  const seats = (table.children?.[0]?.children ?? []).map((seat, at) => {
    const spot = pen.offset({ x: seat.cx, y: seat.cy });
    const shape =
      table.type === "table_2"
        ? placed(halfDisc(pen, radius, at === 0), spot)
        : placed(inOrder(pen.disc(radius, COLORS.AVAILABLE), SEAT_ORDER), spot, table.rotation);
    // The shape sits inside the table's group, but the facts need a position in the scene, so the
    // table's own is added.
    const centre = new Vector2().copy(pen.offset(table)).add(spot);
    drawing.registerShape(factsOf(table, group, 0, at, centre), shape);
    // The icon isn't part of the group, hence the scene position rather than the seat's spot.
    markWheelchair(pen, seat, centre);
    return shape;
  });
  pen.root.add(placed(groupOf(...seats), pen.offset(table)));
}
