import { id, moment, number, optional, record, text, type Infer } from "../api/record";

/** An internal note about an event or a brand. */
export const Note = record({
  id,
  note: text,
  createdBy: text,
  creatorEmail: text,
  createdAt: moment,
  updatedAt: moment,
  version: optional(number),
});
export type Note = Infer<typeof Note>;

export const draftOf = (note?: Note) => ({ note: note?.note ?? "", version: note?.version ?? undefined });
export type NoteDraft = ReturnType<typeof draftOf>;

/** Each of these words its notes under "supportNotes". */
export type NoteCatalogue = "events" | "brands";
