/*
 * Joins the map editor with the panels beside it and holds what they share: the selected place,
 * the kind drawn last and the points of a new scale. The tool in use belongs to the parent, so a
 * choice goes out through `onDrawing` and comes back as `drawing`. A finished shape is stored
 * first and then selected. Changes of selection pass a guard, because the open panel may hold
 * unsaved edits. Traders dropped on a pitch or on the ground go to `placeTrader`.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { DragArea } from "@/kit/drag/DragArea";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { announce } from "@/kit/status/announce";
import { useGuardedClose } from "@/workspace/useGuardedClose";
import type { MapPoint } from "../map-geometry";
import { partAreas } from "../pitches";
import { useSiteMapWrites, type NewPlace, type SiteMapData, type SiteMapItem } from "../site-map";
import { SiteMapIconBadge } from "../SiteMapIconBadge";
import { usePlaceTrader } from "../traders/usePlaceTrader";
import { PlacePanel } from "./PlacePanel";
import { presetsIn, type Preset } from "./presets";
import { SiteMapEditor, type Tool } from "./SiteMapEditor";
import { SiteMapPlaceList } from "./SiteMapPlaceList";
import { SiteMapScaleDialog } from "./SiteMapScaleDialog";
import { GROUND, PitchDropZones, TradersToPlacePanel } from "./TradersToPlacePanel";
import { usePlaceSaves } from "./usePlaceSaves";

/**
 * The order of the switch. Each value also needs a text under `tools`.
 */
const TOOLS: Tool[] = ["select", "point", "line", "area", "scale"];

/** What is drawn next: with a bare tool, or as something particular. */
export interface Drawing {
  tool: Tool;
  /**
   * Missing for a bare tool. The switch passes on a tool alone, so using it also lets go of a
   * chosen preset.
   */
  preset?: Preset;
}

interface MapViewProps {
  eventId: string;
  data: SiteMapData;
  drawing: Drawing;
  onDrawing: (drawing: Drawing) => void;
}

