/*
 * Draws the inputs for one question, picked by its kind, and binds them to the form by paths below
 * `at`, such as "fields.2.label". Plain values are written by the field itself, while a change of
 * the options or the type goes through helpers, because other values depend on it.
 * `useHasOtherFee` compares the edited fee with the saved form to decide on a hint. `RuleFields`
 * edits the conditions under which the question is shown, and offers as their sources the
 * questions above it that have a plain answer.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { labelled } from "@/kit/values/labelled";
import { formsQuery, type FormValues } from "../customer-form";
import {
  followingOptions,
  hasPlainAnswer,
  isAnswerable,
  isChoice,
  kindOf,
  kindredTypes,
  OPERATORS,
  PREFILL_SOURCES,
  PREFILL_TYPES,
  REPEAT_RANGE,
  VALUE_OPERATORS,
  withOptions,
  withType,
} from "../questions";
import type { FormOption, FormQuestion, VisibilityRule } from "../questions";
import { FormOptionsEditor } from "./FormOptionsEditor";

interface QuestionFieldsProps {
  /** The question's name in the form, such as "fields.2". */
  at: string;
  question: FormQuestion;
  /** The questions above it; left out in a repeat section, which is shown or hidden as a whole. */
  earlier?: FormQuestion[];
  isNew: boolean;
  /** A repeat section's own questions. */
  children: ReactNode;
}

/**
 * Leaves out options that have no name yet, since they would be blank entries in the select. From
 * "Bar" with the value "bar" and an unnamed option, it makes one entry, labelled "Bar" and storing
 * "bar". Without options the list is empty.
 */
const choicesOf = (options: FormOption[] = []) =>
  options.filter(({ name }) => name).map(({ name, value }) => ({ value, label: name }));

/** Whether some may have agreed already to what the saved form asks for. */
function useHasOtherFee({ name, settings }: FormQuestion): boolean {
  const event = useOpenEvent();
  const formId = useForm<FormValues>().values.id;
  // While the list is loading, or if the form isn't in it, `form` is undefined. Then `saved` is
  // too, and the answer is false.
  const form = useQuery(formsQuery(event.id)).data?.find(({ id }) => id === formId);
  // Matched by name and not by place, because the question may have been moved since the form was
  // saved.
  const saved = form?.fields.find((each) => each.name === name)?.settings;
  // Without a saved amount there is no earlier fee, and with no submissions nobody can have agreed
  // to one.
  if (!saved?.amount || form?.submissionsCount === 0) return false;
  // The amounts are compared as numbers, so "50" and "50.00" are the same fee, while "150" is
  // another one. The currency is compared as text.
  return Number(settings.amount) !== Number(saved.amount) || settings.currency !== saved.currency;
}

