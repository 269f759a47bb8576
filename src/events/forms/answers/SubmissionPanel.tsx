/*
 * Shows one submission in a panel: its badges, each question with its answer, its tags, and
 * buttons that accept or decline it. The questions come from the form as it is now and the answers
 * from when they were sent, so answers and files whose question is gone are listed last under a
 * general label. Writes go through the shared submission actions, whose pending input also drives
 * the loading state of the buttons and the tags shown meanwhile. A line at the bottom tells what a
 * decision sends, after checking that the chosen emails still exist.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { SecondaryActions, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { RecordPanel, type RecordPanelProps } from "@/kit/dialogs/RecordPanel";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FormControl } from "@/kit/form/FormControl";
import { TagsInput } from "@/kit/inputs/TagsInput";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import {
  emailTemplatesQuery,
  useEventEmailTemplatesQuery,
  type EmailTemplate,
} from "@/messaging/email-template-service";
import type { CustomerForm } from "../customer-form";
import { isAnswerable, kindOf, type FormQuestion } from "../questions";
import { formatAnswer, parseRepeatAnswers } from "./answer-texts";
import { DecisionBadge, RoutingBadge } from "./SubmissionBadges";
import { nameOf, type Submission, type SubmissionFile } from "./submissions";
import type { SubmissionActions } from "./useSubmissionActions";

/**
 * The steps and onClose are not used here; they stay in the rest props and go on to RecordPanel.
 */
interface SubmissionPanelProps extends Pick<RecordPanelProps, "steps" | "onClose"> {
  form: CustomerForm;
  submission: Submission;
  actions: SubmissionActions;
  /** What can be done besides deciding. */
  more: Actions;
}

/** What a decision sends: an email that was chosen for the form may have been deleted since. */
function useWhatIsSent({ approvedEmailTemplateId, declinedEmailTemplateId }: CustomerForm): string {
  // The keys "accept" and "decline" below double as translation keys under this prefix, so they
  // can't be renamed on their own.
  const { t } = useTranslation("eventForms", { keyPrefix: "answers" });
  const event = useOpenEvent();
  const chosen = Object.entries({ accept: approvedEmailTemplateId, decline: declinedEmailTemplateId });
  // Gives the chosen emails that are not in the list. An empty id means that none was chosen, and
  // an undefined list means that it has not loaded, so neither counts as deleted and no warning
  // flashes up while loading.
  const lacking = (templates: EmailTemplate[] | undefined) =>
    chosen.filter(([, id]) => id && templates && !templates.some((each) => each.id === id));
  // The event's own templates are looked at first. The brand's are asked for only when one of the
  // chosen ids is not among these, which spares most forms the second request.
  const own = useEventEmailTemplatesQuery(event.id).data;
  // One that was chosen may be for all events by now.
  const ofBrand = useQuery({
    ...emailTemplatesQuery({ type: "brand", id: event.owner.id }),
    enabled: lacking(own).length > 0,
  }).data;
  // Both lists must be there before anything is called deleted. Until then, or if one fails to
  // load, lacking gets undefined and the usual text is shown.
  const [deleted, other] = lacking(own && ofBrand && [...own, ...ofBrand]);
  if (!deleted) return t("decisionEmail");
  // The decision is named only when the other one still has its email. With accept "7" deleted and
  // decline "9" found, the text is labelled with accept. With decline empty, or deleted as well,
  // the text stands without a label.
  const isOnly = other || chosen.some(([, id]) => !id);
  return isOnly ? t("emailDeleted") : labelled(t(deleted[0]), t("emailDeleted"));
}

