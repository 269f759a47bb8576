/*
 * Draws the places of a site map as SVG in plan units. The list is sorted into layers, then the
 * names that stay readable at the current zoom are chosen, and each place is drawn by a memoised
 * component. Sizes meant for the screen are multiplied by `pixelSize`, so zooming changes the plan
 * but not the thickness of lines. With handlers given, the selected place alone reacts to the
 * pointer.
 */
import { memo, useMemo, type PointerEvent } from "react";
import { anchorOf, toPlanUnits } from "../map-geometry";
import { placeNames, readableNames } from "./readable-names";
import type { SiteMapItem } from "../site-map";
import { colourOf, SiteMapGlyph } from "./site-map-icons";

const WHITE = "#ffffff";
const DARK = "#0b0a15";

type DrawnItem = Pick<SiteMapItem, "id" | "kind" | "points" | "name" | "icon" | "colour">;

/** For places that can be dragged. */
export interface ShapeHandlers<Item extends DrawnItem = DrawnItem> {
  /**
   * Its presence also turns on the move cursor and, for a line, an unseen stroke 14 pixels wide
   * that makes the line easier to grab.
   */
  onItemPointerDown?: (item: Item, event: PointerEvent) => void;
  /**
   * `corner` is the index into the item's points.
   */
  onCornerPointerDown?: (item: Item, corner: number, event: PointerEvent) => void;
  onPointerMove?: (event: PointerEvent) => void;
  onPointerUp?: (event: PointerEvent) => void;
}

interface Drawing {
  /** Of the plan, whose units everything is drawn in. */
  width: number;
  height: number;
  /** Plan units per pixel: lines, discs and names keep their size on the screen. */
  pixelSize: number;
  showHandles?: boolean;
  showLabels?: boolean;
}

interface ShapeItemProps<Item extends DrawnItem> extends Drawing, ShapeHandlers<Item> {
  item: Item;
  isSelected?: boolean;
  /** Lets the pointer through to what lies below. */
  isPassedBy?: boolean;
}

/**
 * Dash and gap in pixels, by the item's icon. Lines with another icon or none are drawn solid.
 */
const DASHES: Partial<Record<string, [number, number]>> = { route: [8, 6], fence: [2, 4] };

