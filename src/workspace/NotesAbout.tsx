/*
 * Shows a card with the notes about one subject and module, and lets those who may manage notes
 * add, edit and delete them. The rows of `useNotes` are narrowed to the subject, then by
 * `isNoteFor` with the user's permissions, and sorted anew on each render. Adding goes through the
 * form in the card, editing through a dialog that is open while `edited` holds a note, and
 * deleting through `removal`, whose dialog is drawn at the end of the card. All three work on the
 * same `notes` collection.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { RowMenu } from "@/kit/actions/Actions";
import { TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { isNoteFor, type EventNote } from "./notes/notes";
import { isAbout, type About } from "./subject";
import { useNotes } from "./notes/useNotes";
import { useWorkspace } from "./useWorkspace";
import { useRemoval } from "./useRemoval";

/** The team's notes about one record, the newest first. */
export function NotesAbout({ subject, module }: About) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "notes" });
  const format = useFormat();
  const { permissions } = useWorkspace();
  const mayEdit = permissions.canManageNotes;
  const notes = useNotes();
  // The note in the edit dialog, or undefined while that is closed. It is the row as it stood when
  // "edit" was chosen; a later read of the list doesn't replace it here.
  const [edited, setEdited] = useState<EventNote>();
  // The dates are compared as text, which gives their order in time only while they share one
  // format and zone, as ISO timestamps do. Comparing `other` with `one` turns the order round, so
  // "2027-05-04" comes before "2027-05-03".
  const shown = notes.rows
    .filter(isAbout({ subject, module }))
    .filter(isNoteFor(permissions))
    .toSorted((one, other) => other.createdAt.localeCompare(one.createdAt));

  const removal = useRemoval(notes, () => ({
    title: t("deleteTitle"),
    message: t("deleteMessage"),
    label: t("delete"),
    notice: t("removed"),
  }));

  return (
    <Card title={t("title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {mayEdit && (
        <Form
          clearsOnSubmit
          aria-label={t("title")}
          draftName={`note ${JSON.stringify(subject)} ${module}`}
          initialValues={{ body: "" }}
          onSubmit={async ({ body }) => {
            // The button is disabled while the trimmed body is empty, so a note of mere spaces
            // isn't sent by it. A subject without a module is stored with null. The notice comes
            // after the await, so an add that fails doesn't claim success.
            await notes.add({ body: body.trim(), subject, module: module ?? null });
            notifySuccess(t("added"));
          }}
        >
          {({ values }) => (
            <>
              <TextAreaField name="body" label={t("new")} rows={2} />
              <SubmitButton variant="tertiary" disabled={!values.body.trim()}>
                {t("add")}
              </SubmitButton>
              <AskOnLeaving />
            </>
          )}
        </Form>
      )}
      <LoadState of={notes} isEmpty={() => false}>
        {() =>
          shown.length ? (
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {shown.map((note) => (
                <li key={note.id} className="tw:flex tw:items-start tw:gap-2 tw:py-2.5">
                  <div className="tw:min-w-0 tw:grow">
                    <NotedCell
                      notes={[
                        note.author,
                        format.moment(note.createdAt),
                        note.editedAt && (note.editedBy ? t("editedBy", { name: note.editedBy }) : t("edited")),
                      ]}
                    >
                      <span className="tw:wrap-anywhere tw:whitespace-pre-line">{note.body}</span>
                    </NotedCell>
                  </div>
                  {mayEdit && (
                    <RowMenu
                      name={note.body.slice(0, 40)}
                      actions={[
                        { label: t("edit"), onClick: () => setEdited(note) },
                        { label: t("delete"), variant: "danger", onClick: () => removal.remove(note) },
                      ]}
                    />
                  )}
                </li>
              ))}
            </ul>
          ) : (
            <p className="tw:text-ink-soft">{t("none")}</p>
          )
        }
      </LoadState>
      {edited && (
        <FormDialog
          size="sm"
          title={t("edit")}
          initialValues={notes.formOf(edited).initialValues}
          valuesOf={notes.readCopy}
          onSubmit={(values, { changes }) => notes.change(values, changes)}
          onClose={() => setEdited(undefined)}
        >
          <TextAreaField name="body" label={t("note")} rows={5} required isFirst />
        </FormDialog>
      )}
      {removal.dialog}
    </Card>
  );
}
