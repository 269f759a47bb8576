import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useVolunteeringLabels } from "../useVolunteeringLabels";

interface EmailTemplateFieldsProps {
  idPrefix: string;
  /** An email without words isn't sent. */
  required?: boolean;
}

/** The subject and the words of an email to volunteers; the form's values are `subject` and `message`. */
export function EmailTemplateFields({ idPrefix, required }: EmailTemplateFieldsProps) {
  const { t } = useVolunteeringLabels();
  return (
    <>
      <TextField id={`${idPrefix}-subject`} name="subject" label={t("decide.subject")} required={required} />
      <TextAreaField
        id={`${idPrefix}-message`}
        name="message"
        label={t("decide.message")}
        hint={t("decide.placeholders")}
        rows={8}
        required={required}
      />
    </>
  );
}
