/*
 * Shows what somebody has to read before working and, where the page allows it, a button to
 * confirm the reading or a test to take. InductionCard decides which of these appear from done,
 * allowedActions and the presence of a test. InductionTest holds the answers as text in its form
 * and turns them into numbers when they are sent. Both get their actions from
 * useMyInductionActions with the same token.
 */
import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RadioField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import type { MyInduction } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useMyInductionActions } from "./useMyInductionActions";

interface InductionCardProps {
  token: string;
  eventId: string;
  induction: MyInduction;
}

/** What everybody reads before their first shift, and the test on it. */
export function InductionCard({ token, eventId, induction }: InductionCardProps) {
  const { t } = useStaffDocumentsLabels();
  const { t: ofPeople } = usePeopleLabels();
  const { confirmInduction } = useMyInductionActions(token);
  const { title, briefing, done, allowedActions, test } = induction;
  // Without a usable address the link button is left out, and the briefing stands alone.
  const address = toWebAddress(induction.url);
  // Once the induction is done, both the confirm button and the test go and the badge takes their
  // place. Until then allowedActions decides on each of them separately, so both can be there at
  // once. The test also needs questions to show, hence the extra check on it.
  return (
    <Card
      title={title || ofPeople("mine.induction")}
      addition={done && <Badge size="small" variant="success" text={t("mine.inductionDone")} />}
      contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-4"
    >
      <p className="tw:wrap-anywhere tw:whitespace-pre-line tw:empty:hidden">{briefing}</p>
      {address && (
        <Button as="a" href={address} target="_blank" rel="noopener noreferrer" variant="tertiary" size="lg">
          {t("mine.openInduction")}
        </Button>
      )}
      {!done && allowedActions.includes("confirm_read") && (
        <Button size="lg" isLoading={confirmInduction.isPending} onClick={() => confirmInduction.start(eventId)}>
          {t("mine.confirmRead")}
        </Button>
      )}
      {!done && test && allowedActions.includes("take_test") && (
        <InductionTest {...{ token, eventId, test }} lastTest={induction.lastTest} />
      )}
    </Card>
  );
}

interface InductionTestProps extends Pick<MyInduction, "lastTest"> {
  token: string;
  eventId: string;
  test: NonNullable<MyInduction["test"]>;
}

function InductionTest({ token, eventId, test, lastTest }: InductionTestProps) {
  const { t } = useStaffDocumentsLabels();
  const { takeTest } = useMyInductionActions(token);
  // The pass mark appears in the introduction and again beside the last score.
  const { questions, passMark: mark } = test;
  // The team may change the questions meanwhile.
  const asked = JSON.stringify(questions);
  // Each answer is the position of a choice as text, so picking the third choice stores "2" and
  // sends 2. An empty text means not answered yet. Number("") would give 0, the first choice,
  // which is why the button stays disabled until no answer is empty.
  return (
    <Form
      key={asked}
      draftName={`test ${eventId} ${asked}`}
      className="tw:w-full"
      initialValues={{ answers: questions.map(() => "") }}
      onSubmit={({ answers }) => takeTest({ eventId, answers: answers.map(Number) })}
    >
      {({ values: { answers } }) => (
        <>
          <p>{t("mine.testIntro", { mark })}</p>
          {lastTest && !lastTest.passed && (
            <Callout iconName="warning">{t("mine.testLastScore", { score: lastTest.score, mark })}</Callout>
          )}
          {questions.map(({ question, choices }, place) => (
            <RadioField
              // oxlint-disable-next-line react/no-array-index-key -- questions have no other name, and keep their order
              key={place}
              name={`answers.${place}`}
              label={`${place + 1}. ${question}`}
              groupName={`induction-${eventId}-${place}`}
              options={choices.map((label, choice) => ({ value: String(choice), label }))}
            />
          ))}
          <SubmitButton size="lg" disabled={answers.includes("")}>
            {t("mine.sendAnswers")}
          </SubmitButton>
        </>
      )}
    </Form>
  );
}
