import { useTranslation } from "react-i18next";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

interface FaqFieldsProps {
  /** The names of the two values in the form around it. */
  question: string;
  answer: string;
  /** Off where the form itself decides about empty rows. */
  isRequired?: boolean;
  isFirst?: boolean;
}

/** One question with its answer; in a `RowsField`, a whole FAQ. It needs the "events" catalogue. */
export function FaqFields({ question, answer, isRequired = true, isFirst }: FaqFieldsProps) {
  const { t } = useTranslation("events", { keyPrefix: "faq" });
  const required = isRequired && t("required");
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <TextField
        name={question}
        label={t("questionLabel")}
        placeholder={t("questionPlaceholder")}
        required={required}
        isFirst={isFirst}
      />
      <TextAreaField name={answer} label={t("answerLabel")} placeholder={t("answerPlaceholder")} required={required} />
    </div>
  );
}
