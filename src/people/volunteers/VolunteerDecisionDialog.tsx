/*
 * Asks for the final word on a decision about one or more volunteers before it is carried out. The
 * decision and the people settle the title, the warnings and the starting text of the email. The
 * form then holds the answer, and its submit hands that DecisionAnswer to onConfirm. Nothing is
 * changed or sent from here.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useNamesInShort } from "@/workspace/useNamesInShort";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import type { Volunteer } from "../volunteers";
import { EmailTemplateFields } from "./EmailTemplateFields";
import type { DecisionAnswer, VolunteerDecision } from "./useVolunteerProgrammeActions";
import { hasLeft, isAccepted } from "./volunteer-steps";

const TITLES = {
  accept: "decide.titleAccept",
  waitlist: "decide.titleWaitlist",
  decline: "decide.titleDecline",
  shortlist: "decide.titleShortlist",
};

interface VolunteerDecisionDialogProps {
  decision: VolunteerDecision;
  people: Volunteer[];
  onConfirm: (answer: DecisionAnswer) => Promise<unknown>;
  onClose: () => void;
}

/** Asks whether, and in which words, people hear of a decision. Nobody is told that they are on a shortlist. */
export function VolunteerDecisionDialog({ decision, people, onConfirm, onClose }: VolunteerDecisionDialogProps) {
  const { t } = useVolunteeringLabels();
  const inShort = useNamesInShort();
  const count = people.length;
  // Counts only people with a non-empty email. With 5 people of whom 2 have none, the button
  // speaks of 3 emails; with 0 it falls back to the plain confirm label even while notify is
  // ticked.
  const reached = people.filter(({ email }) => email).length;
  // People who hold a place and would lose it; accepting takes none away. When 3 are declined and
  // 1 of them was accepted, all share the usual template, with the lost shifts put in as a
  // paragraph before the {organiser} mark. Only when all 3 were accepted does the other text
  // replace it.
  const leaving = decision === "accept" ? 0 : people.filter(isAccepted).length;
  const canNotify = decision !== "shortlist";
  const template = (part: string) => (canNotify ? t(`decide.templates.${decision}.${part}`) : "");
  // Whoever has been told of their place isn't thanked for applying.
  const message =
    decision === "decline" && leaving === count
      ? t("decide.placeLost")
      : template("message").replace(
          "{organiser}",
          leaving ? `${t("decide.shiftsLost")}\n\n{organiser}` : "{organiser}",
        );
  // Blocks the submit only while notify is on. Texts are trimmed first, so a subject of mere
  // spaces counts as missing.
  const isWordless = ({ notify, subject, message }: DecisionAnswer) => notify && !(subject.trim() && message.trim());
  return (
    <FormDialog<DecisionAnswer>
      title={t(TITLES[decision], { count })}
      draftName={false}
      initialValues={{ notify: canNotify, subject: template("subject"), message }}
      submitLabel={({ notify }) =>
        notify && reached ? t("decide.confirmEmail", { count: reached }) : t("decide.confirm")
      }
      isSubmitDisabled={isWordless}
      onSubmit={onConfirm}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {decision === "accept" && <EventOffNotice />}
          <p className="tw:font-medium">{inShort(people.map(({ fullName }) => fullName))}</p>
          {leaving > 0 && (
            <Callout iconName="warning">
              {sentences(t("decide.losesPlace", { count: leaving }), !values.notify && t("decide.tellThem"))}
            </Callout>
          )}
          {decision === "accept" && people.some(hasLeft) && <Callout>{t("decide.checkReturned")}</Callout>}
          {canNotify && <CheckboxField name="notify" label={t("decide.notify")} hint={t("decide.notifyHint")} />}
          {canNotify && values.notify && <EmailTemplateFields idPrefix="volunteer-decision" />}
        </>
      )}
    </FormDialog>
  );
}