export function QuestionFields({ at, question, earlier, isNew, children }: QuestionFieldsProps) {
  const { t } = useTranslation(["eventForms", "customers"]);
  const form = useForm<FormValues>();
  const kind = kindOf(question);
  const { prefill, rules } = question.settings;
  // A prefill that is already set keeps its field on screen even where the kind or a repeat
  // section doesn't allow one, so that it can still be cleared. `findFormProblems` points to that
  // very field.
  const mayPrefill = !!prefill || (!!earlier && PREFILL_TYPES.includes(kind));
  const hasOtherFee = useHasOtherFee(question);
  // May be empty, and then the select for the type is left out.
  const types = kindredTypes(question);
  const defaultAnswer = { name: `${at}.defaultValue`, label: t("customers:customerForms.prefilledAnswer") };
  // The open lower bound lets a limit be negative.
  const anyNumber = { min: -Infinity, decimals: 2 };

  function changeOptions(options: FormOption[]) {
    // Writes the whole list first, so that rules on this question follow an option whose value
    // changes: if "A" with the value "a" is renamed and now has "bar_2", a rule that waits for "a"
    // gets "bar_2". Both helpers need `question` as it was before the change, to compare it with
    // the new options.
    form.set("fields", followingOptions(form.values.fields, question, options));
    // Comes second, since this path lies inside the list just written. The other way round, a list
    // made from this render's values could put the old options back.
    form.set(at, withOptions(question, options));
  }

  return (
    <>
      {kind === "paragraph" ? (
        <TextAreaField
          name={`${at}.label`}
          label={t("types.paragraph")}
          placeholder={t("placeholders.text")}
          isFirst={isNew}
        />
      ) : (
        <FieldRow>
          <TextField
            name={`${at}.label`}
            label={isAnswerable(question) ? t("question.label") : t("types.heading")}
            required={t("problems.noLabel")}
            isFirst={isNew}
          />
          <TextField name={`${at}.description`} label={t("question.help")} />
        </FieldRow>
      )}
      {isChoice(question) && (
        <Field<FormOption[] | undefined> name={`${at}.options`}>
          {({ id, value = [] }) => <FormOptionsEditor idPrefix={id} options={value} onChange={changeOptions} />}
        </Field>
      )}
      {kind === "number" && (
        <FieldRow>
          <NumberField name={`${at}.settings.min`} label={t("question.min")} {...anyNumber} />
          <NumberField name={`${at}.settings.max`} label={t("question.max")} {...anyNumber} />
        </FieldRow>
      )}
      {kind === "fee_acknowledgement" && (
        <FieldRow>
          <FigureTextField
            name={`${at}.settings.amount`}
            label={t("question.fee")}
            currency={question.settings.currency ?? ""}
            required={t("problems.feeAmount")}
            hint={hasOtherFee && t("question.feeChanged")}
          />
          <TextField
            name={`${at}.settings.currency`}
            label={t("common:currency")}
            maxLength={3}
            clean={(code) => code.toUpperCase()}
            required={t("problems.feeCurrency")}
          />
        </FieldRow>
      )}
      {kind === "repeat" && (
        <FieldRow>
          <NumberField
            name={`${at}.settings.repeat.max`}
            label={t("question.repeatMax")}
            hint={t("question.repeatMaxHint", REPEAT_RANGE)}
            required={t("problems.repeatRange")}
          />
          <TextField
            name={`${at}.settings.repeat.addLabel`}
            label={t("question.addLabel")}
            placeholder={t("question.addLabelPlaceholder")}
          />
        </FieldRow>
      )}
      {children}
      {(mayPrefill || types.length > 0) && (
        <FieldRow>
          {types.length > 0 && (
            <SelectField
              name={`${at}.type`}
              label={t("question.type")}
              options={types.map((value) => ({ value, label: t(`types.${value}`) }))}
              onChange={(type) => type !== question.type && form.set(at, withType(question, type))}
            />
          )}
          {isChoice(question) ? (
            <SelectField {...defaultAnswer} options={choicesOf(question.options)} isClearable />
          ) : (
            <TextField {...defaultAnswer} />
          )}
          {mayPrefill && (
            <SelectField
              name={`${at}.settings.prefill`}
              label={t("question.prefill")}
              placeholder={t("prefill.none")}
              options={PREFILL_SOURCES.map((value) => ({ value, label: t(`prefill.${value}`) }))}
              isClearable
            />
          )}
        </FieldRow>
      )}
      {isAnswerable(question) && <ToggleField name={`${at}.required`} label={t("question.required")} />}
      {(earlier || !!rules?.length) && (
        <RuleFields
          name={`${at}.settings.rules`}
          count={rules?.length}
          sources={(earlier ?? []).filter(hasPlainAnswer)}
        />
      )}
    </>
  );
}

/**
 * Edits the rules as rows of a source question, an operator and, for the operators in
 * `VALUE_OPERATORS`, an answer. A new row starts with the last source, which is the nearest
 * suitable question above. Without sources the maximum is 0, so there is nothing to add a rule on.
 */
function RuleFields({ name, count, sources }: { name: string; count?: number; sources: FormQuestion[] }) {
  const { t } = useTranslation("eventForms");
  const form = useForm();
  return (
    <RowsField<VisibilityRule>
      name={name}
      label={labelled(t("rules.title"), count ? t("rules.when") : t("rules.always"))}
      newRow={{ field: sources.at(-1)?.name ?? "", operator: "is", value: "" }}
      max={sources.length ? undefined : 0}
      addLabel={t("rules.add")}
    >
      {(at, rule) => {
        // Undefined if the rule's question was removed or now stands below this one. The answer is
        // then a text field.
        const source = sources.find((each) => each.name === rule.field);
        // A fee can only be answered with "yes", and a choice with one of its options. For other
        // sources this is false or undefined, which leads to a text field.
        const answers =
          source?.type === "fee_acknowledgement"
            ? [{ name: t("answers.yes"), value: "yes" }]
            : source && isChoice(source) && source.options;
        // Choosing another question also empties the value at this name, because an answer to the
        // former one may not exist among the new one's options.
        const answer = { name: `${at}.value`, label: t("answers.filters.answer") };
        return (
          <>
            <SelectField
              name={`${at}.field`}
              label={t("rules.question")}
              options={sources.map((each) => ({ value: each.name, label: each.label || t("questions.untitled") }))}
              onChange={() => form.set(answer.name, "")}
            />
            <SelectField
              name={`${at}.operator`}
              label={t("rules.operator")}
              options={OPERATORS.map((value) => ({ value, label: t(`rules.${value}`) }))}
            />
            {VALUE_OPERATORS.includes(rule.operator) &&
              (answers ? <SelectField {...answer} options={choicesOf(answers)} /> : <TextField {...answer} />)}
          </>
        );
      }}
    </RowsField>
  );
}
