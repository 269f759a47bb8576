import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField, TagsField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Callout } from "@/kit/status/Callout";
import { FORM_MODES, type FormMode, type FormQuestion } from "../../page/form-questions";
import { validateFormQuestions } from "./form-question-checks";

const QUESTION_TYPES = ["text", "email", "number", "textarea", "select", "checkbox"] as const;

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
  const { mode, questions } = useForm<{ mode: FormMode; questions: FormQuestion[] }>().values;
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
          {({ value, set }) => (
            <div className="tw:flex tw:flex-col tw:gap-2">
              <SortableList
                items={value}
                getItemId={({ key }) => key}
                getItemLabel={({ label }) => label || t("unnamed")}
                onReorder={set}
                renderItem={(question, { index, handle }) => (
                  <div className="tw:flex tw:items-start tw:gap-1 tw:[&>:first-child]:mt-2.5">
                    {handle}
                    <DisclosurePanel
                      className="tw:grow"
                      title={<span className="tw:line-clamp-1">{question.label || t("unnamed")}</span>}
                      defaultOpen={!question.label}
                    >
                      <div className="tw:flex tw:flex-col tw:gap-3">
                        <TextField name={`questions.${index}.label`} label={t("label")} required />
                        <SelectField
                          name={`questions.${index}.type`}
                          label={t("type")}
                          options={QUESTION_TYPES.map((type) => ({ value: type, label: t(`types.${type}`) }))}
                        />
                        {question.type === "select" && (
                          <TagsField name={`questions.${index}.choices`} label={t("choices")} hint={t("choicesHint")} />
                        )}
                        {question.type !== "select" && question.type !== "checkbox" && (
                          <TextField name={`questions.${index}.placeholder`} label={t("placeholder")} />
                        )}
                        <CheckboxField name={`questions.${index}.required`} label={t("required")} />
                        <Button
                          variant="secondary"
                          size="sm"
                          fitContent
                          startIcon={<Icon name="trash" size={14} />}
                          onClick={() => set(value.toSpliced(index, 1))}
                        >
                          {t("remove")}
                        </Button>
                      </div>
                    </DisclosurePanel>
                  </div>
                )}
              />
              <Button
                variant="tertiary"
                size="sm"
                fitContent
                startIcon={<Icon name="plus" size={14} />}
                onClick={() => set([...value, newQuestion()])}
              >
                {t("add")}
              </Button>
              {needsEmail && <Callout iconName="warning">{t("needsEmail")}</Callout>}
              {tooMany && <Callout iconName="warning">{t("tooMany")}</Callout>}
            </div>
          )}
        </Field>
      )}
    </>
  );
}
