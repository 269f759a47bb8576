/*
 * Shows the small form in which a note is written or changed. Whether `note` is given decides the
 * button's text, the draft's place and the starting values, while the caller's `onSubmit` does the
 * saving.
 */
import { useTranslation } from "react-i18next";
import { TextAreaField } from "@/kit/form/fields";
import { parse } from "../api/record";
import { FormDialog, type FormDialogProps } from "../form/FormDialog";
import { draftOf, Note, type NoteCatalogue, type NoteDraft } from "./note";

interface NoteDialogProps {
  catalogue: NoteCatalogue;
  title: string;
  /** The note to change; without one, a new note is written. */
  note?: Note;
  /** For notes without a version. */
  now?: FormDialogProps<NoteDraft>["now"];
  onSubmit: (draft: NoteDraft) => Promise<unknown>;
  onClose: () => void;
}

export function NoteDialog({ catalogue, note, ...dialog }: NoteDialogProps) {
  const { t } = useTranslation(catalogue, { keyPrefix: "supportNotes" });
  // Note 7 of "events" keeps its draft under "events-note/7"; a new note has no such place. A copy
  // passes through the `Note` record before its text and version become form values.
  return (
    <FormDialog
      {...dialog}
      id="noteActionForm"
      size="sm"
      submitLabel={t(note ? "updateNote" : "createNote")}
      draftPlace={note && `${catalogue}-note/${note.id}`}
      initialValues={draftOf(note)}
      valuesOf={(copy) => draftOf(parse(Note, copy))}
    >
      <TextAreaField name="note" label={t("noteLabel")} placeholder={t("notePlaceholder")} rows={5} required />
    </FormDialog>
  );
}
