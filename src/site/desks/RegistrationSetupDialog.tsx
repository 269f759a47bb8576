/*
 * Edits how an event's registration is set up, with a badge preview that follows the form before
 * anything is saved. Having no question is null in the setup but an empty string in the form, so
 * values are converted on their way in and back again on submit.
 */
import { BadgePreview } from "@/desks/BadgePreview";
import { RegistrationSetup, useSaveRegistrationSetup, type RegistrationView } from "@/desks/registration-setup";
import { useRegistrationLabels } from "@/desks/useRegistrationLabels";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField, RadioField, SelectField } from "@/kit/form/fields";

interface RegistrationSetupDialogProps extends Pick<RegistrationView, "setup" | "questions" | "look"> {
  eventId: string;
  onClose: () => void;
}

/**
 * The draft's place includes the event's id, which keeps the drafts of two events apart. A copy is
 * parsed as a RegistrationSetup before the form takes it. The preview shows the chosen question's
 * label as its answer, or none if the id matches no question.
 */
export function RegistrationSetupDialog({ eventId, setup, questions, look, onClose }: RegistrationSetupDialogProps) {
  const { t } = useRegistrationLabels();
  const save = useSaveRegistrationSetup(eventId);
  // Used for both the saved setup and a parsed copy, so the form starts from the same shape either
  // way.
  const withText = (values: RegistrationSetup) => ({ ...values, questionId: values.questionId ?? "" });
  return (
    <FormDialog
      title={t("setup.title")}
      draftPlace={`registration-setup/${eventId}`}
      initialValues={withText(setup)}
      valuesOf={(copy) => withText(parse(RegistrationSetup, copy))}
      onSubmit={(values) => save({ ...values, questionId: values.questionId || null })}
      onClose={onClose}
    >
      {({ values: { badgeSize, questionId } }) => (
        <>
          <RadioField
            name="badgeSize"
            label={t("setup.size")}
            options={[
              { value: "a6", label: t("setup.sizeA6") },
              { value: "cr80", label: t("setup.sizeCard") },
            ]}
          />
          {questions.length > 0 && (
            <SelectField
              name="questionId"
              label={t("setup.question")}
              isClearable
              placeholder={t("setup.noQuestion")}
              options={questions.map(({ id, label }) => ({ value: id, label }))}
            />
          )}
          <CheckboxField name="printOnCheckIn" label={t("setup.printOnCheckIn")} />
          <CheckboxField name="emailLookup" label={t("setup.emailLookup")} />
          <BadgePreview size={badgeSize} look={look} answer={questions.find(({ id }) => id === questionId)?.label} />
        </>
      )}
    </FormDialog>
  );
}
