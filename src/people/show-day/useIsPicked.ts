import { sessions } from "@/artists/sessions";
import { useCollection } from "@/workspace/useCollection";
import type { Cue } from "../cues";

/** Tells whether ticket holders have picked the talk of one of these cues as a session. */
export function useIsPicked(): (cues: readonly Cue[]) => boolean {
  const { rows } = useCollection(sessions);
  return (cues) =>
    rows.some(
      ({ programmingItemId: itemId, status, pickedCount }) =>
        !!itemId && status === "open" && pickedCount > 0 && cues.some((cue) => cue.programmingItemId === itemId),
    );
}
