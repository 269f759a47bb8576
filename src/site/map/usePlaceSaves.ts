import { useRef } from "react";
import { useSiteMapWrites, type PlaceChanges, type SiteMapItem } from "../site-map";

/**
 * Saves changes of places one after the other, each on top of the one before: the next may be wished before the map has
 * been read again, and so may a place's removal.
 */
export function usePlaceSaves(eventId: string) {
  const { changePlace, removePlace } = useSiteMapWrites(eventId);
  const versions = useRef(new Map<string, number>());
  const last = useRef<Promise<unknown>>(Promise.resolve());

  function inTurn<Answer>(place: SiteMapItem, write: (latest: SiteMapItem) => Promise<Answer>): Promise<Answer> {
    const send = () => write({ ...place, version: Math.max(place.version, versions.current.get(place.id) ?? 0) });
    const done = last.current.then(send, send);
    last.current = done;
    return done;
  }
  return {
    savePlace: (place: SiteMapItem, changes: PlaceChanges) =>
      inTurn(place, async (latest) => {
        const stored = await changePlace({ place: latest, changes });
        versions.current.set(place.id, stored.version);
        return stored;
      }),
    removePlace: (place: SiteMapItem) => inTurn(place, removePlace),
    isRemoving: removePlace.isPending,
  };
}
export type PlaceSaves = ReturnType<typeof usePlaceSaves>;
export type SavePlace = PlaceSaves["savePlace"];
