import { apiClient } from "@/kernel/api/api-client";
import { id, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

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

export const notesPath = (eventId: string) => `events/${eventId}/notes`;

export const notesQuery = (eventId: string) => pagedQuery({ path: notesPath(eventId), of: Note });

export function saveNote(eventId: string, noteId: string | undefined, draft: NoteDraft, attempt: Attempt) {
  const body = { ...draft, note: draft.note.trim() };
  const path = notesPath(eventId);
  return noteId ? apiClient.patch(`${path}/${noteId}`, body, attempt) : apiClient.post(path, body, attempt);
}

export const deleteNote = (eventId: string, note: Note) => apiClient.delete(`${notesPath(eventId)}/${note.id}`);
