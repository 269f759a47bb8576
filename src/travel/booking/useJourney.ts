import { useEffect, useEffectEvent, useState } from "react";
import { useStore } from "react-redux";
import { onSignOut } from "@/kernel/session/sign-out-steps";
import type { RootState } from "@/kernel/store/store";
import type { TravelSearchState } from "./search-state";
import type { TravellersDraft } from "./travellers";

interface Journey {
  search: TravelSearchState;
  /** Who travels, once somebody has typed it. */
  draft?: TravellersDraft;
}

/** By event, kind and user. They hold passports, so no storage gets them. */
const waiting = new Map<string, Journey>();
onSignOut((userId) => {
  for (const key of waiting.keys()) if (key.endsWith(`:${userId}`)) waiting.delete(key);
});

/** Where to, and who travels. Both wait for a user whose session ends meanwhile. */
export function useJourney(place: string, initialSearch: () => TravelSearchState) {
  const store = useStore<RootState>();
  const [key] = useState(() => `${place}:${store.getState().auth.realUser?.id}`);
  const [journey, setJourney] = useState<Journey>(() => waiting.get(key) ?? { search: initialSearch() });

  function keepIfSignedOut(left: Journey): void {
    const { realUser, hasLeft } = store.getState().auth;
    if (left.draft && !hasLeft && key !== `${place}:${realUser?.id}`) waiting.set(key, left);
  }
  const leave = useEffectEvent(() => keepIfSignedOut(journey));
  useEffect(() => {
    waiting.delete(key);
    return () => leave();
  }, [key]);

  return {
    ...journey,
    setSearch: (search: TravelSearchState) => setJourney((now) => ({ ...now, search })),
    setDraft(draft: TravellersDraft | undefined): void {
      setJourney((now) => ({ ...now, draft }));
      // Travellers tell what was typed as they are taken away, which may be the end of the whole page.
      keepIfSignedOut({ ...journey, draft });
    },
  };
}
