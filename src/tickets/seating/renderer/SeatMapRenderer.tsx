/*
 * Draws a seat map on a canvas and turns pointer input into seat clicks, area selections and hover
 * labels. One effect builds the scene, pen, drawing and picker, and stores the result in `drawn`.
 * Smaller effects then apply statuses, active groups, seat colours and input settings to that
 * drawing, and run again whenever a new one arrives. The picker reports back through effect
 * events, which see the latest props without causing a redraw. The legend, zoom buttons, selection
 * box and label are ordinary elements around or over the canvas.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import { Spinner } from "@/kit/status/Spinner";
import { drawMap } from "./draw-map";
import type { Drawing, DrawingMode } from "./drawing";
import { loadGlyphs } from "./glyphs";
import { HoverLabel } from "./HoverLabel";
import { Legend } from "./Legend";
import type { MapItem } from "./map-item";
import { Pen } from "./pen";
import { attachPicker } from "./picker";
import { DEFAULT_OPTIONS, setUpScene, type MapScene } from "./scene";
import { countStatuses, hasWheelchairSeats, isBlockMap } from "./seat-map-data";
import type { Box, Point, SeatMapData, SeatStatusMap, TierRelation } from "./seat-map-data";

/** The map is drawn anew for another `seatData`, size or mode; all else changes it in place. */
interface SeatMapRendererProps extends DrawingMode {
  seatData: SeatMapData;
  statuses: SeatStatusMap;
  width: number;
  height: number;
  loading?: boolean;
  disabled?: boolean;
  activeGroups?: readonly (string | number)[];
  seatsToRecolor?: readonly { seatId: string; color: string }[];
  isTableMap?: boolean;
  /** A drag selects an area instead of moving the map. */
  isSelectionOn?: boolean;
  disableHoverPopup?: boolean;
  ticketTypeTireRelationsArray?: readonly TierRelation[];
  tierPrices?: Record<string, string>;
  events?: {
    onSeatClick?: (seat: MapItem) => void;
    onSelectUp?: (seats: MapItem[]) => void;
    onTierIdChange?: (tierId: string) => void;
  };
  exportTiersColors?: (colors: Record<string, string>) => void;
}

