/*
 * A dialog in which a brand writes a new support request with a subject, a message and a priority.
 * The values go through the write from the support service, which is also given onCreated, so this
 * component never calls that itself. Opening and closing are left to the parent.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import type { SupportThread } from "../support-thread";
import { SUPPORT_BODY_MAX, SUPPORT_SUBJECT_MAX, useOpenSupportRequest } from "./support-service";
import type { SupportRequestInput } from "./support-service";

/**
 * The priority starts at "normal", so the submit check needs to look at the two texts alone. They
 * are trimmed for it, and a subject of spaces keeps the button disabled.
 */
const EMPTY: SupportRequestInput = { subject: "", body: "", priority: "normal" };

interface Props {
  brandId: string;
  isOpen: boolean;
  onClose: () => void;
  onCreated: (thread: SupportThread) => void;
}

export function GetHelpModal({ brandId, isOpen, onClose, onCreated }: Props) {
  const { t } = useTranslation("supportInbox");
  // Passed whole to the dialog as its onSubmit, which starts it with the form's values.
  const ask = useOpenSupportRequest(brandId, onCreated);
  return (
    <FormDialog
      isOpen={isOpen}
      title={t("getHelp.title")}
      initialValues={EMPTY}
      submitLabel={t("getHelp.send")}
      isSubmitDisabled={({ subject, body }) => !subject.trim() || !body.trim()}
      onSubmit={ask}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("getHelp.description")}</p>
      <TextField
        name="subject"
        label={t("getHelp.subjectLabel")}
        placeholder={t("getHelp.subjectPlaceholder")}
        maxLength={SUPPORT_SUBJECT_MAX}
        required
        isFirst
      />
      <TextAreaField
        name="body"
        label={t("getHelp.bodyLabel")}
        placeholder={t("getHelp.bodyPlaceholder")}
        rows={5}
        maxLength={SUPPORT_BODY_MAX}
        required
      />
      <SelectField
        name="priority"
        label={t("getHelp.priorityLabel")}
        options={["normal", "high", "urgent"].map((value) => ({ value, label: t(`priority.${value}`) }))}
      />
    </FormDialog>
  );
}