/** All that one person has sent. */
export function SubmissionPanel({ form, submission, actions, more, ...panel }: SubmissionPanelProps) {
  const { t } = useTranslation("eventForms", { keyPrefix: "answers" });
  const format = useFormat();
  const whatIsSent = useWhatIsSent(form);
  // The routing is read from the submission for its state, and from the form further down for its
  // destination; the two are different records under one name.
  const { id, status, answers, files, routing, createdAt, changedAt } = submission;
  // While a tag change is being saved, the tags field shows the tags that were sent rather than
  // submission.tags, so the input doesn't jump back until the answer arrives.
  const { setStatus, setTags, openFile } = actions;
  // Repeat sections are let in by their kind, because their answers are shown through their
  // sub-questions. Other entries that take no answer are left out.
  const questions = form.fields.filter((each) => isAnswerable(each) || kindOf(each) === "repeat");
  // Decides where an answer or a file is shown: beside its question, or at the end under the label
  // for removed questions. Each is tested by the same name, so nothing is shown twice or dropped.
  const isAsked = (name: string) => questions.some((each) => each.name === name);

  // Holds only once the person has really been routed, and for destinations that contain one of
  // these words. It adds a second sentence to the note at the bottom.
  const isDecidedInOpsweave =
    routing.status === "routed" && /volunteer|press|application/.test(form.routing?.destination ?? "");

  // Props for either button. Both are disabled while a decision is being saved, so two can't
  // cross, but only the one that was pressed shows as loading. A decision that already stands
  // can't be taken again, while the opposite one can.
  const decide = (next: "accepted" | "declined") => ({
    "data-confirms": true,
    disabled: status === next || setStatus.isPending,
    isLoading: setStatus.pendingInput?.status === next,
    onClick: () => setStatus.start({ submission, status: next }),
  });

  // A typed name wins over the other labels. For a removed question the type is no longer known,
  // so isSignature stays false and an unsigned file is shown by its name.
  const fileLink = (file: SubmissionFile, isSignature = false) => (
    <button
      key={file.id}
      type="button"
      className="tw:link tw:block tw:text-left"
      onClick={() => openFile.start({ id, fileId: file.id })}
    >
      {file.signedName
        ? t("signatureTyped", { name: file.signedName })
        : isSignature
          ? t("signatureDrawn")
          : t("openFile", { name: file.name })}
    </button>
  );

  // Files come first: a question that has any shows links instead of its stored text. An empty
  // result is falsy, which lets the caller put a dash in its place.
  function answerTo(question: FormQuestion) {
    const stored = answers[question.name] ?? "";
    const own = files.filter((file) => file.question === question.name);
    if (own.length) return own.map((file) => fileLink(file, question.type === "signature"));
    if (kindOf(question) !== "repeat") return formatAnswer(question, stored, t("yes"));
    return repeatedIn(stored, question);
  }

  /** What was filled in several times, a line each. Of a section that was removed, only the answers are known. */
  function repeatedIn(stored: string, question?: FormQuestion): string {
    // Without a question there are no sub-questions, so each answer counts as removed and its
    // label is left out: [{"a":"Ann","b":"3"}] becomes "1. Ann · 3". Text that is not JSON gives
    // no rows and so an empty string, on which the caller falls back to the stored text itself.
    // Rows without answers are dropped before they are numbered.
    const rows = parseRepeatAnswers(stored, question?.fields ?? [], t("yes"), t("removedQuestion"));
    const cell = ({ label, answer }: (typeof rows)[number][number]) => (question ? labelled(label, answer) : answer);
    return rows.map((row, at) => `${at + 1}. ${row.map(cell).join(" · ")}`).join("\n");
  }

  return (
    <RecordPanel
      {...panel}
      title={nameOf(submission) || t("noName")}
      actions={
        <>
          <Button variant="tertiary" {...decide("declined")}>
            {t("decline")}
          </Button>
          <Button {...decide("accepted")}>{t("accept")}</Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <DecisionBadge {...submission} />
          {form.routing && <RoutingBadge {...submission} />}
          <span className="tw:min-w-0 tw:grow tw:basis-28 tw:text-sm tw:text-ink-soft">{format.moment(createdAt)}</span>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <SecondaryActions size="sm" actions={more} />
          </div>
        </div>
        {routing.status === "failed" && routing.error && (
          <Callout iconName="warning">{t("notAddedBecause", { reason: routing.error })}</Callout>
        )}
        {changedAt && <Callout iconName="info">{t("changedByThem", { date: format.moment(changedAt) })}</Callout>}
        <DefinitionList className="tw:grid-cols-1 tw:gap-y-3">
          {questions.map((question) => (
            <DefinitionItem key={question.name} label={question.label || question.name}>
              <span className="tw:wrap-anywhere tw:whitespace-pre-line">{answerTo(question) || "—"}</span>
            </DefinitionItem>
          ))}
          {Object.entries(answers).map(
            ([name, answer]) =>
              !isAsked(name) && (
                <DefinitionItem key={name} label={t("removedQuestion")}>
                  <span className="tw:wrap-anywhere tw:whitespace-pre-line">{repeatedIn(answer) || answer}</span>
                </DefinitionItem>
              ),
          )}
          {files.map(
            (file) =>
              !isAsked(file.question) && (
                <DefinitionItem key={file.id} label={t("removedQuestion")}>
                  {fileLink(file)}
                </DefinitionItem>
              ),
          )}
        </DefinitionList>
        <FormControl label={t("tags")} htmlFor="submission-tags">
          <TagsInput
            id="submission-tags"
            allowSpaces
            placeholder={t("addTag")}
            addButtonLabel={t("addTagButton")}
            value={setTags.pendingInput?.tags ?? submission.tags}
            onChange={(tags) => setTags.start({ submission, tags })}
          />
        </FormControl>
        <p className="tw:text-sm tw:text-ink-soft">{sentences(whatIsSent, isDecidedInOpsweave && t("decidedTwice"))}</p>
      </div>
    </RecordPanel>
  );
}
