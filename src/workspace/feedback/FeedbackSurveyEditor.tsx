/*
 * Edits a survey's wording and its list of questions in one form. Survey data is cut down to the
 * editable fields on the way in and turned into changes by toSurveyChanges on the way out. The
 * question list is a single field whose value is replaced as a whole when a question is added,
 * moved or removed, while the inputs inside a question write to paths such as questions.0.label.
 * Which inputs a question has depends on its type and on whether it is a standard one.
 */
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Chip } from "@/kit/badges/Chip";
import { SortableList } from "@/kit/drag/SortableList";
import { Field, FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { labelled } from "@/kit/values/labelled";
import { FeedbackSurvey, type FeedbackQuestion, type SurveyChanges } from "./feedback";
import { newQuestion, toSurveyChanges } from "./survey-changes";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";

/**
 * The kinds offered for the organiser's own questions, in the order of the select. The values also
 * end the questionTypes translation keys, so a new kind needs a text there, and a branch in
 * QuestionFields if it has options or items.
 */
const TYPES = ["rating", "nps", "choice", "rating_each", "text"];

interface FeedbackSurveyEditorProps {
  eventId: string;
  survey: FeedbackSurvey;
  onClose: () => void;
}

/**
 * What the form holds: the editable parts together with the version they were read from. Keeping
 * the version among the values ties it to the text being edited, even if the survey prop is
 * refreshed meanwhile.
 */
interface Values extends SurveyChanges {
  /** The one that the user has seen, so that nothing of a colleague's is overwritten. */
  version: number;
}

/**
 * Used for the first values and again for a copy the form hands back, so both have the same four
 * fields. A field that should become editable has to be added here, or the form never receives it.
 */
const valuesOf = ({ title, intro, questions, version }: FeedbackSurvey): Values => ({
  title,
  intro,
  questions,
  version,
});

/** A survey's title, introduction and questions. What is left empty has the standard wording. */
export function FeedbackSurveyEditor({ eventId, survey, onClose }: FeedbackSurveyEditorProps) {
  // The event's name goes to the labels hook, whose questionLabel names the rows and their remove
  // buttons.
  const { t, questionLabel } = useFeedbackLabels(useOpenEvent().displayName);
  const { update } = useFeedbackMutations(eventId);
  // The draft place contains the survey's id, which keeps the drafts of two surveys apart. A copy
  // is parsed as a FeedbackSurvey before its fields are used. On submit the version is split off
  // and put over the one in the survey prop, so the update carries the version the user started
  // from. Questions are identified by key but their inputs by index, so after a move the paths
  // follow the new order. Removing uses toSpliced, which returns a new array and leaves the form's
  // current value untouched.
  return (
    <FormDialog<Values>
      size="lg"
      title={t("actions.edit")}
      draftPlace={`feedback-survey/${survey.id}`}
      initialValues={valuesOf(survey)}
      valuesOf={(copy) => valuesOf(parse(FeedbackSurvey, copy))}
      onSubmit={({ version, ...values }) =>
        update({ survey: { ...survey, version }, changes: toSurveyChanges(values) })
      }
      onClose={onClose}
    >
      <TextField name="title" label={t("questions.surveyTitle")} placeholder={t(`standardTitles.${survey.audience}`)} />
      <TextAreaField name="intro" label={t("questions.intro")} placeholder={t(`standardIntros.${survey.audience}`)} />
      <Field<FeedbackQuestion[]> name="questions" label={t("questions.title")} required={t("questions.none")}>
        {({ value: questions, set }) => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            <SortableList
              aria-label={t("questions.title")}
              items={questions}
              getItemId={({ key }) => key}
              getItemLabel={questionLabel}
              onReorder={set}
              itemClassName="tw:flex tw:items-start tw:gap-2 tw:border tw:border-line tw:bg-surface tw:p-3"
              renderItem={(question, { index, handle }) => (
                <>
                  {handle}
                  <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-3">
                    <QuestionFields at={`questions.${index}`} question={question} />
                  </div>
                  <Button
                    size="icon"
                    variant="transparent"
                    aria-label={labelled(t("questions.remove"), questionLabel(question))}
                    startIcon={<Icon name="trash" size={16} />}
                    onClick={() => set(questions.toSpliced(index, 1))}
                  />
                </>
              )}
            />
            <Button
              fitContent
              variant="tertiary"
              startIcon={<Icon name="plus" size={16} />}
              onClick={() => set([...questions, newQuestion()])}
            >
              {t("questions.add")}
            </Button>
          </div>
        )}
      </Field>
    </FormDialog>
  );
}

/** A standard question can be reworded; one of the organiser's own has its kind of answer too. */
function QuestionFields({ at, question }: { at: string; question: FeedbackQuestion }) {
  // The same event name as in the editor, so a placeholder here matches the label shown for the
  // row.
  const { t, questionLabel, optionLabel } = useFeedbackLabels(useOpenEvent().displayName);
  const { standard, type, options } = question;
  const types = TYPES.map((value) => ({ value, label: t(`questionTypes.${value}`) }));
  // The start of an added option or item. Its key is empty, as it hasn't been given one at this
  // point.
  const newRow = { key: "", label: "" };
  // Counts rows with visible text; spaces alone don't count. Rows "Yes" and "  " give 1, which is
  // too few for a choice but enough for a list of items.
  const namedIn = (rows: { label: string }[]) => rows.filter(({ label }) => label.trim()).length;
  // A standard question shows its usual wording as a placeholder, so its label may stay empty,
  // while an own question must have one. Standard choices are listed as plain text and can't be
  // changed; standard items are chips that can be taken away but not added to. Own questions get
  // editable rows for both, with at least two named options or one named item. The remaining types
  // need no further inputs.
  return (
    <>
      {standard ? (
        <TextField
          name={`${at}.label`}
          label={t("questions.label")}
          hint={t(`questionTypes.${type}`)}
          placeholder={questionLabel({ standard, label: "" })}
        />
      ) : (
        <FieldRow>
          <TextField name={`${at}.label`} label={t("questions.label")} required />
          <SelectField name={`${at}.type`} label={t("questions.type")} options={types} required />
        </FieldRow>
      )}
      {type === "choice" && standard && (
        <p className="tw:text-sm tw:text-ink-soft">
          {options.map((option) => optionLabel(question, option)).join(" · ")}
        </p>
      )}
      {type === "choice" && !standard && (
        <RowsField
          name={`${at}.options`}
          label={t("questions.options")}
          newRow={newRow}
          addLabel={t("questions.addOption")}
          required={t("questions.twoOptions")}
          check={(rows) => namedIn(rows) < 2 && t("questions.twoOptions")}
        >
          {(place) => <TextField name={`${place}.label`} />}
        </RowsField>
      )}
      {type === "rating_each" && standard && (
        <Field<FeedbackQuestion["items"]>
          name={`${at}.items`}
          label={t("questions.items")}
          required={t("questions.oneItem")}
        >
          {({ value: items, set }) => (
            <div className="tw:flex tw:flex-wrap tw:gap-1.5">
              {items.map((item) => (
                <Chip key={item.key} text={item.label} onRemove={() => set(items.filter((each) => each !== item))} />
              ))}
            </div>
          )}
        </Field>
      )}
      {type === "rating_each" && !standard && (
        <RowsField
          name={`${at}.items`}
          label={t("questions.items")}
          newRow={newRow}
          addLabel={t("questions.addItem")}
          required={t("questions.oneItem")}
          check={(rows) => !namedIn(rows) && t("questions.oneItem")}
        >
          {(place) => <TextField name={`${place}.label`} />}
        </RowsField>
      )}
    </>
  );
}
