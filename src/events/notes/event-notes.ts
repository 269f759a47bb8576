/*
 * Reads, saves and deletes an event's notes, at addresses that all start from what `notesPath`
 * builds.
 */
import { apiClient } from "@/kernel/api/api-client";
import { pagedQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { Note, type NoteDraft } from "@/kernel/notes/note";

export const notesPath = (eventId: string) => `events/${eventId}/notes`;

export const notesQuery = (eventId: string) => pagedQuery({ path: notesPath(eventId), of: Note });

export function saveNote(eventId: string, noteId: string | undefined, draft: NoteDraft, attempt: Attempt) {
  // The trimming is done on a copy: " Doors at 7 " goes out as "Doors at 7", while the caller's
  // draft stays as typed.
  const body = { ...draft, note: draft.note.trim() };
  const path = notesPath(eventId);
  // An empty id counts as none too, and makes a new note.
  return noteId ? apiClient.patch(`${path}/${noteId}`, body, attempt) : apiClient.post(path, body, attempt);
}

export const deleteNote = (eventId: string, note: Note) => apiClient.delete(`${notesPath(eventId)}/${note.id}`);
