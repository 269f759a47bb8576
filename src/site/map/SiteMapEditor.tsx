/*
 * Lets the user draw points, lines, areas and the two ends of a scale on the plan, and select or
 * move places when no drawing tool is chosen. Taps go through draw, which collects points in a
 * draft until the shape is complete, and keys go through pressKey; both end in finish, which
 * checks the shape and hands it to onDrawn or onScale. Drafts are held in plan units and turned
 * into parts of the plan, from 0 to 1, on the way out. A drawing that couldn't be stored comes
 * back as a draft, unless the user has moved on.
 */
import { useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { siteMapWalkthrough } from "@/kit/walkthrough/definitions/site";
import type { PlanView } from "../plan/base-map";
import { hasCrossingSides, toPlanUnits, type MapPoint } from "../map-geometry";
import type { NewPlace, SiteMapData } from "../site-map";
import { SitePlanCanvas } from "../SitePlanCanvas";
import { useMapCanvasLabels } from "../plan/useMapCanvasLabels";
import type { Preset } from "./presets";
import { usePlaceMoves } from "./usePlaceMoves";
import type { SavePlace } from "./usePlaceSaves";

export type Tool = "select" | "point" | "line" | "area" | "scale";

/** How near a tap must be to a drafted point to end the drawing there, in pixels. */
const SNAP = 14;

/** What Enter puts in the middle of the view while nothing is drawn, in pixels around it. */
const BY_KEY: Partial<Record<Tool, MapPoint[]>> = {
  point: [[0, 0]],
  line: [
    [-24, 0],
    [24, 0],
  ],
  area: [
    [-24, -16],
    [24, -16],
    [24, 16],
    [-24, 16],
  ],
};

/**
 * The points are in plan units, as the canvas reports them. The tool is kept with them because a
 * draft counts for that tool alone.
 */
interface Draft {
  of: Tool;
  points: MapPoint[];
  /** What it was sent as, without success. */
  unsaved?: NewPlace;
}

interface SiteMapEditorProps {
  data: SiteMapData;
  tool: Tool;
  preset: Preset | undefined;
  selectedId: string | null;
  onSelect: (placeId: string | null) => void;
  savePlace: SavePlace;
  /** Stores a new place, which is then selected, unless the user has gone on with something else. */
  onDrawn: (place: NewPlace, hasGoneOn: () => boolean) => Promise<void>;
  /**
   * Both points are parts of the plan, from 0 to 1, not plan units.
   */
  onScale: (points: [MapPoint, MapPoint]) => void;
  /** Back to selecting. */
  onCancel: () => void;
  /** Drawn above the places. */
  overlay?: (view: PlanView) => ReactNode;
}

/** The plan on which the event team draws. */
export function SiteMapEditor(props: SiteMapEditorProps) {
  const { data, tool, preset, selectedId, onSelect, savePlace, onDrawn, onScale, onCancel, overlay } = props;
  const { t } = useTranslation("eventSiteMap");
  const labels = useMapCanvasLabels();
  const { plan, baseMap } = data.map;
  // Without a plan, or with a side of 0, the canvas gets a 4 by 3 shape. toParts divides by these
  // sides, so they must not be 0.
  const size = { width: plan?.width || 4, height: plan?.height || 3 };
  const moves = usePlaceMoves(data.items, size, savePlace, () => showToast(t("errors.codes.self_crossing"), "warning"));
  const [draft, setDraft] = useState<Draft>({ of: tool, points: [] });
  const [pointer, setPointer] = useState<MapPoint>();
  const isDrawing = tool !== "select";
  // A draft begun with another tool counts as empty, so a change of tool needs no effect to clear
  // it.
  const points = draft.of === tool ? draft.points : [];
  const board = useRef<HTMLDivElement>(null);
  // hasGoneOn is asked after finish has run, when the values in its closure may be old. The ref is
  // rewritten after every render, hence the effect without dependencies.
  const latest = useRef({ tool, preset, selectedId, draft });
  useLayoutEffect(() => {
    latest.current = { tool, preset, selectedId, draft };
  });

  // On a small screen, what can be drawn is chosen below the map.
  useEffect(() => {
    if (isDrawing) void board.current?.scrollIntoView({ block: "nearest" });
  }, [isDrawing, preset]);

  // Turns plan units into parts and holds them to the plan's edges: on a plan of 800 by 600, [400,
  // 660] becomes [0.5, 1].
  const toParts = ([x, y]: MapPoint): MapPoint => [
    Math.min(1, Math.max(0, x / size.width)),
    Math.min(1, Math.max(0, y / size.height)),
  ];
  const draftPoints = (next: MapPoint[]) => setDraft({ of: tool, points: next });

  // Clears the draft first and then decides what becomes of the points, so a drawing refused below
  // has to be begun again.
  function finish(drawn: MapPoint[]): void {
    // This very object serves as a mark: while the draft is still this one, by reference, nothing
    // has been drawn since. Setting an equal but new object would break both comparisons below.
    const nothing: Draft = { of: tool, points: [] };
    setDraft(nothing);
    setPointer(undefined);
    const [first, second] = drawn.map(toParts);
    if (tool === "scale") {
      // Enter after a single tap gets here with one point. Then there is no second end, and no
      // scale is asked for.
      if (first && second) onScale([first, second]);
      return;
    }
    if (tool === "select") return;
    // The first matching reason is shown. Corners are counted before crossing sides are looked
    // for, so an area of two corners is told that it needs three.
    const refusal =
      (tool === "area" && drawn.length < 3 && "editor.needThreeCorners") ||
      (tool === "line" && drawn.length < 2 && "editor.needTwoPoints") ||
      (tool === "area" && hasCrossingSides(drawn) && "errors.codes.self_crossing");
    if (refusal) return void showToast(t(refusal), "warning");
    // Counts the places of the same kind for the default name: with two areas on the map, the next
    // is number 3. A preset's own name goes before it.
    const number = data.items.filter(({ kind }) => kind === tool).length + 1;
    const { name = t(`defaults.${tool}`, { number }), icon, itemType } = preset ?? {};
    const fresh = { kind: tool, points: drawn.map(toParts), name, icon, itemType };
    // Sent again as it was, it can't be stored twice.
    const place = (drawn === draft.points && draft.unsaved) || fresh;
    // Tells whether the draft, tool, preset or selection has changed since this drawing was
    // finished, so that the new place doesn't take the selection from what the user does now.
    function hasGoneOn() {
      const now = latest.current;
      return now.draft !== nothing || now.tool !== tool || now.preset !== preset || now.selectedId !== selectedId;
    }
    onDrawn(place, hasGoneOn).catch(() => {
      // The same array goes back into the draft, together with the place as sent. Finishing it
      // unchanged passes that array again and so sends the same place, while a further corner
      // makes a new array through draftPoints, which drops the unsaved place. A single point isn't
      // brought back, since one tap sets it again.
      if (drawn.length > 1) setDraft((now) => (now === nothing ? { of: tool, points: drawn, unsaved: place } : now));
    });
  }

  function cancel(): void {
    draftPoints([]);
    onCancel();
  }

  function draw(spot: MapPoint, { pixelSize }: PlanView): void {
    // The reach is the same on screen at every zoom: with a pixelSize of 0.5, 14 pixels are 7 plan
    // units.
    const isNear = (point: MapPoint | undefined) =>
      !!point && Math.hypot(point[0] - spot[0], point[1] - spot[1]) <= SNAP * pixelSize;
    if (tool === "point") return finish([spot]);
    if (tool === "scale" && points[0]) {
      // Every distance would be without end.
      if (isNear(points[0])) return void showToast(t("editor.scaleTooShort"), "warning");
      return finish([points[0], spot]);
    }
    // The closing tap isn't added as a corner. An area closes at its first point once it has
    // three, a line ends at its last.
    if (tool === "area" && points.length >= 3 && isNear(points[0])) return finish(points);
    if (tool === "line" && isNear(points.at(-1))) return finish(points);
    draftPoints([...points, spot]);
  }

  function pressKey(event: KeyboardEvent, view: PlanView): void {
    const selected = moves.shown.find(({ id }) => id === selectedId);
    const byKey = BY_KEY[tool];
    // While drawing, Escape leaves the drawing and keeps the selection; otherwise it clears the
    // selection.
    if (event.key === "Escape" && (isDrawing || selected)) {
      event.preventDefault();
      if (isDrawing) cancel();
      else onSelect(null);
    } else if (event.key === "Enter" && (points.length || byKey)) {
      event.preventDefault();
      // A held key draws once.
      if (event.repeat) return;
      const { width, height } = event.currentTarget.getBoundingClientRect();
      // The offsets are pixels around the middle of the element: in a view of 800 by 600, a line
      // runs from [376, 300] to [424, 300] before toPlan converts it. The scale tool has no such
      // default, so Enter does nothing until a point is set.
      finish(points.length ? points : byKey!.map(([x, y]) => view.toPlan([width / 2 + x, height / 2 + y])));
    } else if (!isDrawing && selected && moves.moveByKey(event, selected)) event.preventDefault();
  }

  function drawDraft({ pixelSize }: PlanView): ReactNode {
    // The pointer is added as a last point, so that the next side shows before it is tapped.
    const line = pointer && points.length ? [...points, pointer] : points;
    const colour = tool === "scale" ? "#fba395" : "#bbbff4";
    // Each point joins as "x,y", so [[10, 20], [30, 40]] becomes "10,20 30,40", which is what SVG
    // expects.
    const path = { points: line.join(" "), fill: "none" };
    return (
      <g pointerEvents="none">
        {tool === "area" && points.length > 2 && <polygon points={points.join(" ")} fill="#bbbff4" fillOpacity={0.2} />}
        {/* So that it shows on a light plan too. */}
        <polyline {...path} stroke="#0b0a15" strokeOpacity={0.6} strokeWidth={4 * pixelSize} />
        <polyline
          {...path}
          stroke={colour}
          strokeWidth={2 * pixelSize}
          strokeDasharray={`${6 * pixelSize} ${4 * pixelSize}`}
        />
        {points.map(([x, y], index) => (
          <circle
            key={index}
            cx={x}
            cy={y}
            r={5 * pixelSize}
            fill={index ? "#bbbff4" : "#fba395"}
            stroke="#0b0a15"
            strokeWidth={pixelSize}
          />
        ))}
      </g>
    );
  }

  const { scale } = data.map;
  // The stored ends are parts of the plan and are needed in plan units here. They show while the
  // scale tool is chosen, for comparison with the new ones.
  const scaleEnds = tool === "scale" && scale ? [scale.a, scale.b].map((point) => toPlanUnits(point, size)) : [];

  return (
    <div
      ref={board}
      className="tw:flex tw:min-w-0 tw:scroll-mt-[calc(var(--sticky-top,0px)+16px)] tw:flex-col tw:gap-2"
      onBlur={moves.saveNow}
    >
      <div className="tw:flex tw:min-h-8 tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
        <output className="tw:grow">{t(`editor.how.${tool}`)}</output>
        {(tool === "line" || tool === "area") && points.length > 0 && (
          <Button size="sm" variant="tertiary" onClick={() => finish(points)}>
            {t("editor.finish")}
          </Button>
        )}
        {isDrawing && (
          <Button size="sm" variant="ghost" onClick={cancel}>
            {t("common.cancel")}
          </Button>
        )}
      </div>
      <SitePlanCanvas
        {...size}
        {...labels}
        imageUrl={plan?.imageUrl ?? ""}
        items={moves.shown}
        baseMap={baseMap}
        selectedId={selectedId}
        // The plan has about half of the window's width.
        canvasHeight={`clamp(400px, ${Math.round((size.height / size.width) * 50)}vw, 75vh)`}
        keyboardHint={t("canvas.keyboardHint")}
        data-walkthrough={siteMapWalkthrough.anchors.canvas}
        showHandles
        handlers={isDrawing ? undefined : moves.handlers}
        onItemTap={isDrawing ? undefined : (id) => moves.endsDrag() || onSelect(id)}
        onCanvasTap={(spot, view) => {
          // While drawing, a tap adds to the draft. Otherwise a tap on the bare plan clears the
          // selection, unless endsDrag claims it.
          if (isDrawing) draw(spot, view);
          else if (!moves.endsDrag()) onSelect(null);
        }}
        onHover={points.length ? setPointer : undefined}
        onKeyDown={pressKey}
        overlay={(view) => (
          <>
            {scaleEnds.length > 0 && (
              <polyline
                points={scaleEnds.join(" ")}
                stroke="#fba395"
                strokeWidth={2 * view.pixelSize}
                pointerEvents="none"
              />
            )}
            {drawDraft(view)}
            {overlay?.(view)}
          </>
        )}
      />
    </div>
  );
}