export function SeatMapRenderer(props: SeatMapRendererProps) {
  const { seatData, statuses, width, height, loading, disabled, activeGroups, seatsToRecolor, events } = props;
  const { enableTicketTypeAssign, selectedTierId, isSelectionOn = false, isTableMap } = props;
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const container = useRef<HTMLDivElement>(null);
  // Undefined until the first drawing is finished; the effects and zoom buttons do nothing before
  // that.
  const [drawn, setDrawn] = useState<{ view: MapScene; drawing: Drawing }>();
  const [hasFailed, setFailed] = useState(false);
  const [label, setLabel] = useState<{ item: MapItem; position: Point; isTapped?: boolean }>();
  const [box, setBox] = useState<Box>();
  const hasWheelchairs = useMemo(() => hasWheelchairSeats(seatData), [seatData]);
  // A block map gets no counts, so its legend falls back to the statuses that it names without
  // them.
  const counts = useMemo(() => (isBlockMap(seatData) ? {} : countStatuses(statuses)), [seatData, statuses]);
  const stageLabel = t("stage");

  // A change of tier is reported before the click itself, and only if the item's tier differs from
  // the selected one.
  function take(item: MapItem): void {
    if (item.facts.tierId !== selectedTierId) events?.onTierIdChange?.(item.facts.tierId);
    events?.onSeatClick?.(item);
  }

  // Effect events keep these callbacks out of the drawing effect's dependencies. As plain
  // dependencies, a parent's new inline function would tear the scene down and draw it again on
  // each render.
  const onDrawn = useEffectEvent((drawing: Drawing) => props.exportTiersColors?.(drawing.tierColors));
  const onClick = useEffectEvent(take);
  const onSelectUp = useEffectEvent((seats: MapItem[]) => events?.onSelectUp?.(seats));
  const dragSelects = useEffectEvent(() => isSelectionOn);
  // Where no label shows, there is no button to press after a tap.
  const hasLabels = !props.disableHoverPopup && !isBlockMap(seatData);
  // A tap first opens the label, whose button then does the taking. Without labels, a tap on a
  // clickable item takes it at once.
  const onTap = useEffectEvent((item: MapItem, position: Point) => {
    if (hasLabels) setLabel({ item, position, isTapped: true });
    else if (item.isClickable) take(item);
  });

  useEffect(() => {
    // Drawing waits twice, and the component can unmount or get new data meanwhile. The flag tells
    // the late run that its scene has been given up.
    let isGone = false;
    let view: MapScene | undefined;
    let pen: Pen | undefined;
    async function draw(): Promise<void> {
      // Later spreads win: the map's own options override the background, which overrides the
      // defaults. Width and height are added last in the next step, so the props decide the size
      // whatever the options say.
      const options = { ...DEFAULT_OPTIONS, backgroundColor: seatData.svgData?.bgColor ?? "#fff", ...seatData.options };
      view = setUpScene(container.current!, { ...options, width, height });
      pen = new Pen(view.scale, options, await loadGlyphs());
      const drawing = await drawMap(pen, seatData, { enableTicketTypeAssign, selectedTierId, stageLabel });
      // Past this point the run touches the scene and React state, which a run that was given up
      // must not do.
      if (isGone) return;
      view.scene.add(pen.root);
      attachPicker(view.canvas, view.camera, drawing, {
        isSelectionOn: () => dragSelects(),
        onClick: (item) => onClick(item),
        onTap: (item, position) => onTap(item, position),
        onSelectUp: (seats) => onSelectUp(seats),
        onSelectMove: setBox,
        // Hovering sets no `isTapped`, so its label has no button; the mouse can click the seat
        // itself.
        onMouseOver: (item, position) => setLabel({ item, position }),
        onMouseOut: () => setLabel(undefined),
        onClearTap: () => setLabel(undefined),
      });
      // The new object makes the effects below run again, which brings the current statuses,
      // groups and colours onto the fresh drawing.
      setDrawn({ view, drawing });
      onDrawn(drawing);
    }
    // A failure in any step of the drawing shows the notice about WebGL, except when the run was
    // already given up.
    draw().catch(() => !isGone && setFailed(true));
    return () => {
      isGone = true;
      pen?.dispose();
      view?.dispose();
    };
  }, [seatData, width, height, enableTicketTypeAssign, selectedTierId, stageLabel]);

  // While ticket types are being assigned, statuses are not applied to the drawing, and the legend
  // is hidden as well.
  useEffect(() => {
    if (!enableTicketTypeAssign) drawn?.drawing.statusesUpdate(statuses);
    drawn?.view.startAnimation();
  }, [drawn, statuses, enableTicketTypeAssign]);

  useEffect(() => {
    drawn?.drawing.activateGroups(activeGroups);
    drawn?.view.startAnimation();
  }, [drawn, activeGroups]);

  // The first argument takes the seats to colour and the second those from before. On a change,
  // the cleanup hands over the old list before the new one is applied, so a seat missing from the
  // new list isn't forgotten.
  useEffect(() => {
    drawn?.drawing.recolorSeats(seatsToRecolor ?? [], []);
    drawn?.view.startAnimation();
    return () => drawn?.drawing.recolorSeats([], seatsToRecolor ?? []);
  }, [drawn, seatsToRecolor]);

  useEffect(
    () => drawn?.view.setInput({ isOn: !disabled, dragSelects: isSelectionOn }),
    [drawn, disabled, isSelectionOn],
  );

  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render.
  if (hasFailed) return <EmptyState iconName="warning" title={t("noWebGl")} description={t("noWebGlText")} />;

  // The three actions exist once the map is drawn; a press before that does nothing.
  const buttons = [
    ["↻", t("resetView"), drawn?.view.controlsReset],
    ["+", t("zoomIn"), drawn?.view.controlsZoomIn],
    ["-", t("zoomOut"), drawn?.view.controlsZoomOut],
  ] as const;

  // The scene is set up inside the element with the `container` ref. The selection box and the
  // label are placed absolutely in that same element, so the picker's points serve as their
  // offsets without conversion.
  return (
    <div
      className="seatMapContainer tw:relative tw:mx-auto tw:bg-surface"
      style={{ width }}
      aria-busy={loading || !drawn}
    >
      {!enableTicketTypeAssign && <Legend {...{ seatData, counts, isTableMap, hasWheelchairs }} />}
      <div
        className="controlButtonsContainer tw:absolute tw:right-2.5 tw:z-10 tw:flex tw:gap-1"
        style={{ bottom: hasWheelchairs ? 30 : 10 }}
      >
        {buttons.map(([sign, name, run]) => (
          <button
            key={sign}
            type="button"
            aria-label={name}
            title={name}
            disabled={disabled}
            className="controlButton tw:size-9 tw:rounded-control tw:border tw:border-line-field tw:bg-surface tw:text-lg tw:text-ink tw:hover:bg-hover tw:pointer-coarse:size-11"
            onClick={() => run?.()}
          >
            {sign}
          </button>
        ))}
      </div>
      <div
        ref={container}
        id="seatCanvasContainer"
        inert={disabled}
        className={cn(
          "seatMapCanvasContainer tw:relative tw:select-none",
          label?.item.isClickable ? "tw:cursor-pointer" : isSelectionOn ? "tw:cursor-crosshair" : "tw:cursor-grab",
        )}
        style={{ height }}
      >
        {box && (
          <div
            className="tw:pointer-events-none tw:absolute tw:border tw:border-accent tw:bg-accent/15"
            style={{ left: box.x, top: box.y, width: box.width, height: box.height }}
          />
        )}
        {label && hasLabels && (
          <HoverLabel
            {...label}
            canvasWidth={width}
            relations={props.ticketTypeTireRelationsArray ?? []}
            tierPrices={props.tierPrices ?? {}}
            isPPP={seatData.meta?.isPPP}
            isTableMap={isTableMap}
            onReserve={
              label.isTapped && label.item.isClickable
                ? () => {
                    // The item is taken first, with the label still set, and the label then
                    // closes.
                    take(label.item);
                    setLabel(undefined);
                  }
                : undefined
            }
          />
        )}
      </div>
      {loading && (
        <div className="loader tw:absolute tw:inset-0 tw:z-20 tw:grid tw:cursor-progress tw:place-items-center tw:bg-black/50 tw:text-white">
          <Spinner className="spinner" />
        </div>
      )}
    </div>
  );
}
