import { isObject, readList, readRecord } from "@/kernel/api/loose-values";
import { optional, record, text, type Infer } from "@/kernel/api/record";

/** What somebody is at in the workspace. */
export interface PresenceFocus {
  entityKind: string;
  entityId: string;
  /** "editing", or else only looking. */
  mode: string;
}

/** A teammate who has the workspace open. */
export interface PresenceViewer {
  id: number;
  name: string;
  lastSeen: number;
  focus: PresenceFocus | null;
}

export const readViewers = (list: unknown): PresenceViewer[] =>
  readList(list).flatMap((viewer) => {
    const { id, name, last_seen: lastSeen, focus } = readRecord(viewer);
    if (typeof id !== "number" || typeof name !== "string" || typeof lastSeen !== "number") return [];
    return { id, name, lastSeen, focus: isObject(focus) ? readFocus(focus) : null };
  });

const readFocus = (focus: Record<string, unknown>): PresenceFocus => ({
  entityKind: String(focus.entity_kind ?? ""),
  entityId: String(focus.entity_id ?? ""),
  mode: String(focus.mode ?? ""),
});

/** Who looks after a record. */
export const EmAssignment = record({
  entityKind: text,
  entityId: text,
  /** What the record is called. */
  label: optional(text),
  assignedAt: optional(text),
  assignedToCustomerId: text,
  assignedToName: optional(text),
  note: optional(text),
});
export type EmAssignment = Infer<typeof EmAssignment>;
