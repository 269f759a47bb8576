import { useRef } from "react";
import { useSiteMapWrites, type PlaceChanges, type SiteMapItem } from "../site-map";

/**
 * Saves changes of places one after the other, each on top of the one before: the next may be wished before the map has
 * been read again.
 */
export function usePlaceSaves(eventId: string) {
  const { changePlace } = useSiteMapWrites(eventId);
  const versions = useRef(new Map<string, number>());
  const last = useRef<Promise<unknown>>(Promise.resolve());

  return function save(place: SiteMapItem, changes: PlaceChanges): Promise<SiteMapItem> {
    async function send() {
      const version = Math.max(place.version, versions.current.get(place.id) ?? 0);
      const stored = await changePlace({ place: { ...place, version }, changes });
      versions.current.set(place.id, stored.version);
      return stored;
    }
    const saved = last.current.then(send, send);
    last.current = saved;
    return saved;
  };
}
export type SavePlace = ReturnType<typeof usePlaceSaves>;
