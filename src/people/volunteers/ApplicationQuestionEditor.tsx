import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { QUESTION_KINDS } from "../volunteering-api";
import { isSensitive } from "./sensitive-questions";

export interface QuestionDraft {
  /** None for a new question. */
  key?: string;
  label: string;
  kind: string;
  /** One answer a line. */
  optionsText: string;
  /** Undefined until somebody has said so: then its words decide. */
  private?: boolean;
  required: boolean;
}

/** Whether only owners and admins may read the answers. */
export const isPrivate = ({ label, private: said }: Pick<QuestionDraft, "label" | "private">): boolean =>
  said ?? isSensitive(label);

interface ApplicationQuestionEditorProps {
  /** Its place in the form's values. */
  at: string;
  question: QuestionDraft;
  /** People have been told that their answers to it are private. */
  staysPrivate: boolean;
}

/** One question of the form to apply. */
export function ApplicationQuestionEditor({ at, question, staysPrivate }: ApplicationQuestionEditorProps) {
  const { t } = useVolunteeringLabels();
  const kinds = QUESTION_KINDS.map((value) => ({ value, label: t(`settings.questionKinds.${value}`) }));
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3">
      <div className="tw:grid tw:gap-3 tw:sm:grid-cols-[2fr_1fr]">
        <TextField
          name={`${at}.label`}
          label={t("settings.questionLabel")}
          placeholder={t("settings.questionLabel")}
          required
        />
        <SelectField name={`${at}.kind`} label={t("settings.questionKind")} options={kinds} />
      </div>
      {question.kind !== "text" && (
        <TextAreaField name={`${at}.optionsText`} label={t("settings.questionOptions")} rows={3} required />
      )}
      <Field<boolean> name={`${at}.private`} hint={staysPrivate && t("settings.questionStaysPrivate")}>
        {({ id, value, set }) => (
          <TwCheckbox
            id={id}
            label={t("settings.questionPrivate")}
            checked={staysPrivate || isPrivate({ label: question.label, private: value ?? undefined })}
            disabled={staysPrivate}
            onChange={({ target }) => set(target.checked)}
          />
        )}
      </Field>
      <CheckboxField name={`${at}.required`} label={t("settings.questionRequired")} />
    </div>
  );
}
