/*
 * Lists the traders who have no pitch and lays drop zones over the map while something is being
 * dragged. The two components meet through the drag context around them: a drag item carries the
 * trader's id, and a drop zone carries the id of a pitch, of the ground or of the list. Placing by
 * button goes through `onPlace` instead, and taking a trader off goes straight to the trader
 * actions. Who is placed is derived from the map's items on each render, not stored.
 */
import { useDndContext } from "@dnd-kit/core";
import { Fragment, useMemo } from "react";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { DragHandle, DragItem, DropZone } from "@/kit/drag/DropZone";
import { Card } from "@/kit/layout/Card";
import { titled } from "@/kit/values/sentences";
import { toPlanUnits } from "../map-geometry";
import type { SiteMapData, SiteMapItem } from "../site-map";
import { useTraderActions } from "../traders/useTraderActions";
import { useTraderLabels } from "../useTraderLabels";

/** Where the plan has no pitch. */
export const GROUND = "ground";
/**
 * The drop zone around the list itself, told apart by this id from the pitches and from `GROUND`.
 */
const LIST = "traders-to-place";
/**
 * Shared by the list, the pitches and the ground, so that they take part in the same kind of drag.
 */
const TYPE = "trader";

interface TradersToPlacePanelProps {
  eventId: string;
  data: SiteMapData;
  /** The selected place, where a trader can be put on it. */
  pitch: SiteMapItem | undefined;
  /**
   * Disables the buttons for placing while a placement is under way, so a second one can't be
   * started from here.
   */
  isPlacing: boolean;
  onPlace: (traderId: string, pitch: SiteMapItem) => void;
}

/**
 * Accepted traders without a pitch, to be dragged onto one, or put on the one that is selected. Whoever is on that one
 * can be moved too.
 */
export function TradersToPlacePanel({ eventId, data, pitch, isPlacing, onPlace }: TradersToPlacePanelProps) {
  const { t } = useTraderLabels();
  const { unplace } = useTraderActions(eventId);
  // The notice comes only after the removal has succeeded. The empty second handler settles a
  // failed one, so the click handler can drop the promise without an unhandled rejection.
  const takeOff = (trader: Parameters<typeof unplace>[0] & { name: string }) =>
    unplace(trader).then(
      () => notifySuccess(titled(t("pitches.removed", { name: trader.name }), t("pitches.tell"))),
      () => {},
    );
  // Places without a trader add their empty value as well, which matches no trader's id.
  const placed = new Set(data.items.map(({ salesVendorId }) => salesVendorId));
  const traders = data.links.traders.filter(({ id }) => !placed.has(id));
  // Undefined when no place is selected or nobody is on it.
  const holder = pitch && data.links.traders.find(({ id }) => id === pitch.salesVendorId);
  // Whoever holds the selected pitch comes first, with a button to remove them instead of one to
  // place them. They aren't among `traders`, as their pitch is on the map. The subtitle goes by
  // `traders` alone, so it can say that everybody is placed while the holder is still listed.
  const listed = holder ? [holder, ...traders] : traders;
  const hint = pitch ? t("pitches.placeHereHint", { pitch: pitch.name }) : t("pitches.dragHint");
  return (
    <Card
      title={t("pitches.toPlace")}
      subtitle={traders.length ? hint : t("pitches.allPlaced")}
      aria-label={t("pitches.toPlace")}
      data-walkthrough="em-traders-to-place"
    >
      {listed.length > 0 && (
        <DropZone
          as="ul"
          id={LIST}
          type={TYPE}
          itemIds={listed.map(({ id }) => id)}
          aria-label={t("pitches.toPlace")}
          className="tw:max-h-80 tw:overflow-y-auto"
        >
          {listed.map(({ id, name }) => (
            <DragItem
              key={id}
              as="li"
              dragId={id}
              label={name}
              isGrabbedAnywhere
              className="tw:flex tw:items-center tw:gap-2 tw:rounded-control tw:bg-surface tw:py-1"
            >
              <DragHandle aria-label={t("pitches.drag", { name })} />
              <span className="tw:min-w-0 tw:grow tw:truncate">
                {name}
                {holder?.id === id && (
                  <span className="tw:block tw:text-sm tw:text-ink-soft">
                    {t("pitches.onMap", { pitch: pitch?.name })}
                  </span>
                )}
              </span>
              {holder?.id === id ? (
                <Button
                  size="xs"
                  variant="tertiary"
                  data-confirms
                  isLoading={unplace.isPending}
                  onClick={() => void takeOff(holder)}
                >
                  {t("pitches.remove.confirm")}
                </Button>
              ) : (
                <Button
                  size="xs"
                  variant="tertiary"
                  data-confirms
                  disabled={!pitch || isPlacing}
                  aria-label={pitch && t("pitches.placeHereLabel", { name, pitch: pitch.name })}
                  onClick={() => pitch && onPlace(id, pitch)}
                >
                  {t("pitches.placeHere")}
                </Button>
              )}
            </DragItem>
          ))}
        </DropZone>
      )}
    </Card>
  );
}

interface PitchDropZonesProps {
  pitches: SiteMapItem[];
  plan: { width: number; height: number };
}

/** Takes dragged traders, over the pitches of the map. */
export function PitchDropZones({ pitches, plan }: PitchDropZonesProps) {
  // `active` is null while nothing is being dragged. `activatorEvent` is the event that started
  // the drag, which tells a keyboard drag from one by pointer.
  const { active, activatorEvent } = useDndContext();
  // The arrow keys go from pitch to pitch. The pointer can miss them, and then the nearest isn't meant.
  const hasGround = !(activatorEvent instanceof KeyboardEvent);
  // The drag context changes again and again during a drag, and each change renders this
  // component. Keeping the elements spares the zones that work, as long as the caller passes the
  // same `pitches` and `plan` objects.
  const zones = useMemo(
    () => (
      <g pointerEvents="none">
        {pitches.map(({ id, name, points, salesVendorId }) => {
          // Each corner is an x and y pair in the plan's units. Joined with spaces, the pairs read
          // "10,20 50,20", which is the form a polygon's points take.
          const corners = points.map((point) => toPlanUnits(point, plan));
          const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
          // A foreign object can only be a rectangle, so the drop zone is the box around the
          // corners. Corners at 10,20, 50,20 and 30,60 give a box at 10,20 that is 40 wide and 40
          // high, which is more than the triangle itself.
          const [x, y] = [Math.min(...xs), Math.min(...ys)];
          return (
            <Fragment key={id}>
              {salesVendorId && <polygon points={corners.join(" ")} className="tw:fill-ink/30" />}
              <foreignObject {...{ x, y }} width={Math.max(...xs) - x} height={Math.max(...ys) - y}>
                <DropZone id={id} type={TYPE} itemIds={[]} aria-label={name} className="tw:size-full" />
              </foreignObject>
            </Fragment>
          );
        })}
        {hasGround && (
          <foreignObject width={plan.width} height={plan.height}>
            <DropZone
              id={GROUND}
              type={TYPE}
              itemIds={[]}
              className="tw:size-full tw:bg-transparent! tw:outline-none!"
            />
          </foreignObject>
        )}
      </g>
    ),
    [pitches, plan, hasGround],
  );
  // Returned after the hooks, which have to run on each render. Without a drag this is null, and
  // no zones are on the map.
  return active && zones;
}
