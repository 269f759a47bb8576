/*
 * Shows the dialog for creating, editing or viewing a note of the open event. Viewing gives plain
 * text; the other two share one form, whose save refreshes the event's notes.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import type { Note, NoteDraft } from "@/kernel/notes/note";
import { NoteDialog } from "@/kernel/notes/NoteDialog";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { notesPath, saveNote } from "./event-notes";

export interface NoteAction {
  actionType: "create" | "edit" | "view";
  data?: Note;
}

export function EventNoteActionDialog({ actionType, data, onClose }: NoteAction & { onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "supportNotes" });
  const event = useOpenEvent();
  const save = useWrite({
    // A new note has no data, so saveNote gets undefined as its id; an edit passes the id of the
    // existing note.
    write: (draft: NoteDraft, attempt) => saveNote(event.id, data?.id, draft, attempt),
    refreshes: { path: notesPath(event.id) },
  });

  // Stands after the hooks, since React needs the same hooks called on every render.
  if (actionType === "view")
    return (
      <BaseModal isOpen size="sm" title={t("viewNote")} onClose={onClose}>
        <p className="tw:whitespace-pre-line tw:wrap-anywhere">{data?.note}</p>
      </BaseModal>
    );
  const title = t(data ? "editNote" : "createNote");
  return <NoteDialog catalogue="events" title={title} note={data} onSubmit={save} onClose={onClose} />;
}