function DrawnShape<Item extends DrawnItem>(props: ShapeItemProps<Item>) {
  const { item, width, height, pixelSize, isSelected = false, showHandles = false, showLabels = true } = props;
  const { isPassedBy, onItemPointerDown, onCornerPointerDown, onPointerMove, onPointerUp } = props;
  // From screen pixels to plan units: at a `pixelSize` of 0.5, a line of 4 pixels is 2 units wide.
  const px = (pixels: number) => pixels * pixelSize;
  // Points are stored as parts of the plan: [0.25, 0.75] on 1200 by 800 becomes [300, 600].
  const points = item.points.map((point) => toPlanUnits(point, { width, height }));
  // Worked out from the converted points, so the anchor is in plan units too and can place the
  // disc and the name directly.
  const anchor = anchorOf({ kind: item.kind, points });
  if (!anchor) return null;
  // The name goes 24 pixels below the anchor of a point, clear of its disc with a radius of 12,
  // and 4 pixels below that of an area or line.
  const [x, y] = anchor;
  const colour = colourOf(item);
  // A point's disc and glyph are drawn around 12 12. The transform moves that centre to the
  // origin, scales by `pixelSize` and then shifts it to the anchor, so the scaling doesn't move
  // the place.
  const isPoint = item.kind === "point";
  // A polygon closes itself from the last corner to the first; a polyline stays open.
  const Outline = item.kind === "area" ? "polygon" : "polyline";
  const outline = { stroke: isSelected ? WHITE : colour, strokeLinejoin: "round" as const };
  // Each pair turns into "x,y" when joined, so two points give "300,600 310,620", the form that
  // SVG takes.
  const path = points.join(" ");
  // A cancelled pointer is handled like a release, so that a drag which the browser breaks off
  // still ends.
  const releases = { onPointerMove, onPointerUp, onPointerCancel: onPointerUp };

  return (
    <g
      data-site-map-item={item.id}
      pointerEvents={isPassedBy ? "none" : undefined}
      {...(onItemPointerDown && {
        ...releases,
        // The handlers get the item as well as the event, so one set can serve whichever place is
        // selected.
        onPointerDown: (event: PointerEvent) => onItemPointerDown(item, event),
        style: { cursor: "move" },
      })}
    >
      {/* Plans are often light, and white alone wouldn't show. */}
      {isSelected && !isPoint && (
        <Outline points={path} fill="none" stroke={DARK} strokeWidth={px(7)} strokeLinejoin="round" />
      )}
      {item.kind === "area" && (
        <polygon
          points={path}
          fill={colour}
          fillOpacity={isSelected ? 0.4 : 0.25}
          strokeWidth={px(isSelected ? 3 : 2)}
          {...outline}
        />
      )}
      {item.kind === "line" && (
        <>
          {onItemPointerDown && (
            <polyline points={path} fill="none" stroke="transparent" strokeWidth={px(14)} pointerEvents="stroke" />
          )}
          <polyline
            points={path}
            fill="none"
            strokeWidth={px(isSelected ? 5 : 4)}
            strokeLinecap="round"
            strokeDasharray={DASHES[item.icon ?? ""]?.map(px).join(" ")}
            {...outline}
          />
        </>
      )}
      {isPoint && (
        <g transform={`translate(${x} ${y}) scale(${pixelSize}) translate(-12 -12)`}>
          {isSelected && <circle cx={12} cy={12} r={15.5} fill={DARK} />}
          <circle
            cx={12}
            cy={12}
            r={12}
            fill={colour}
            stroke={isSelected ? WHITE : DARK}
            strokeWidth={isSelected ? 2.5 : 1.5}
          />
          <SiteMapGlyph icon={item.icon} />
        </g>
      )}
      {showLabels && (
        <text
          x={x}
          y={y + px(isPoint ? 24 : 4)}
          fontSize={px(12)}
          fontWeight={600}
          textAnchor="middle"
          fill={WHITE}
          stroke={DARK}
          strokeWidth={px(3)}
          strokeLinejoin="round"
          paintOrder="stroke"
          pointerEvents="none"
        >
          {item.name}
        </text>
      )}
      {isSelected &&
        showHandles &&
        !isPoint &&
        points.map(([cornerX, cornerY], corner) => (
          <circle
            key={corner}
            cx={cornerX}
            cy={cornerY}
            r={px(6)}
            fill={WHITE}
            stroke={DARK}
            strokeWidth={px(1.5)}
            style={{ cursor: "grab" }}
            {...releases}
            onPointerDown={(event) => onCornerPointerDown?.(item, corner, event)}
          />
        ))}
    </g>
  );
}

/** One place of a site map, as SVG in plan units. */
const ShapeItem = memo(DrawnShape) as typeof DrawnShape;

interface SiteMapShapesProps<Item extends DrawnItem> extends Drawing {
  items: readonly Item[];
  selectedId?: string | null;
  /** For the selected place: nothing else is moved by accident. */
  handlers?: ShapeHandlers<Item>;
}

/**
 * Later SVG elements cover earlier ones, so this order is also the order of painting.
 */
const LAYERS: SiteMapItem["kind"][] = ["area", "line", "point"];

/** Areas lie under lines, and points on top. */
export function SiteMapShapes<Item extends DrawnItem>(props: SiteMapShapesProps<Item>) {
  const { items, selectedId, handlers, showLabels = true, ...drawing } = props;
  const { width, height, pixelSize } = drawing;
  // Kept until `items` changes. The names below depend on this array, and a new one at each render
  // would have them worked out again.
  const sorted = useMemo(() => LAYERS.flatMap((kind) => items.filter((item) => item.kind === kind)), [items]);
  const names = useMemo(() => placeNames(sorted, { width, height }), [sorted, width, height]);
  // Split from `names` because this step alone depends on the zoom and the selection.
  const readable = useMemo(() => readableNames(names, pixelSize, selectedId), [names, pixelSize, selectedId]);
  return sorted.map((item) => {
    // Just the selected place is given the handlers. The others' props stay equal when handlers
    // change, so `memo` can skip drawing them again.
    const isSelected = item.id === selectedId;
    return (
      <ShapeItem
        key={item.id}
        {...drawing}
        {...{ item, isSelected }}
        showLabels={showLabels && readable.has(item.id)}
        // What is selected can be dragged wherever it lies.
        isPassedBy={!!handlers && !isSelected}
        {...(isSelected && handlers)}
      />
    );
  });
}
