/*
 * Declares the notes as a collection and holds the rule for who may see one. `isNoteFor` takes the
 * permissions first and returns a test for a single note, which suits a filter. Both conditions
 * must hold: a finance note about a crew member needs both permissions.
 */
import { id, number, optional, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { collection } from "../collection";
import { emModule, moduleToServer } from "../modules";
import type { RolePermissions } from "../role-permissions";
import { subjectBody, withSubject } from "../subject";
import { textOr } from "@/kernel/api/fallback-fields";

const EventNote = withSubject(
  record({
    id,
    body: text,
    module: optional(emModule),
    subjectKind: textOr("event"),
    subjectId: optional(text),
    createdByCustomerId: optional(text),
    updatedByCustomerId: optional(text),
    createdAt: text,
    editedAt: optional(text),
    version: number,
  }),
);
export type EventNote = Infer<typeof EventNote>;

/** What the organisers note about those who work there, and about money, isn't for everybody in the workspace. */
export const isNoteFor =
  ({ canViewFinance, canManageSchedule }: RolePermissions) =>
  ({ module, subject: { type } }: EventNote): boolean =>
    (canViewFinance || module !== "finance") && (canManageSchedule || (type !== "crew" && type !== "press_member"));

export const notes = collection({
  path: "notes",
  kind: "note",
  of: EventNote,
  // Authors and times are left out of what is sent. A note without a module skips
  // `moduleToServer`, which needs a string.
  toBody: ({ body, module, subject }) => ({
    body,
    module: module && moduleToServer(module),
    ...subjectBody(subject),
  }),
  label: "eventManagement:records.note",
  // A note has no title, so its first 60 characters stand in for one.
  nameOf: ({ body }) => body.slice(0, 60),
});
