/*
 * Serves the notes on an event through the shared resource routes, starting from one seeded note.
 * A request supplies only the text; author and times are filled in by the hooks.
 */
import type { Note } from "../../src/kernel/notes/note.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";

export const eventNotes = table<Note & { eventId: string }>((world) => [
  {
    id: "1",
    eventId: "101",
    note: "The balcony is reached by stairs only. Offer step-free places on the main floor to anybody who asks.",
    createdBy: "Priya Nair",
    creatorEmail: "priya@kestrune.example",
    createdAt: toApiTime(world.now()),
    updatedAt: toApiTime(world.now()),
    version: 1,
  },
]);

export function addEventNoteRoutes(api: Api): void {
  // A function, so that each write gets its own time; a constant would keep the moment when the
  // routes were added.
  const now = () => toApiTime(api.world.now());
  addResource(api, {
    path: "events/:eventId/notes",
    table: eventNotes,
    may: "event.notes",
    fields: { note: "" },
    check: ({ note }) => ({ note: !note.trim() && "Required" }),
    onCreate: (_note, { user }) => ({
      createdBy: nameOf(user),
      creatorEmail: user.email,
      createdAt: now(),
      updatedAt: now(),
    }),
    // Author and creation time stay as they were, whoever edits the note.
    onChange: () => ({ updatedAt: now() }),
    version: "version",
    search: ({ note, createdBy, creatorEmail }) => [note, createdBy, creatorEmail],
  });
}
