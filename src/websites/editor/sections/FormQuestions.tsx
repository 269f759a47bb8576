/*
 * Draws the inputs for the questions of a form section: a choice of mode and, in custom mode, an
 * editable list of questions. It keeps no state of its own: mode and questions are read from the
 * surrounding form, and the inputs write back to that form by paths such as questions.0.label. The
 * same validator that judges the questions as a whole runs on each render, so its warnings follow
 * the typing.
 */
import { useTranslation } from "react-i18next";
import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField, TagsField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { EditableRows } from "../../fields/EditableRows";
import { FORM_MODES, type FormMode, type FormQuestion } from "../../page/form-questions";
import { validateFormQuestions } from "./form-question-checks";

/**
 * The select of types lists them in this order, and each needs a text under types in the
 * translations.
 */
const QUESTION_TYPES = ["text", "email", "number", "textarea", "select", "checkbox"] as const;

/**
 * The key gives a row its identity while the label is still blank, and toBlockChange later names
 * it as the identity for joining two people's lists. It is therefore made once here and not
 * derived from the label. The choices start as an empty array because the validator reads their
 * length as soon as the type becomes select.
 */
const newQuestion = (): FormQuestion => ({
  key: `question-${crypto.randomUUID().slice(0, 8)}`,
  label: "",
  type: "text",
  required: false,
  placeholder: "",
  choices: [],
});

/** What a form asks: its usual questions, or the user's own. */
export function FormQuestions({ blockType }: { blockType: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.questions" });
  // These are the live values of the enclosing form, so the component has to be drawn inside one
  // that holds both members.
  const { mode, questions } = useForm<{ mode: FormMode; questions: FormQuestion[] }>().values;
  // The problems of single questions are not taken here; only the two that concern the whole list
  // are drawn below it.
  const { tooMany, needsEmail } = validateFormQuestions(blockType, questions);
  return (
    <>
      <SelectField
        name="mode"
        label={t("mode")}
        options={FORM_MODES.map((value) => ({ value, label: t(`modes.${value}`) }))}
      />
      {mode === "custom" && (
        <Field<FormQuestion[]> name="questions" label={t("title")}>
          {({ value, set, error }) => (
            <div className="tw:flex tw:flex-col tw:gap-2">
              <EditableRows
                rows={value}
                idOf={({ key }) => key}
                nameOf={({ label }) => label || t("unnamed")}
                isEmpty={({ label }) => !label}
                newRow={newQuestion}
                addLabel={t("add")}
                removeLabel={t("remove")}
                onChange={set}
              >
                {({ type: asked }, index) => (
                  <>
                    <TextField name={`questions.${index}.label`} label={t("label")} required />
                    <SelectField
                      name={`questions.${index}.type`}
                      label={t("type")}
                      options={QUESTION_TYPES.map((type) => ({ value: type, label: t(`types.${type}`) }))}
                    />
                    {asked === "select" && (
                      <TagsField name={`questions.${index}.choices`} label={t("choices")} hint={t("choicesHint")} />
                    )}
                    {asked !== "select" && asked !== "checkbox" && (
                      <TextField name={`questions.${index}.placeholder`} label={t("placeholder")} />
                    )}
                    <CheckboxField name={`questions.${index}.required`} label={t("required")} />
                  </>
                )}
              </EditableRows>
              {/* After a submit, the field's own error says it. */}
              {!error && needsEmail && <Callout iconName="warning">{t("needsEmail")}</Callout>}
              {!error && tooMany && <Callout iconName="warning">{t("tooMany")}</Callout>}
            </div>
          )}
        </Field>
      )}
    </>
  );
}
