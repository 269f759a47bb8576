/*
 * Pointer events on the canvas become clicks, taps, hovers and area selections of map items. A
 * press lives from pointerdown to release, and its drag flag decides whether the release selects
 * an area or looks for one item under the pointer. Single items are found by a raycast against the
 * drawing's targets, areas by projecting the seats' centres. Both work in pixels from the canvas's
 * top left corner, so every position goes through the same conversion first.
 */
import { Raycaster, Vector2, Vector3, type Camera } from "three";
import type { Drawing } from "./drawing";
import type { MapItem } from "./map-item";
import { SELECT_LIMIT, type Box, type Point } from "./seat-map-data";
import { isTouchMode } from "./touch-mode";

interface PickerEvents {
  isSelectionOn: () => boolean;
  onClick: (seat: MapItem) => void;
  onTap: (seat: MapItem, position: Point) => void;
  onClearTap: () => void;
  onMouseOver: (seat: MapItem, position: Point) => void;
  onMouseOut: (seat: MapItem) => void;
  /** The area that is being dragged out; nothing once it is let go. */
  onSelectMove: (box: Box | undefined) => void;
  onSelectUp: (seats: MapItem[]) => void;
}

/** A press that moves further than this many pixels is a drag. */
const SLACK = 5;

const boxOf = (from: Point, to: Point): Box => ({
  x: Math.min(from.x, to.x),
  y: Math.min(from.y, to.y),
  width: Math.abs(from.x - to.x),
  height: Math.abs(from.y - to.y),
});

/** Turns what the pointer does on the canvas into events of seats. The listeners go with the canvas. */
export function attachPicker(canvas: HTMLElement, camera: Camera, drawing: Drawing, events: PickerEvents): void {
  const raycaster = new Raycaster();
  let shown: MapItem | undefined;
  let press: { at: Point; isDrag: boolean } | undefined;

  function positionOf({ clientX, clientY }: PointerEvent): Point {
    const { left, top } = canvas.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }

  function itemAt({ x, y }: Point): MapItem | undefined {
    // The raycaster wants -1 to 1 with y growing upwards: on a canvas of 800 by 400, the pixel
    // (600, 100) becomes (0.5, 0.5).
    raycaster.setFromCamera(new Vector2((x / canvas.clientWidth) * 2 - 1, 1 - (y / canvas.clientHeight) * 2), camera);
    const hits = raycaster.intersectObjects([...drawing.targets.keys()], false);
    // Flat shapes at one depth are equally far away, so the render order decides which of them is
    // on top.
    const [top] = hits.toSorted((a, b) => b.object.renderOrder - a.object.renderOrder);
    const item = top && drawing.targets.get(top.object)?.[top.instanceId ?? 0];
    // An item with an object type counts as no hit, yet it still covers what lies below, as only
    // the topmost hit is looked at.
    return item?.facts.objectType ? undefined : item;
  }

  function seatsIn(box: Box): MapItem[] {
    const isInside = ({ facts: { centre } }: MapItem) => {
      const { x, y } = new Vector3(centre.x, centre.y).project(camera);
      const [left, top] = [((x + 1) / 2) * canvas.clientWidth - box.x, ((1 - y) / 2) * canvas.clientHeight - box.y];
      return left >= 0 && left <= box.width && top >= 0 && top <= box.height;
    };
    // The limit comes last, so seats that can't be clicked don't use it up.
    return [...drawing.seats.values()].filter((seat) => seat.isClickable && isInside(seat)).slice(0, SELECT_LIMIT);
  }

  function show(item?: MapItem): void {
    if (shown) events.onMouseOut(shown);
    shown = item;
  }

  function cancel(): void {
    press = undefined;
    events.onSelectMove(undefined);
  }

  canvas.addEventListener("pointerdown", (event) => {
    // A second finger zooms.
    if (event.isPrimary && event.button === 0) press = { at: positionOf(event), isDrag: false };
    else cancel();
  });

  canvas.addEventListener("pointermove", (event) => {
    const position = positionOf(event);
    if (press) {
      // Once set, the flag stays, even if the pointer returns to its start. A move by (3, 4) is
      // exactly 5 pixels and still a click.
      press.isDrag ||= Math.hypot(position.x - press.at.x, position.y - press.at.y) > SLACK;
      if (press.isDrag) show();
      if (press.isDrag && events.isSelectionOn()) events.onSelectMove(boxOf(press.at, position));
    } else if (event.pointerType !== "touch") {
      show(itemAt(position));
      if (shown) events.onMouseOver(shown, position);
    }
  });

  // Only on release is it known that a press on a seat wasn't the start of a drag.
  canvas.addEventListener("pointerup", (event) => {
    if (!press) return;
    const [{ at, isDrag }, position] = [press, positionOf(event)];
    // This clears the press and the drawn area, so the values needed below are copied out first.
    cancel();
    if (isDrag) {
      if (events.isSelectionOn()) events.onSelectUp(seatsIn(boxOf(at, position)));
      return;
    }
    const item = itemAt(position);
    if (isTouchMode()) {
      show(item);
      if (item) events.onTap(item, position);
      else events.onClearTap();
    } else if (item?.isClickable) events.onClick(item);
  });

  canvas.addEventListener("pointercancel", cancel);
  canvas.addEventListener("pointerleave", (event) => event.pointerType !== "touch" && show());
  canvas.addEventListener("wheel", () => show(), { passive: true });
}
