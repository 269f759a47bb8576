/*
 * Loads the induction of the current event and edits its briefing, web address and test questions
 * in a single form. The loaded record is the form's starting point and also the yardstick for
 * telling whether the content has changed since. Saving puts the values back to the same path
 * along with the version they were loaded with. A separate write posts the briefing, receives a
 * drafted test and patches it into the form's values. Inside a question the correct answer is held
 * as an index, so removing an answer has to move that index too.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { parse, readAnswer } from "@/kernel/api/record";
import { changesOf } from "@/kernel/form/form-values";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { completeAddress, readWebAddress } from "@/kit/values/web-address";
import { toServerBody } from "@/workspace/collection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";
import { DraftedTest, Induction, inductionPath, inductionQuery } from "./staff-documents";

/**
 * A new row starts with two blank answers, the fewest that the answer list keeps, and with the
 * first of them (index 0) marked as correct.
 */
const NEW_QUESTION = { question: "", choices: ["", ""], correct: 0 };
/**
 * Taken from the array's element type, so it follows any change to the questions in Induction.
 */
type Question = Induction["questions"][number];

/** What everybody reads before their first shift, with a short test on it. */
export function InductionPane() {
  const { t } = useStaffDocumentsLabels();
  const induction = useQuery(inductionQuery(useWorkspace().eventId));
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")}>
      <LoadState of={induction} failedTitle={t("errors.loadTitle")}>
        {(saved) => <InductionForm saved={saved} />}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Rendered from LoadState's callback, so it starts with a loaded record. When `saved` changes
 * after a refresh, the comparison in `isOther` runs against the new record.
 */
function InductionForm({ saved }: { saved: Induction }) {
  const { t, errorMessage: failure } = useStaffDocumentsLabels();
  const path = inductionPath(useWorkspace().eventId);
  const save = useWrite({
    // `version` is taken out of the values and goes back as `expected_version`. `questions` is
    // also kept apart and joins the body as it is, without passing through `toServerBody`. The
    // address is completed on the way out, so the form itself keeps what was typed.
    write: ({ version, url, questions, ...values }: Induction, attempt) =>
      apiClient.put(
        path,
        { ...toServerBody({ ...values, url: completeAddress(url) }), questions, expected_version: version },
        attempt,
      ),
    refreshes: { path },
    failure,
    success: t("toasts.saved"),
  });
  // Works from the values on screen, so a briefing that has not been saved yet can be drafted
  // from. Only the briefing is posted, and the answer is read against DraftedTest before it
  // reaches the form.
  const draft = useWrite({
    write: async ({ briefing }: Induction) =>
      readAnswer(DraftedTest, await apiClient.post(`${path}/draft-test`, { briefing })),
    // Existing questions would be replaced, so their presence decides the answer: one question or
    // more gives the texts of a confirmation, an empty list gives undefined.
    confirm: ({ questions }) =>
      questions.length
        ? { title: t("test.replaceTitle"), message: t("test.replaceBody"), confirmLabel: t("test.replace") }
        : undefined,
    failure,
    success: t("test.drafted"),
  });

  /** People may have done it as it was. */
  const isOther = (values: Induction) => !!saved.briefing && Object.keys(changesOf(saved, values)).length > 0;

  // The draft button patches the form only when the draft succeeds; a rejection ends in the empty
  // handler and leaves the values alone. The pass mark is shown once there is a question and is
  // capped by their number, so four questions allow 1 to 4. The notice about a changed briefing
  // needs a saved briefing, so somebody writing the first one doesn't see it.
  return (
    <Form draftPlace={path} initialValues={saved} valuesOf={(copy) => parse(Induction, copy)} onSubmit={save}>
      {({ values, patch }) => (
        <>
          <Card title={t("induction.title")}>
            <div className="tw:flex tw:max-w-[720px] tw:flex-col tw:gap-4">
              <TextAreaField
                name="briefing"
                label={t("induction.briefing")}
                hint={t("induction.briefingHint")}
                rows={6}
              />
              <TextField
                name="url"
                label={t("induction.url")}
                hint={t("induction.urlHint")}
                check={(address) => !readWebAddress(address) && t("induction.urlInvalid")}
              />
            </div>
          </Card>
          <Card
            title={t("test.title")}
            subtitle={t("test.intro")}
            rightAction={
              <Button
                size="sm"
                variant="tertiary"
                isLoading={draft.isPending}
                onClick={() => void draft(values).then(patch, () => {})}
              >
                {t("test.draft")}
              </Button>
            }
          >
            <div className="tw:flex tw:max-w-[720px] tw:flex-col tw:gap-4">
              <RowsField<Question>
                name="questions"
                newRow={NEW_QUESTION}
                addLabel={t("test.addQuestion")}
                removeLabel={(_, index) => t("test.removeQuestion", { number: index + 1 })}
              >
                {(at, row) => <QuestionFields at={at} question={row} />}
              </RowsField>
              {values.questions.length > 0 && (
                <NumberField
                  name="passMark"
                  label={t("test.passMark")}
                  hint={t("test.passMarkHint")}
                  min={1}
                  max={values.questions.length}
                  required
                />
              )}
            </div>
          </Card>
          {isOther(values) && <Callout role="status">{t("induction.briefingChanged")}</Callout>}
          <SaveBar />
          {draft.dialog}
        </>
      )}
    </Form>
  );
}

/**
 * `at` is the row's place in the form's values, and each field name is built on it. The choices of
 * the select are the answers' indexes and not their texts, so two equal answers stay distinct, and
 * a blank one is listed under its number.
 */
function QuestionFields({ at, question }: { at: string; question: Question }) {
  const { t } = useStaffDocumentsLabels();
  const { set } = useForm();
  const { correct } = question;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-4">
      <TextField name={`${at}.question`} label={t("test.question")} required />
      <RowsField<string>
        name={`${at}.choices`}
        label={t("test.answers")}
        min={2}
        max={6}
        newRow=""
        addLabel={t("test.addAnswer")}
        removeLabel={(_, index) => t("test.removeAnswer", { number: index + 1 })}
        onRemove={(removed) => {
          // Keeps `correct` on the same answer after the list closes up. With four answers and
          // `correct` at 2, removing index 0 makes it 1, removing index 3 leaves it at 2, and
          // removing index 2 sets null, so the required select has to be chosen again. If it is
          // null already, it stays null.
          if (removed === correct) set(`${at}.correct`, null);
          else if (correct !== null && removed < correct) set(`${at}.correct`, correct - 1);
        }}
      >
        {(answer, _, index) => (
          <TextField name={answer} aria-label={t("test.answer", { number: index + 1 })} required />
        )}
      </RowsField>
      <SelectField
        name={`${at}.correct`}
        label={t("test.correct")}
        required
        options={question.choices.map((answer, value) => ({
          value,
          label: answer || t("test.answer", { number: value + 1 }),
        }))}
      />
    </div>
  );
}