/** The drawing board: the map, and beside it what can be added, or the place that is selected. */
export function MapView({ eventId, data, drawing, onDrawing }: MapViewProps) {
  const { t } = useTranslation("eventSiteMap");
  const { addPlace } = useSiteMapWrites(eventId);
  const saves = usePlaceSaves(eventId);
  const { place: placeTrader, isPlacing, dialog } = usePlaceTrader(eventId, data);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  /** Many places of one kind are drawn one after the other. */
  const [lastDrawn, setLastDrawn] = useState<string>();
  const [scalePoints, setScalePoints] = useState<[MapPoint, MapPoint]>();
  // Where the selection is to go once the guard lets it. It is a ref because the answer to the
  // guard's question may come after later renders, and the callback then has to read the newest
  // wish.
  const wanted = useRef<string | null>(null);
  const board = useRef<HTMLDivElement>(null);
  // Closing the panel and moving to another place are the same step here: null in `wanted` closes
  // it, an id opens the next. A removed place skips the guard and clears the selection directly,
  // as there is nothing left to save.
  const guard = useGuardedClose(() => setSelectedId(wanted.current));
  const { pitches } = useMemo(() => partAreas(data.items), [data.items]);
  const selected = useOpenRow(data.items, selectedId);
  // An effect event reads the current name without making it a dependency, so renaming the
  // selected place doesn't announce it again.
  const nameSelected = useEffectEvent(() => selected && announce(selected.name));
  // Runs when another place is selected, not at each change of its data. `void` keeps the effect
  // from returning a value, which React would take for a cleanup.
  useEffect(() => void nameSelected(), [selected?.id]);

  function select(placeId: string | null): void {
    // Choosing the selected place again must not bring up the question about unsaved edits.
    if (placeId === selectedId) return;
    // Has to be set before `guard.close()`, whose callback reads it.
    wanted.current = placeId;
    guard.close();
  }
  /** The list goes with its choice; on the map, the arrow keys then move the place. */
  function selectFromList(placeId: string): void {
    select(placeId);
    // Focus moves to the element with the role "application" inside the board; if there is none,
    // it stays where it is.
    board.current?.querySelector<SVGElement>("[role=application]")?.focus();
  }
  async function draw(place: NewPlace, hasGoneOn: () => boolean): Promise<void> {
    // If storing fails with an error, nothing below runs, so the tool and the selection stay as
    // they are.
    const stored = await addPlace(place);
    // `drawing` is the one from the render in which the shape was finished, so this is the preset
    // it was drawn with, even if another was chosen meanwhile. A bare tool gives undefined and
    // takes the "again" button away.
    setLastDrawn(drawing.preset?.key);
    // Asked only after the wait, as a function, because people can go on drawing while the place
    // is stored. Switching to "select" would then break off their next shape.
    if (hasGoneOn()) return;
    onDrawing({ tool: "select" });
    if (stored) select(stored.id);
  }
  // Looked up by key at each render, so its label follows the current places and language.
  const again = presetsIn(t, data.items).find(({ key }) => key === lastDrawn);
  const toSelecting = () => onDrawing({ tool: "select" });

  return (
    <DragArea
      onDragEnd={({ draggableId, destination }) => {
        // A drop outside any zone has no destination, so no pitch is found and the next line does
        // nothing.
        const pitch = pitches.find(({ id }) => id === destination?.droppableId);
        // On the ground `pitch` is undefined, and the trader is placed without one.
        if (pitch || destination?.droppableId === GROUND) placeTrader(draggableId, pitch);
      }}
    >
      <div ref={board} className="tw:@container">
        <div className="tw:grid tw:items-start tw:gap-5 tw:@3xl:grid-cols-[minmax(0,1fr)_300px]">
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2 tw:@3xl:sticky tw:@3xl:top-[calc(var(--sticky-top,0px)+16px)]">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <SegmentedSwitch
                wrap
                isAutoWidth
                ariaLabel={t("tools.label")}
                options={TOOLS.map((value) => ({ value, label: t(`tools.${value}`) }))}
                value={drawing.tool}
                onChange={(tool) => onDrawing({ tool })}
              />
              {again && drawing.tool === "select" && (
                <Button size="sm" variant="ghost" onClick={() => onDrawing({ tool: again.kind, preset: again })}>
                  {t("tools.again", { name: again.label })}
                </Button>
              )}
            </div>
            <SiteMapEditor
              {...{ data, selectedId, ...drawing }}
              savePlace={saves.savePlace}
              preset={drawing.preset}
              onSelect={select}
              onDrawn={draw}
              onScale={setScalePoints}
              onCancel={toSelecting}
              overlay={() => data.map.plan && <PitchDropZones pitches={pitches} plan={data.map.plan} />}
            />
          </div>
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            {selected ? (
              <PlacePanel
                {...{ data, saves }}
                place={selected}
                onUnsaved={guard.onUnsaved}
                onClose={() => select(null)}
                onRemoved={() => setSelectedId(null)}
              />
            ) : (
              <PresetPalette
                places={data.items}
                chosen={drawing.preset?.key}
                onChoose={(preset) => onDrawing({ tool: preset.kind, preset })}
              />
            )}
            <TradersToPlacePanel
              eventId={eventId}
              data={data}
              pitch={pitches.find(({ id }) => id === selectedId)}
              isPlacing={isPlacing}
              onPlace={placeTrader}
            />
            {!selected && <SiteMapPlaceList data={data} onSelect={selectFromList} />}
          </div>
        </div>
      </div>
      {scalePoints && (
        <SiteMapScaleDialog
          eventId={eventId}
          map={data.map}
          points={scalePoints}
          onClose={() => {
            // Clearing the points is what closes the dialog.
            setScalePoints(undefined);
            // Without this the scale tool would stay on, and the next clicks on the map would
            // measure again.
            toSelecting();
          }}
        />
      )}
      {guard.question}
      {dialog}
    </DragArea>
  );
}

interface PresetPaletteProps {
  places: SiteMapItem[];
  chosen: string | undefined;
  onChoose: (preset: Preset) => void;
}

/**
 * Takes its presets from the same `presetsIn` as the "again" button, so their keys agree. `chosen`
 * is undefined with a bare tool, and then no button shows as pressed.
 */
function PresetPalette({ places, chosen, onChoose }: PresetPaletteProps) {
  const { t } = useTranslation("eventSiteMap");
  return (
    <Card title={t("presets.title")} subtitle={t("presets.hint")}>
      <div className="tw:-mx-1 tw:grid tw:grid-cols-2 tw:gap-1">
        {presetsIn(t, places).map((preset) => (
          <button
            key={preset.key}
            type="button"
            aria-pressed={preset.key === chosen}
            className="tw:flex tw:min-w-0 tw:items-center tw:gap-2 tw:rounded-control tw:px-2 tw:py-1.5 tw:text-left tw:text-sm tw:hover:bg-hover tw:aria-pressed:bg-accent-soft tw:pointer-coarse:py-2.5"
            onClick={() => onChoose(preset)}
          >
            <SiteMapIconBadge icon={preset.icon} size={20} />
            <span className="tw:min-w-0 tw:leading-tight tw:wrap-anywhere tw:hyphens-auto">{preset.label}</span>
          </button>
        ))}
      </div>
    </Card>
  );
}
