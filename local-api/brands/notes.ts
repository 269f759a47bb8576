/*
 * Lets people with the right to a brand's notes list, write, change and remove them, and keeps
 * changes and removals for a note's author. Both resources work on one table, since the list has
 * the path "notes" and the other actions "note".
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource, type Asked } from "../resource.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { UserRow } from "../world.ts";

type Author = Pick<UserRow, "firstName" | "lastName" | "email">;
/**
 * The author's name and email are copied in, so a later change to the user leaves old notes as
 * they are.
 */
type NoteRow = Author & { id: string; brandId: string; note: string; createdAt: string; updatedAt: string };

const authorOf = ({ firstName, lastName, email }: Author): Author => ({ firstName, lastName, email });

const brandNotes = table<NoteRow>((world) => [
  {
    id: "1",
    brandId: "10",
    note: "Mara prefers a call to an email on show days. Their contract is up for renewal in the spring.",
    ...authorOf(USERS.platformSupport),
    createdAt: toApiTime(world.startedAt),
    updatedAt: toApiTime(world.startedAt),
  },
]);

/**
 * The author is known by the email copied into the note.
 */
function needAuthor({ email }: NoteRow, { user }: Asked): void {
  if (email !== user.email) throw new Refusal(403, "Only its author can change a note");
}

export function addBrandNoteRoutes(api: Api): void {
  const now = () => toApiTime(api.world.now());
  addResource(api, { path: "brand/:brandId/notes", table: brandNotes, may: "brand.notes", only: ["list"] });
  addResource(api, {
    path: "brand/:brandId/note",
    table: brandNotes,
    may: "brand.notes",
    only: ["create", "change", "remove"],
    fields: { note: "" },
    check({ note }, asked) {
      // A new note has no row before it, so nothing is compared then; a removal is tested through
      // onRemove instead.
      if (asked.before) needAuthor(asked.before, asked);
      return { note: !note.trim() && "Required" };
    },
    onCreate: (_note, { user }) => ({ ...authorOf(user), createdAt: now(), updatedAt: now() }),
    onChange: () => ({ updatedAt: now() }),
    onRemove: needAuthor,
  });
}
