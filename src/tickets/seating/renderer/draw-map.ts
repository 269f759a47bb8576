/*
 * Walks the map's objects in order and sends each to the drawing function for its type, all of
 * which add to the pen's root. Sections, tables and standing areas also register items with the
 * Drawing that is returned, through which callers change them later. Stages, general admission
 * blocks and pictures are drawn here and registered nowhere, so they take no statuses and no
 * clicks.
 */
import { drawBlock, drawStandingArea } from "./draw-areas";
import { drawSeatedSection, drawTable } from "./draw-seats";
import { Drawing, type DrawingMode } from "./drawing";
import type { MapIcon } from "./glyphs";
import { placed, type Pen } from "./pen";
import { COLORS, isBlockMap, ownColorsOf, type MapObject, type SeatGroup, type SeatMapData } from "./seat-map-data";

const GREY = "#6a727a";
/**
 * False means no icon at all, while a stencil that isn't listed gets the microphone. The lookup
 * therefore falls back with ??, which lets false through.
 */
const STAGE_ICONS: Record<string, MapIcon | false> = {
  basketball: "basketball",
  dj: "headphones",
  ring: false,
  dance_floor: false,
};

const below = (pen: Pen, { x, y }: MapObject) => pen.at({ x, y: y + 24 });

function drawRectangle(pen: Pen, object: MapObject, color: string, outlineColor?: string): void {
  // A size of 0 counts as missing and takes the default as well.
  const rectangle = pen.rectangle(object.width || 1825, object.height || 400, color, outlineColor);
  // Three.js doesn't pass a mesh's render order on to its children, so the outline needs it set
  // too.
  rectangle.traverse((part) => (part.renderOrder = object.renderOrder ?? 0));
  pen.root.add(placed(rectangle, pen.at(object), object.rotation));
}

function drawStage(pen: Pen, stage: MapObject, defaultLabel: string): void {
  drawRectangle(pen, stage, stage.bg_color || COLORS.STAGE, stage.border_color || COLORS.STAGE_BORDER);
  const icon = STAGE_ICONS[stage.stencil ?? ""] ?? "microphone";
  if (icon) pen.icon(icon, pen.at(stage), GREY, 24);
  const { label_x: x, label_y: y, label_size: size, label_rotation: rotation } = stage;
  // A stage's own label position grows upwards.
  const spot = typeof x === "number" && typeof y === "number" ? pen.offset({ x, y: -y }) : below(pen, stage);
  // A given label size is in map units and grows with the scale; the default of 12 doesn't.
  pen.text(stage.label || defaultLabel, spot, { color: "#000", size: size ? size * pen.scale : 12, rotation });
}

function drawGeneralAdmission(pen: Pen, block: MapObject, { label }: SeatGroup): void {
  const isSeated = block.seatingType === "seated";
  drawRectangle(pen, block, isSeated ? "#EC00BE" : "#56D36A");
  pen.icon(isSeated ? "chair" : "person", pen.at(block), isSeated ? "#f8f8fa" : GREY);
  pen.text(label, below(pen, block), { color: "#000" });
}

async function drawPicture(pen: Pen, object: MapObject): Promise<void> {
  // The seats matter more than the picture behind them.
  const image = object.svg && (await pen.glyphs.picture(object.svg).catch(() => undefined));
  // Markup that is missing or can't be decoded costs only the picture; the seats are still drawn.
  if (!image) return;
  const height = (object.height || image.height) * pen.scale;
  const mesh = pen.picture(`picture ${object.id}`, image, height);
  // An order of -2 is lower than that of loose tables (-1) and seats (2), so the picture stays
  // behind them.
  pen.root.add(Object.assign(placed(mesh, pen.at(object), object.rotation), { renderOrder: -2 }));
}

/** Draws the objects in their order, into the pen's root. */
export async function drawMap(pen: Pen, data: SeatMapData, mode: DrawingMode & { stageLabel: string }) {
  const drawing = new Drawing(pen, mode, ownColorsOf(data));
  // Ids are turned into strings on both sides, so a group is found whether the data holds 1 or
  // "1".
  const groups = new Map(data.seatGroups?.map((group) => [String(group.id), group]));
  // An object without the field is left out too, as undefined isn't 0.
  for (const object of data.seatmap.filter(({ deleted }) => deleted === 0)) {
    // An object without a group is still drawn, with an empty label and no tier.
    const group = groups.get(String(object.id)) ?? { id: object.id, label: "" };
    const block = data.blocks?.[object.id];
    switch (object.type) {
      case "section":
        // On a block map a section without an entry in blocks draws nothing.
        if (!isBlockMap(data)) drawSeatedSection(drawing, object, group);
        else if (block) drawBlock(drawing, object, group, block.edges);
        break;
      case "with_svg":
        // Waiting here keeps the children of the root in the order of the objects, at the price of
        // holding up the objects that follow.
        await drawPicture(pen, object);
        drawSeatedSection(drawing, object, group);
        break;
      case "stencil":
        drawStage(pen, object, mode.stageLabel);
        break;
      case "standing":
        drawStandingArea(drawing, object, group);
        break;
      case "general_admission_section":
        drawGeneralAdmission(pen, object, group);
        break;
      case "table_2":
      case "table_circle":
        drawTable(drawing, object, group);
    }
  }
  return drawing;
}
