import { useCollection } from "@/workspace/useCollection";
import { sessions } from "./sessions";

/** Tells whether ticket holders have, or may have, picked something of the programme, such as a talk, as a session. */
export function useIsPicked(): (programmingItemId: string | null | undefined) => boolean {
  const picked = useCollection(sessions).rows.filter(
    ({ status, pickedCount }) => status === "open" && pickedCount !== 0,
  );
  return (itemId) => !!itemId && picked.some(({ programmingItemId }) => programmingItemId === itemId);
}
