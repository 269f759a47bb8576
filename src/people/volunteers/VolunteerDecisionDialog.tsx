import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField } from "@/kit/form/fields";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { EmailTemplateFields } from "./EmailTemplateFields";
import type { DecisionAnswer, VolunteerDecision } from "./useVolunteerProgrammeActions";

const TITLES = {
  accept: "decide.titleAccept",
  waitlist: "decide.titleWaitlist",
  decline: "decide.titleDecline",
  shortlist: "decide.titleShortlist",
};

interface VolunteerDecisionDialogProps {
  decision: VolunteerDecision;
  /** How many people it is about. */
  count: number;
  onConfirm: (answer: DecisionAnswer) => Promise<unknown>;
  onClose: () => void;
}

/** Asks whether, and in which words, people hear of a decision. Nobody is told that they are on a shortlist. */
export function VolunteerDecisionDialog({ decision, count, onConfirm, onClose }: VolunteerDecisionDialogProps) {
  const { t } = useVolunteeringLabels();
  const canNotify = decision !== "shortlist";
  const template = (part: string) => (canNotify ? t(`decide.templates.${decision}.${part}`) : "");
  const isWordless = ({ notify, subject, message }: DecisionAnswer) => notify && !(subject.trim() && message.trim());
  return (
    <FormDialog<DecisionAnswer>
      title={t(TITLES[decision], { count })}
      draftName={false}
      initialValues={{ notify: canNotify, subject: template("subject"), message: template("message") }}
      submitLabel={({ notify }) => (notify ? t("decide.confirmEmail", { count }) : t("decide.confirm"))}
      isSubmitDisabled={isWordless}
      onSubmit={onConfirm}
      onClose={onClose}
    >
      {({ values }) =>
        canNotify && (
          <>
            <CheckboxField name="notify" label={t("decide.notify")} hint={t("decide.notifyHint")} />
            {values.notify && <EmailTemplateFields idPrefix="volunteer-decision" />}
          </>
        )
      }
    </FormDialog>
  );
}
