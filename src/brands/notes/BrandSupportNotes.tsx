/*
 * Lists the support notes of the open brand and lets the signed-in user add notes and change or
 * delete their own. One piece of state, `writing`, decides whether the dialog is open and whether
 * it adds or edits. Saving and deleting both name the list's path as what to refresh, so the table
 * follows the server and the component doesn't patch the rows itself.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { asListed } from "@/kernel/form/as-listed";
import { useWrite } from "@/kernel/form/useWrite";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { draftOf, type Note, type NoteDraft } from "@/kernel/notes/note";
import { NoteDialog } from "@/kernel/notes/NoteDialog";
import { NotesTable } from "@/kernel/notes/NotesTable";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { deleteBrandNote, notesPath, notesQuery, saveBrandNote } from "./brand-notes";

export function BrandSupportNotes() {
  const { t } = useTranslation("brands", { keyPrefix: "supportNotes" });
  const brand = useOpenBrand();
  const { user } = useFrameNavigation().viewer;
  const notes = useQuery(notesQuery(brand.id));
  // Undefined means that the dialog is closed, `{}` that a new note is being written, and `{ note
  // }` that this note is being edited. The object around the note is what tells the first two
  // apart.
  const [writing, setWriting] = useState<{ note?: Note }>();
  const refreshes = { path: notesPath(brand.id) };
  const save = useWrite({
    // The id is read from `writing`, not from the draft. Without one, `saveBrandNote` creates a
    // note; with one, it updates that note.
    write: ({ note }: NoteDraft, attempt) => saveBrandNote(brand.id, writing?.note?.id, note, attempt),
    refreshes,
  });
  // `start` asks before it deletes, because `confirm` is given. The question is shown by
  // `remove.dialog`, so that has to stay in the rendered output.
  const remove = useWrite({
    write: (note: Note) => deleteBrandNote(brand.id, note.id),
    refreshes,
    confirm: {
      title: t("deleteNoteTitle"),
      message: t("deleteConfirm"),
      confirmLabel: t("deleteNote"),
      tone: "danger",
    },
  });

  // The table opens with the newest note first. The note dialog is mounted only while `writing` is
  // set, so its state starts anew each time it is opened.
  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setWriting({})}>
          {t("createNote")}
        </Button>
      }
    >
      <LoadState
        of={notes}
        empty={<EmptyState iconName="notes" title={t("noNotesTitle")} description={t("noNotesMessage")} />}
      >
        {(rows) => (
          <NotesTable
            aria-label={t("title")}
            catalogue="brands"
            data={rows}
            getRowId={({ id }) => id}
            initialSort={{ key: "createdAt", direction: "desc" }}
            getExpandedContent={({ note }) => <p className="tw:whitespace-pre-line tw:wrap-anywhere">{note}</p>}
            rowMenu={(note) => {
              // Authors are matched by email, letter for letter. The server refuses changes to
              // other people's notes as well, so this check just spares the user a menu whose
              // actions would fail.
              if (note.creatorEmail !== user.email) return [];
              return [
                { label: t("edit"), onClick: () => setWriting({ note }) },
                { label: t("delete"), variant: "danger", onClick: () => remove.start(note) },
              ];
            }}
          />
        )}
      </LoadState>
      {writing && (
        <NoteDialog
          catalogue="brands"
          title={t(writing.note ? "editNoteTitle" : "createNoteTitle")}
          note={writing.note}
          now={asListed(notesQuery(brand.id), writing.note, draftOf)}
          onSubmit={save}
          onClose={() => setWriting(undefined)}
        />
      )}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
