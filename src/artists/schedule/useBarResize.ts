import { useEffect, useEffectEvent, useRef, useState, type KeyboardEvent, type PointerEvent } from "react";
import type { TimeSlotRecord } from "../programming-items";
import type { ScheduleDay } from "./schedule-days";
import { barOf, latestStartOn, movedBy, STEP, type BarEdge, type BarResize } from "./timeline";

/** A press that moves less than this is a click. */
const CLICK_PX = 4;
/** A finger scrolls the page, unless it rests on a bar for so long. */
const HOLD_MS = 350;
/** Several steps by the keys are one change. */
const REST_MS = 600;
const KEYS: Record<string, number> = { ArrowLeft: -STEP, ArrowRight: STEP };

/**
 * Changes a set's times on its track: with the pointer, with a finger that rests on the bar or drags one of its ends, and
 * with the arrow keys, which move the set, or with Shift its end.
 */
export function useBarResize(day: ScheduleDay, onDone: (resize: BarResize) => void) {
  const track = useRef<HTMLDivElement>(null);
  const [resize, setResize] = useState<BarResize>();
  const wasDragged = useRef(false);
  const waiting = useRef<AbortController>(undefined);
  useEffect(() => () => waiting.current?.abort(), []);

  function begin(slot: TimeSlotRecord, edge: BarEdge, originClientX: number, trackWidthPx: number) {
    const bar = barOf(slot, day);
    if (!bar) return undefined;
    const { startOffsetMinutes: start, endOffsetMinutes: end, totalMinutes } = bar;
    const offsets = { startNormalized: start, endNormalized: end, previewStart: start, previewEnd: end };
    return { edge, slot, originClientX, trackWidthPx, totalMinutes, latestStart: latestStartOn(day), ...offsets };
  }

  function followed(begun: BarResize, { clientX }: MouseEvent): BarResize {
    const moved = clientX - begun.originClientX;
    wasDragged.current ||= Math.abs(moved) >= CLICK_PX;
    return wasDragged.current ? movedBy((moved / begun.trackWidthPx) * begun.totalMinutes, begun) : begun;
  }

  function finish(last: BarResize) {
    setResize(undefined);
    const { startOffsetMinutes: start, endOffsetMinutes: end } = barOf(last.slot, day) ?? {};
    if (last.previewStart !== start || last.previewEnd !== end) onDone(last);
  }

  const onMove = useEffectEvent((event: MouseEvent) => resize && setResize(followed(resize, event)));
  const onRelease = useEffectEvent((event: MouseEvent) => resize && finish(followed(resize, event)));
  const by = resize && (resize.trackWidthPx ? "pointer" : "keys");
  const leave = () => void (resize && by === "keys" && finish(resize));
  const onRest = useEffectEvent(leave);
  useEffect(() => {
    if (by !== "keys") return undefined;
    const rest = setTimeout(onRest, REST_MS);
    return () => clearTimeout(rest);
  }, [by, resize]);
  useEffect(() => {
    if (!by) return undefined;
    const heard = new AbortController();
    const { signal } = heard;
    const cancel = () => setResize(undefined);
    addEventListener("keydown", ({ key }) => key === "Escape" && cancel(), { signal });
    if (by === "pointer") {
      addEventListener("pointermove", onMove, { signal });
      addEventListener("pointerup", onRelease, { signal });
      addEventListener("pointercancel", cancel, { signal });
      // Or a finger that rests would open a menu.
      addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
    }
    return () => heard.abort();
  }, [by]);

  // Safari only lets a listener hold the page still that was there before the finger.
  const onTouchMove = useEffectEvent((event: TouchEvent) => by === "pointer" && event.preventDefault());
  useEffect(() => {
    const element = track.current;
    element?.addEventListener("touchmove", onTouchMove, { passive: false });
    return () => element?.removeEventListener("touchmove", onTouchMove);
  }, []);

  function press(event: PointerEvent, slot: TimeSlotRecord, edge: BarEdge) {
    const { button, clientX, pointerType, currentTarget, pointerId } = event;
    const width = track.current?.getBoundingClientRect().width ?? 0;
    if (button !== 0 || width <= 0) return;
    event.stopPropagation();
    wasDragged.current = false;
    if (by === "keys") return leave();
    if (edge === "both" && pointerType === "touch")
      return waitForHold(() => {
        wasDragged.current = true;
        setResize(begin(slot, edge, clientX, width));
      });
    currentTarget.setPointerCapture(pointerId);
    setResize(begin(slot, edge, clientX, width));
  }

  function waitForHold(start: () => void) {
    waiting.current?.abort();
    const wait = new AbortController();
    waiting.current = wait;
    const timer = setTimeout(() => {
      wait.abort();
      start();
    }, HOLD_MS);
    wait.signal.addEventListener("abort", () => clearTimeout(timer));
    for (const sign of ["pointerup", "pointercancel", "scroll"])
      addEventListener(sign, () => wait.abort(), { signal: wait.signal, capture: true });
  }

  function pressKey(event: KeyboardEvent, slot: TimeSlotRecord) {
    const step = KEYS[event.key];
    if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    const edge = event.shiftKey ? "end" : "both";
    let begun = resize?.slot.id === slot.id ? resize : begin(slot, edge, 0, 0);
    if (!begun) return;
    if (begun.edge !== edge)
      begun = { ...begun, edge, startNormalized: begun.previewStart, endNormalized: begun.previewEnd };
    setResize(movedBy(begun.previewEnd - begun.endNormalized + step, begun));
  }

  return {
    /** For the element on which the bars stand. */
    track,
    /** The set whose times are being changed. */
    resize,
    press,
    pressKey,
    /** The keys do something else now. */
    leave,
    /** The click that ends a drag opens nothing; one by the keyboard always does. */
    isClick: ({ detail }: { detail: number }) => !detail || !wasDragged.current,
  };
}
