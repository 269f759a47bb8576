/*
 * Asks for the name and description under which something is saved as a template, and hands both
 * to the caller. Saving itself is left to onSave.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

interface SaveAsTemplateModalProps {
  /**
   * Fills the name field at first; without it the field starts empty.
   */
  defaultName?: string;
  /**
   * Gets both values trimmed, so " May news " arrives as "May news". Its promise is returned to
   * the form's submit.
   */
  onSave: (values: { name: string; description: string }) => Promise<unknown>;
  onClose: () => void;
}

export function SaveAsTemplateModal({ defaultName = "", onSave, onClose }: SaveAsTemplateModalProps) {
  const { t } = useTranslation("marketing", { keyPrefix: "saveAsTemplate" });
  return (
    <FormDialog
      title={t("title")}
      submitLabel={t("save")}
      draftName={false}
      initialValues={{ name: defaultName, description: "" }}
      onSubmit={({ name, description }) => onSave({ name: name.trim(), description: description.trim() })}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("helpText")}</p>
      <TextField
        name="name"
        label={t("nameLabel")}
        placeholder={t("namePlaceholder")}
        required={t("nameRequired")}
        isFirst
      />
      <TextAreaField name="description" label={t("descriptionLabel")} placeholder={t("descriptionPlaceholder")} />
    </FormDialog>
  );
}
