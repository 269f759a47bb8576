/*
 * Asks for an internal note in a form dialog and hands the trimmed text to `onSave`. The submit
 * button, the counter and its colour share one count, so they can't disagree about whether a note
 * fits.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { cn } from "@/kit/cn";
import { TextAreaField } from "@/kit/form/fields";

/**
 * Inclusive, and counted after trimming: 5000 characters can be saved, 5001 can't.
 */
const NOTE_MAX = 5000;

interface InboxNoteDialogProps {
  fanLabel: string;
  /**
   * Its promise is returned from `onSubmit`, so a failed save reaches the dialog.
   */
  onSave: (text: string) => Promise<unknown>;
  onClose: () => void;
}

/** Writes down what only the team sees. */
export function InboxNoteDialog({ fanLabel, onSave, onClose }: InboxNoteDialogProps) {
  const { t } = useTranslation("socialInbox");
  // "  hi " counts as 2 and a note of spaces as 0, which keeps the submit button disabled.
  const usedBy = ({ text }: { text: string }) => text.trim().length;
  return (
    <FormDialog
      title={t("note.title")}
      submitLabel={t("note.save")}
      initialValues={{ text: "" }}
      draftName={`${t("note.title")} ${fanLabel}`}
      isSubmitDisabled={(values) => !usedBy(values) || usedBy(values) > NOTE_MAX}
      onSubmit={({ text }) => onSave(text.trim())}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p className="tw:text-sm tw:text-ink-soft">{t("note.hint", { fan: fanLabel })}</p>
          <TextAreaField name="text" label={t("note.label")} placeholder={t("note.placeholder")} rows={5} isFirst />
          <p className={cn("tw:text-xs", usedBy(values) > NOTE_MAX ? "tw:text-danger" : "tw:text-ink-soft")}>
            {t("composer.characterCount", { used: usedBy(values), max: NOTE_MAX })}
          </p>
        </>
      )}
    </FormDialog>
  );
}
