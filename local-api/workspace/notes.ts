/*
 * Keeps notes on an event or one of its records, written through the API or entered by other code
 * with noteAbout. A client sends only the text and what it is about; author, last editor and time
 * of editing are set here.
 */
import type { Api } from "../api.ts";
import { may } from "../rights.ts";
import { toIso } from "../times.ts";
import { addCollection, enter, noNumber, noText, workspaceTable } from "./collection.ts";
import type { World } from "../world.ts";
import { seedNotes } from "./seed.ts";

const written = { body: "", module: noText, subject_kind: "event", subject_id: noText };

export const noteFields = {
  ...written,
  created_by_customer_id: noNumber,
  updated_by_customer_id: noNumber,
  edited_at: noText,
};

const notes = workspaceTable(noteFields, seedNotes);

/** What comes with a record and has no place in it. */
export function noteAbout(world: World, eventId: string, [kind, id]: [kind: string, id: string], body: string): void {
  // An empty body enters nothing. No user is given, so the author stays at the default of
  // noteFields.
  if (body) enter(world, "note", notes, { ...noteFields, eventId, body, subject_kind: kind, subject_id: id });
}

export const addNoteRoutes = (api: Api) =>
  addCollection(api, {
    path: "notes",
    kind: "note",
    table: notes,
    fields: written,
    // Both conditions must hold: a finance note about a crew member needs event.finances and
    // event.edit.
    mayRead: (user, { eventId, module, subject_kind }) =>
      (module !== "finance" || may(api.world, user, "event.finances", eventId)) &&
      (!["crew", "press_member"].includes(subject_kind) || may(api.world, user, "event.edit", eventId)),
    check: ({ body }) => ({ body: !body.trim() && "Required" }),
    reasons: { body: "note_empty" },
    // edited_at stays null until the first change, which tells an untouched note from an edited
    // one.
    onCreate: (_, { user }) => ({
      created_by_customer_id: Number(user.id),
      updated_by_customer_id: Number(user.id),
      edited_at: null,
    }),
    onChange: (_, { user }) => ({
      updated_by_customer_id: Number(user.id),
      edited_at: toIso(api.world.now()),
    }),
  });
