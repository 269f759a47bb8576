/*
 * Derives seat lists from ids without changing its input, so each result can go straight into
 * React state.
 */
import { SEAT_STATUSES, type Place, type SeatStatusMap } from "../renderer/seat-map-data";

/**
 * The set drops repeats and keeps first positions: a, b with b, c gives a, b, c.
 */
export const withSeats = (selected: readonly string[], more: readonly string[]): string[] => [
  ...new Set([...selected, ...more]),
];

export const toggled = (selected: readonly string[], id: string): string[] =>
  selected.includes(id) ? selected.filter((each) => each !== id) : withSeats(selected, [id]);

/** The ids of a section's or an area's free places that aren't selected yet, from the front. */
export const freePlacesIn = (
  { places, statuses }: { places: Place[]; statuses: SeatStatusMap },
  groupId: string,
  selected: readonly string[],
): string[] =>
  places
    .filter((place) => place.groupId === groupId && statuses[place.id] === SEAT_STATUSES.AVAILABLE)
    .flatMap(({ id }) => (selected.includes(id) ? [] : id));

/**
 * Places come back in the map's order, not that of `ids`, and ids without a place are dropped.
 */
export function placesWith({ places }: { places: Place[] }, ids: readonly string[]): Place[] {
  const wanted = new Set(ids);
  return places.filter(({ id }) => wanted.has(id));
}
