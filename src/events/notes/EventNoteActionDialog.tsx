import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextAreaField } from "@/kit/form/fields";
import { draftOf, Note, notesPath, saveNote, type NoteDraft } from "./event-notes";

export interface NoteAction {
  actionType: "create" | "edit" | "view";
  data?: Note;
}

export function EventNoteActionDialog({ actionType, data, onClose }: NoteAction & { onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "supportNotes" });
  const event = useOpenEvent();
  const save = useWrite({
    write: (draft: NoteDraft, attempt) => saveNote(event.id, data?.id, draft, attempt),
    refreshes: { path: notesPath(event.id) },
  });

  if (actionType === "view")
    return (
      <BaseModal isOpen size="sm" title={t("viewNote")} onClose={onClose}>
        <p className="tw:whitespace-pre-line tw:wrap-anywhere">{data?.note}</p>
      </BaseModal>
    );
  return (
    <FormDialog
      size="sm"
      title={t(data ? "editNote" : "createNote")}
      submitLabel={t(data ? "updateNote" : "createNote")}
      initialValues={draftOf(data)}
      valuesOf={(copy) => draftOf(parse(Note, copy))}
      onSubmit={save}
      onClose={onClose}
    >
      <TextAreaField name="note" label={t("noteLabel")} placeholder={t("notePlaceholder")} rows={5} required />
    </FormDialog>
  );
}
