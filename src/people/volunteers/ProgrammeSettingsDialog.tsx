/*
 * Edits the settings of a programme in a form and saves them in one go. draftOf turns the saved
 * programme into form values, with the closing time as a day and each question's options as lines
 * of text; on submit questionOf and the submit handler turn them back. The two directions have to
 * match, so a field that changes its shape in one needs the reverse in the other. Whether a
 * question is private is settled last, when saving.
 */
import { fromZonedInputValue, toZonedInputValue } from "@/artists/event-clock";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { DateField, NumberField, SelectField, TagsField } from "@/kit/form/fields";
import { FieldRow } from "@/kit/form/Field";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { labelled } from "@/kit/values/labelled";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { ApplicationQuestionEditor, isPrivate, type QuestionDraft } from "./ApplicationQuestionEditor";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import type { Programme, RewardRule } from "./volunteering";

const NEW_QUESTION: QuestionDraft = { label: "", kind: "text", optionsText: "", required: false };
const NEW_REWARD: RewardRule = { key: "", label: "", shiftsNeeded: 3 };

/**
 * `private` takes three values here. A question saved as private gives true. One saved as not
 * private although its words sound sensitive gives false, so that an earlier "no" isn't overruled
 * by the words when the form opens. Otherwise it is undefined. `version` isn't shown in the form
 * and goes back with the save as it came.
 */
const draftOf = ({ state, closesAt, roles, questions, rewards, version }: Programme, zone: string) => ({
  state,
  closesAt: toZonedInputValue(closesAt, zone).slice(0, 10),
  roles,
  questions: questions.map(({ options, ...question }): QuestionDraft => ({
    ...question,
    // Where its words alone have left it open, new words decide again.
    private: question.private || (isPrivate({ label: question.label }) ? false : undefined),
    optionsText: options.join("\n"),
  })),
  rewards,
  version,
});

/**
 * Trims each line and drops the blank ones, since flatMap adds nothing for an empty array: the
 * lines " Small ", "" and "Large" become ["Small", "Large"]. A text question loses its options,
 * even if some were typed before its kind was changed.
 */
const questionOf = ({ optionsText, ...question }: QuestionDraft) => ({
  ...question,
  options: question.kind === "text" ? [] : optionsText.split("\n").flatMap((line) => line.trim() || []),
});

interface ProgrammeSettingsDialogProps {
  eventId: string;
  programme: Programme;
  onClose: () => void;
}

/** The form to apply, with questions of the organiser's own, and what volunteers earn. */
export function ProgrammeSettingsDialog({ eventId, programme, onClose }: ProgrammeSettingsDialogProps) {
  const { t } = useVolunteeringLabels();
  // The closing day is read and written in this one zone. On saving it becomes 23:59:59 of that
  // day there, so the form is open through the whole of its last day; a cleared day is saved as
  // null.
  const zone = useOpenEvent().timezone || "UTC";
  const { saveProgramme } = useVolunteerProgrammeActions(eventId);
  // Looks at the saved programme and not at the form's values, so unticking the box can't lift the
  // promise. The editor uses it to lock the box and the submit handler applies it again.
  const staysPrivate = ({ key }: QuestionDraft) =>
    programme.questions.some((saved) => saved.key === key && saved.private);
  return (
    <FormDialog
      size="lg"
      title={t("settings.title")}
      draftPlace={`volunteer-programme/${eventId}`}
      initialValues={draftOf(programme, zone)}
      onSubmit={({ questions, closesAt, ...draft }) =>
        saveProgramme({
          ...draft,
          closesAt: closesAt ? fromZonedInputValue(`${closesAt}T23:59:59`, zone) : null,
          questions: questions.map((question) => ({
            key: "",
            ...questionOf(question),
            private: staysPrivate(question) || isPrivate(question),
          })),
        })
      }
      onClose={onClose}
    >
      <FieldRow>
        <SelectField
          name="state"
          label={t("settings.state")}
          options={["draft", "open", "closed"].map((value) => ({ value, label: t(`form.${value}`) }))}
        />
        <DateField name="closesAt" label={t("settings.closesAt")} hint={t("settings.closesAtHint")} />
      </FieldRow>
      <TagsField name="roles" label={t("settings.roles")} hint={t("settings.rolesHint")} />
      <RowsField<QuestionDraft>
        name="questions"
        label={t("settings.questions")}
        hint={t("settings.questionsHint")}
        newRow={NEW_QUESTION}
        addLabel={t("settings.addQuestion")}
        removeLabel={({ label }) => labelled(t("settings.removeQuestion"), label)}
      >
        {(at, question) => (
          <ApplicationQuestionEditor at={at} question={question} staysPrivate={staysPrivate(question)} />
        )}
      </RowsField>
      <RowsField<RewardRule>
        name="rewards"
        label={t("settings.rewards")}
        hint={t("settings.rewardsHint")}
        newRow={NEW_REWARD}
        addLabel={t("settings.addReward")}
      >
        {(at) => (
          <>
            <TextField name={`${at}.label`} label={t("settings.rewardLabel")} required />
            <NumberField name={`${at}.shiftsNeeded`} label={t("settings.shiftsNeeded")} min={1} required />
          </>
        )}
      </RowsField>
    </FormDialog>
  );
}
