/*
 * A dialog for the name, purpose and description of a collective. Its wording defaults to creating
 * one; a caller that edits passes initialValues, title and submitLabel. The dialog hands over the
 * text as entered, and toBody is there to trim it for a request.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

export type CollectiveDetails = Record<"name" | "purpose" | "description", string>;

/** Without what is empty. */
export const toBody = ({ name, purpose, description }: CollectiveDetails) => ({
  name: name.trim(),
  purpose: purpose.trim() || undefined,
  description: description.trim() || undefined,
});

interface CollectiveFormModalProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * Gets the entered values together with the saved ones that FormDialog supplies, so a caller can
   * compare the two.
   */
  onSubmit: (edit: Record<"values" | "saved", CollectiveDetails>) => Promise<unknown>;
  initialValues?: CollectiveDetails;
  draftPlace?: string;
  title?: string;
  submitLabel?: string;
}

export function CollectiveFormModal({
  initialValues,
  title,
  submitLabel,
  onSubmit,
  ...dialog
}: CollectiveFormModalProps) {
  const { t } = useTranslation("collectives");
  // Without initialValues each field starts as an empty string, never undefined.
  const { name = "", purpose = "", description = "" } = initialValues ?? {};
  return (
    <FormDialog
      {...dialog}
      title={title ?? t("createCollective")}
      submitLabel={submitLabel ?? t("createCollective")}
      initialValues={{ name, purpose, description }}
      onSubmit={(values, { saved }) => onSubmit({ values, saved })}
    >
      <TextField
        name="name"
        label={t("form.nameLabel")}
        placeholder={t("form.namePlaceholder")}
        required={t("errors.nameRequired")}
        isFirst
      />
      <TextField name="purpose" label={t("form.purposeLabel")} placeholder={t("form.purposePlaceholder")} />
      <TextAreaField name="description" label={t("form.descriptionLabel")} />
    </FormDialog>
  );
}
