import { useMemo } from "react";
import { forgetDraft, readDraft, writeDraft } from "@/kernel/session/drafts";
import { useAppSelector } from "@/kernel/store/store";
import { parseDocument, toDocumentText } from "./creator-messages";

export interface SeatMapValues {
  name: string;
  seatMapData: unknown;
  seatMapImage: string | null;
  /** Tells which drawing the user's own began with. */
  drawnOn?: string;
}

/** The key of a map that has no id yet. */
export const NEW_MAP = "new";

/** Work in progress on an event's seat maps, under each map's id. It outlives a reload of the tab. */
export function useUnsavedSeatMaps(eventId: string) {
  const userId = useAppSelector((state) => state.auth.realUser?.id ?? "");
  return useMemo(() => {
    const nameOf = (key: string) => `seat-map:${eventId}:${key}`;
    const read = (key: string) => readDraft<SeatMapValues>(userId, nameOf(key));
    return {
      hasUnsavedSeatMap: (key: string) => read(key) !== undefined,
      readUnsavedSeatMap(key: string): Partial<SeatMapValues> | undefined {
        const kept = read(key);
        return kept && "seatMapData" in kept ? { ...kept, seatMapData: parseDocument(kept.seatMapData) } : kept;
      },
      // As text, so that no field of the creator's document is taken for a secret and left out.
      keepUnsavedSeatMap: (key: string, changes: Partial<SeatMapValues>) =>
        writeDraft(userId, nameOf(key), {
          ...changes,
          ...("seatMapData" in changes && { seatMapData: toDocumentText(changes.seatMapData) }),
        }),
      clearUnsavedSeatMap: (key: string) => forgetDraft(userId, nameOf(key)),
    };
  }, [userId, eventId]);
}
