import {
  closestCenter,
  type ClientRect,
  type CollisionDetection,
  type DroppableContainer,
  type KeyboardCoordinateGetter,
} from "@dnd-kit/core";

/** Where something can be dropped: on an item, or at the end of a zone. */
export interface Place {
  droppableId: string;
  type: string;
  index: number;
  /** The number of items in the zone. */
  count: number;
  /** What a screen reader calls the item or the zone. */
  label?: string;
  zoneLabel?: string;
}

export const placeOf = (entry: { data: { current?: { place?: Place } } } | null | undefined): Place | undefined =>
  entry?.data.current?.place;

const isZone = (place: Place | undefined) => place !== undefined && place.index === place.count;

/** A drop further than this from every zone is given up. */
const REACH = 80;

const centre = ({ left, top, width, height }: ClientRect) => ({ x: left + width / 2, y: top + height / 2 });

const distance = ({ x, y }: { x: number; y: number }, rect: ClientRect) =>
  Math.hypot(Math.max(rect.left - x, 0, x - rect.right), Math.max(rect.top - y, 0, y - rect.bottom));

/** The keyboard goes from item to item, and stops at a zone only when it is empty. */
const keyboardStops = (containers: DroppableContainer[], type: string | undefined) =>
  containers.filter((container) => {
    const place = placeOf(container);
    return place !== undefined && place.type === type && (!isZone(place) || place.count === 0);
  });

/** The place that a dragged item would take, among those of its own type. */
export const findPlace: CollisionDetection = (drag) => {
  const { pointerCoordinates: pointer, droppableRects: rects } = drag;
  const source = placeOf(drag.active);
  if (!pointer) {
    return closestCenter({ ...drag, droppableContainers: keyboardStops(drag.droppableContainers, source?.type) });
  }

  const places = drag.droppableContainers
    .flatMap((container) => {
      const [place, rect] = [placeOf(container), rects.get(container.id)];
      if (!place || !rect || place.type !== source?.type) return [];
      // Once each: every edge that is read asks the page how far it has scrolled.
      return [{ id: container.id, place, rect, away: distance(pointer, rect) }];
    })
    .sort((a, b) => a.away - b.away);
  const zones = places.filter(({ place }) => isZone(place));
  const [zone] = zones;
  if (!zone) return [];
  const isOwnZone = zone.place.droppableId === source?.droppableId;
  if (zone.away > REACH && !(isOwnZone && zones.length === 1)) return [];

  const items = places.filter(({ place }) => place.droppableId === zone.place.droppableId && !isZone(place));
  const found = isOwnZone
    ? items[0]
    : items.sort((a, b) => a.place.index - b.place.index).find(({ rect }) => centre(rect).y > pointer.y);
  return [{ id: (found ?? zone).id }];
};

const directions: Record<string, [x: number, y: number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

/** Carries the item to the nearest place in the direction of an arrow key. */
export const stepToNextPlace: KeyboardCoordinateGetter = (event, { context }) => {
  const { active, over, collisionRect, droppableContainers, droppableRects } = context;
  const direction = directions[event.code];
  if (!direction || !active || !collisionRect) return undefined;
  event.preventDefault();

  const here = droppableRects.get(over?.id ?? active.id) ?? collisionRect;
  const from = centre(here);
  const [next] = keyboardStops(droppableContainers.getEnabled(), placeOf(active)?.type)
    .flatMap(({ id }) => {
      const rect = droppableRects.get(id);
      if (!rect) return [];
      const to = centre(rect);
      const [dx, dy] = [to.x - from.x, to.y - from.y];
      const ahead = dx * direction[0] + dy * direction[1];
      const aside = Math.abs(dx * direction[1] + dy * direction[0]);
      const isAhead = ahead > (direction[0] ? here.width : here.height) / 2;
      return isAhead ? [{ to, cost: ahead + 3 * aside }] : [];
    })
    .sort((a, b) => a.cost - b.cost);
  return next && { x: next.to.x - collisionRect.width / 2, y: next.to.y - collisionRect.height / 2 };
};
