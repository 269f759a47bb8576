/*
 * Picks the input that suits the kind of a question: a select for yes or no and for a choice, a
 * larger text area for long text, and a single line for everything else. The answer is stored
 * under the name that the form passes in.
 */
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useVendorLabels } from "@/site/useTraderLabels";
import type { ApplicationQuestion } from "./trade-application";

/** One of the organiser's own questions. */
export function TradeApplicationQuestionField({ question, name }: { question: ApplicationQuestion; name: string }) {
  const { t } = useVendorLabels();
  const { id, kind, required, options } = question;
  const field = {
    name,
    required,
    id: `trade-question-${id}`,
    label: required ? question.label : `${question.label} ${t("apply.optional")}`,
  };
  if (kind === "yes_no" || kind === "choice") {
    // A choice uses the organiser's own wording as both value and label. Yes and no are stored as
    // fixed words and only their labels are translated, so the answer doesn't depend on the
    // language.
    const answers = kind === "choice" ? options : ["yes", "no"];
    return (
      <SelectField
        {...field}
        aria-label={question.label}
        placeholder={t("apply.choose")}
        options={answers.map((value) => ({ value, label: kind === "choice" ? value : t(`answers.${value}`) }))}
      />
    );
  }
  if (kind === "long_text") return <TextAreaField {...field} rows={3} autoResize maxLength={5000} />;
  return <TextField {...field} maxLength={1000} />;
}
