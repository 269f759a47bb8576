import { useEffect, useEffectEvent, useMemo, useRef, useState, type KeyboardEvent, type PointerEvent } from "react";
import { hasCrossingSides, stepOnPlan, type MapPoint } from "../map-geometry";
import type { SiteMapItem } from "../site-map";
import type { ShapeHandlers } from "../plan/SiteMapShapes";
import type { SavePlace } from "./usePlaceSaves";

/** How far an arrow key moves a place, as a part of the plan; ten times as far with Shift. */
const STEP = 0.002;
/** A run of key presses is saved once it has stopped for this long. */
const PAUSE_MS = 700;
/** A hand that trembles moves nothing. */
const LEAST_PIXELS = 3;

const DIRECTIONS: Partial<Record<string, MapPoint>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

interface Move {
  place: SiteMapItem;
  points: MapPoint[];
}
interface Drag extends Move {
  /** Only this corner is moved, if any. */
  corner?: number;
  from: MapPoint;
  /** Parts of the plan per pixel. */
  perPixel: MapPoint;
}

function shifted(points: MapPoint[], step: MapPoint, corner?: number): MapPoint[] {
  const isMoved = (_: MapPoint, index: number) => corner === undefined || corner === index;
  const [right, down] = stepOnPlan(points.filter(isMoved), step);
  return points.map((point, index) => (isMoved(point, index) ? [point[0] + right, point[1] + down] : point));
}

/** Moves places by the pointer and the arrow keys. They show where they are put at once, and are then saved. */
export function usePlaceMoves(
  items: SiteMapItem[],
  plan: { width: number; height: number },
  save: SavePlace,
  /** A corner was put where the area's sides cross, and is back in its place. */
  onCrossed: () => void,
) {
  const [moved, setMoved] = useState<Record<string, MapPoint[]>>({});
  const drag = useRef<Drag>(undefined);
  const hasDragged = useRef(false);
  const waiting = useRef<Move & { timer: number }>(undefined);

  const shown = useMemo(
    () => items.map((item) => (moved[item.id] ? { ...item, points: moved[item.id]! } : item)),
    [items, moved],
  );

  function show({ place, points }: Move): void {
    setMoved((all) => ({ ...all, [place.id]: points }));
  }
  async function keep({ place, points }: Move): Promise<void> {
    await save(place, { points }).catch(() => {});
    // Unless it has been moved again.
    setMoved(({ [place.id]: last, ...others }) =>
      last === points || !last ? others : { ...others, [place.id]: last },
    );
  }
  /** Saves what the arrow keys have moved, without waiting for more. */
  function saveNow(): void {
    const move = waiting.current;
    if (!move) return;
    clearTimeout(move.timer);
    waiting.current = undefined;
    void keep(move);
  }
  const saveOnLeaving = useEffectEvent(saveNow);
  useEffect(() => {
    const leave = () => saveOnLeaving();
    addEventListener("pagehide", leave);
    return () => {
      removeEventListener("pagehide", leave);
      leave();
    };
  }, []);

  /** Answers whether the key was for the place. */
  function moveByKey({ key, shiftKey }: KeyboardEvent, place: SiteMapItem): boolean {
    const direction = DIRECTIONS[key];
    if (!direction) return false;
    if (waiting.current && waiting.current.place.id !== place.id) saveNow();
    const step = shiftKey ? STEP * 10 : STEP;
    const from = waiting.current?.points ?? moved[place.id] ?? place.points;
    const move = { place, points: shifted(from, [direction[0] * step, direction[1] * step]) };
    clearTimeout(waiting.current?.timer);
    waiting.current = { ...move, timer: window.setTimeout(saveNow, PAUSE_MS) };
    show(move);
    return true;
  }

  function take(place: SiteMapItem, event: PointerEvent, corner?: number): void {
    if (event.button) return;
    saveNow();
    event.stopPropagation();
    event.currentTarget.setPointerCapture(event.pointerId);
    const pixels = (event.currentTarget as SVGGraphicsElement).getScreenCTM()?.a ?? 1;
    const perPixel: MapPoint = [1 / pixels / plan.width, 1 / pixels / plan.height];
    hasDragged.current = false;
    drag.current = { place, points: place.points, corner, from: [event.clientX, event.clientY], perPixel };
  }
  const handlers: ShapeHandlers<SiteMapItem> = {
    onItemPointerDown: (place, event) => take(place, event),
    onCornerPointerDown: (place, corner, event) => take(place, event, corner),
    onPointerMove({ clientX, clientY }) {
      if (!drag.current) return;
      const { place, from, perPixel, corner } = drag.current;
      const [right, down] = [clientX - from[0], clientY - from[1]];
      if (!hasDragged.current && Math.hypot(right, down) < LEAST_PIXELS) return;
      hasDragged.current = true;
      drag.current.points = shifted(place.points, [right * perPixel[0], down * perPixel[1]], corner);
      show(drag.current);
    },
    onPointerUp() {
      const move = drag.current;
      drag.current = undefined;
      if (!move || !hasDragged.current) return;
      if (move.corner === undefined || move.place.kind !== "area" || !hasCrossingSides(move.points)) {
        void keep(move);
        return;
      }
      setMoved(({ [move.place.id]: _, ...others }) => others);
      onCrossed();
    },
  };

  return {
    /** The places where they were put last. */
    shown,
    handlers,
    moveByKey,
    saveNow,
    /** Whether the tap that is being told of only ends a drag. */
    endsDrag(): boolean {
      const isEnd = hasDragged.current;
      hasDragged.current = false;
      return isEnd;
    },
  };
}
