/*
 * Asks for feedback in a form dialog and hands the text, with the attempt from `useWrite`, to
 * `submitDashboardFeedback`. `onSent` is the success callback of that write.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { TextAreaField } from "@/kit/form/fields";
import { FEEDBACK_MAX_LENGTH, submitDashboardFeedback } from "./feedback";

/**
 * Gives the form its initial values and, through `typeof`, the type of what is written.
 */
const BLANK = { text: "" };

export function WrittenFeedbackDialog({ onSent, onClose }: { onSent: () => void; onClose: () => void }) {
  const { t } = useTranslation("common", { keyPrefix: "dashboardFeedback" });
  // Blank text can't be submitted, which matches the service, where trimmed empty text sends
  // nothing.
  const send = useWrite({
    write: ({ text }: typeof BLANK, attempt) => submitDashboardFeedback(text, attempt),
    onSuccess: onSent,
  });
  return (
    <FormDialog
      title={t("dialogTitle")}
      submitLabel={t("write.send")}
      initialValues={BLANK}
      isSubmitDisabled={({ text }) => !text.trim()}
      onSubmit={send}
      onClose={onClose}
    >
      <TextAreaField
        name="text"
        label={t("write.label")}
        hint={t("write.hint")}
        isFirst
        autoResize
        rows={5}
        maxLength={FEEDBACK_MAX_LENGTH}
      />
    </FormDialog>
  );
}
