import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

export interface CollectiveDetails {
  name: string;
  purpose?: string;
  description?: string;
}

interface CollectiveFormModalProps {
  isOpen: boolean;
  onClose: () => void;
  onSubmit: (details: CollectiveDetails) => Promise<unknown>;
  initialValues?: CollectiveDetails;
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
  const { name = "", purpose = "", description = "" } = initialValues ?? {};
  return (
    <FormDialog
      {...dialog}
      title={title ?? t("createCollective")}
      submitLabel={submitLabel ?? t("createCollective")}
      initialValues={{ name, purpose, description }}
      onSubmit={(values) =>
        onSubmit({
          name: values.name.trim(),
          purpose: values.purpose.trim() || undefined,
          description: values.description.trim() || undefined,
        })
      }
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
