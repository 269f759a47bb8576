/*
 * Shows the notes of the open event as a paged, searchable table with actions to create, view,
 * edit and delete. The first three go through one action state that opens EventNoteActionDialog;
 * deleting has its own write with a confirmation. Both the dialog's save and the deletion refresh
 * the path of the event's notes, so the table follows a change.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { usePagedList } from "@/kernel/lists/usePagedList";
import type { Note } from "@/kernel/notes/note";
import { NotesTable } from "@/kernel/notes/NotesTable";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { deleteNote, notesPath, notesQuery } from "./event-notes";
import { EventNoteActionDialog, type NoteAction } from "./EventNoteActionDialog";

export function EventNotesPage() {
  const { t } = useTranslation("events", { keyPrefix: "supportNotes" });
  const event = useOpenEvent();
  const notes = usePagedList(notesQuery(event.id));
  // Undefined means no dialog. Closing sets it back, which unmounts the dialog, so the next one
  // starts with fresh fields.
  const [action, setAction] = useState<NoteAction>();
  // The row menu starts this with its note; the confirmation shows only because remove.dialog is
  // rendered at the end of the page.
  const remove = useWrite({
    write: (note: Note) => deleteNote(event.id, note),
    refreshes: { path: notesPath(event.id) },
    confirm: {
      title: t("deleteNote"),
      message: t("deleteConfirmation"),
      confirmLabel: t("deleteNote"),
      tone: "danger",
    },
  });

  // Two kinds of empty are told apart: with no notes at all the filter bar is left out and the
  // empty state shown, while a search without hits keeps the bar and shows the table's own
  // message.
  return (
    <DashboardSectionShell
      title={t("internalNotes")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setAction({ actionType: "create" })}>
          {t("createNote")}
        </Button>
      }
    >
      {!notes.isEmpty && <FilterBar {...notes.filterBar} />}
      <LoadState
        of={notes}
        isEmpty={() => notes.isEmpty}
        empty={<EmptyState iconName="notes" title={t("noNotesYet")} description={t("emptyMessage")} />}
      >
        {() => (
          <NotesTable
            {...notes.table}
            aria-label={t("internalNotes")}
            catalogue="events"
            emptyViewProps={{ emptyDataTitle: t("noNotesFound") }}
            rowMenu={(note) => [
              { label: t("viewNote"), onClick: () => setAction({ actionType: "view", data: note }) },
              { label: t("editNote"), onClick: () => setAction({ actionType: "edit", data: note }) },
              { label: t("deleteNote"), variant: "danger", onClick: () => remove.start(note) },
            ]}
          />
        )}
      </LoadState>
      {action && <EventNoteActionDialog {...action} onClose={() => setAction(undefined)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
