/*
 * Lets the user alter what a proposal holds and approves it with the altered payload.
 * `createsTasks` picks the editor, one for a list of drafted tasks and one for an email. Both fill
 * their form from the proposal's payload, keep the draft under the proposal's id, and refuse to
 * submit while there is a problem or once the proposal has been decided. The rule that disables
 * the button also supplies the text shown below the fields, so the two can't disagree.
 */
import { useTranslation } from "react-i18next";
import { readText } from "@/kernel/api/loose-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import type { TodayProposal } from "../proposals";
import { createsTasks, emailProblem, isUncertain, noticeOf, readAddresses, tasksOf, textsOf } from "./proposal-rules";

interface EditProposalDialogProps {
  proposal: TodayProposal;
  onClose: () => void;
  onApprove: (proposal: TodayProposal, payload: object) => Promise<unknown>;
}

/** Changes what a proposal will send or add, and approves it. */
export const EditProposalDialog = (props: EditProposalDialogProps) =>
  createsTasks(props.proposal) ? <TaskDraftEditor {...props} /> : <EmailDraftEditor {...props} />;

/**
 * Has to be rendered inside the form, whose state `useForm` reads.
 */
function Notice({ of }: { of: TodayProposal }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "errors" });
  // The user's own approval may show here before it is done.
  const { isSubmitting } = useForm();
  const notice = !isSubmitting && noticeOf(of);
  return notice && <Callout iconName="warning">{t(notice)}</Callout>;
}

/**
 * An `output` is a live region, so screen readers can announce a text that changes in it. It is
 * hidden while empty.
 */
const Problem = ({ children }: { children?: string }) => (
  <output className="tw:text-sm tw:text-danger tw:empty:hidden">{children}</output>
);

function EmailDraftEditor({ proposal, onClose, onApprove }: EditProposalDialogProps) {
  const { t } = useTranslation("eventOps");
  // The lists of addresses are edited as one text joined by commas, which `readAddresses` takes
  // apart again on submitting. `body_text` goes by the name `message` within the form and gets its
  // own name back in the payload.
  const { to, cc, subject, body_text: message } = proposal.payload;
  // Copies belong to this action alone. For others the field isn't drawn and `cc` is left out of
  // the payload altogether, rather than sent as an empty list.
  const hasCopies = proposal.action === "send_email";
  return (
    <FormDialog
      size="lg"
      title={t("edit.emailTitle")}
      data-walkthrough="em-today-edit"
      draftPlace={`proposal/${proposal.id}`}
      initialValues={{
        to: textsOf(to).join(", "),
        cc: textsOf(cc).join(", "),
        subject: readText(subject) ?? "",
        message: readText(message) ?? "",
      }}
      submitLabel={isUncertain(proposal) ? t("queue.actions.sendAgain") : t("edit.email.send")}
      isSubmitDisabled={(draft) => noticeOf(proposal) === "already_decided" || !!emailProblem(draft)}
      onSubmit={(draft) =>
        onApprove(proposal, {
          to: readAddresses(draft.to),
          ...(hasCopies && { cc: readAddresses(draft.cc) }),
          subject: draft.subject.trim(),
          body_text: draft.message.trim(),
        })
      }
      onClose={onClose}
    >
      {({ values }) => {
        // The first part is the key of the message and the second the values to put into it.
        // Without a problem both are undefined and nothing is shown.
        const [problem, details] = emailProblem(values) ?? [];
        return (
          <>
            <Notice of={proposal} />
            <TextField name="to" label={t("edit.email.to")} hint={t("edit.email.toHint")} />
            {hasCopies && <TextField name="cc" label={t("edit.email.cc")} />}
            <TextField name="subject" label={t("edit.email.subject")} />
            <TextAreaField name="message" label={t("edit.email.message")} rows={10} />
            <Problem>{problem && t(`edit.email.${problem}`, details)}</Problem>
          </>
        );
      }}
    </FormDialog>
  );
}

interface DraftedTask {
  isKept: boolean;
  title: string;
}

/**
 * Looks at the ticked tasks only: an unticked one may have an empty name. With none ticked the
 * answer is "needOne"; a ticked one whose name is just spaces gives "needName".
 */
function taskProblem(tasks: readonly DraftedTask[]): string | undefined {
  const kept = tasks.filter(({ isKept }) => isKept);
  if (!kept.length) return "needOne";
  return kept.every(({ title }) => title.trim()) ? undefined : "needName";
}

function TaskDraftEditor({ proposal, onClose, onApprove }: EditProposalDialogProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "edit" });
  const format = useFormat();
  // The form holds just a tick and a title for each of these, and is matched to them by position.
  // Its rows must therefore keep this order and number.
  const proposed = tasksOf(proposal);
  return (
    <FormDialog
      size="lg"
      title={t("tasksTitle")}
      data-walkthrough="em-today-edit"
      draftPlace={`proposal/${proposal.id}`}
      initialValues={{ tasks: proposed.map(({ title }) => ({ isKept: true, title: readText(title) ?? "" })) }}
      submitLabel={({ tasks }) => t("tasks.add", { count: tasks.filter(({ isKept }) => isKept).length })}
      isSubmitDisabled={({ tasks }) => noticeOf(proposal) === "already_decided" || !!taskProblem(tasks)}
      onSubmit={({ tasks }) =>
        onApprove(proposal, {
          tasks: proposed.flatMap((task, place) => {
            // Spreading the proposed task keeps its other fields, such as the due date, and
            // replaces the title. Of three tasks with the second unticked, the first and third are
            // sent.
            const { isKept, title } = tasks[place]!;
            return isKept ? { ...task, title: title.trim() } : [];
          }),
        })
      }
      onClose={onClose}
    >
      {({ values: { tasks } }) => {
        const problem = taskProblem(tasks);
        return (
          <>
            <Notice of={proposal} />
            <p className="tw:text-ink-soft">{t("tasks.intro")}</p>
            <ul className="tw:flex tw:max-h-[50vh] tw:flex-col tw:gap-3 tw:overflow-y-auto tw:p-0.5">
              {tasks.map(({ isKept, title }, place) => {
                // Read from the proposal since the form has no field for it; a task without a
                // readable date shows none.
                const due = readText(proposed[place]?.due_date);
                return (
                  <li
                    key={place}
                    className="tw:grid tw:grid-cols-[auto_minmax(0,1fr)] tw:items-center tw:gap-x-3 tw:gap-y-1 tw:sm:grid-cols-[auto_minmax(0,1fr)_6rem]"
                  >
                    <CheckboxField
                      name={`tasks.${place}.isKept`}
                      label={<span className="tw:sr-only">{t("tasks.include", { title })}</span>}
                    />
                    <TextField name={`tasks.${place}.title`} aria-label={t("tasks.name")} disabled={!isKept} />
                    <span className="tw:text-sm tw:text-ink-soft tw:max-sm:col-start-2">
                      {due && t("tasks.due", { date: format.day(due, { day: "numeric", month: "short" }) })}
                    </span>
                  </li>
                );
              })}
            </ul>
            <Problem>{problem && t(`tasks.${problem}`)}</Problem>
          </>
        );
      }}
    </FormDialog>
  );
}
