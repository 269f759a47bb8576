/*
 * Bundles what can be done with the answers of one form, each as a write with its own pending
 * state and messages. Changes to a submission go to the server, come back as it was saved, and
 * reach the caller through onChange, after which the event's forms path is refreshed. Exporting
 * and opening a file change nothing, so they do neither. Deciding looks at the server's state
 * first, because a decision can't be quietly merged as tags can.
 */
import { useTranslation } from "react-i18next";
import { ShownFailure, versionConflict } from "@/kernel/api/failures";
import { fileAddress } from "@/kernel/api/file-address";
import { lookBefore } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { formsPath } from "../customer-form";
import {
  changeSubmission,
  changeTags,
  downloadAnswers,
  fetchFileLink,
  fetchSubmission,
  routeSubmission,
  type FormRef,
  type Submission,
} from "./submissions";

/** `onChange` gets each answer as the server has it after a change. */
export function useSubmissionActions(form: FormRef, onChange: (submission: Submission) => void) {
  const { t } = useTranslation("eventForms");
  // The lists of submissions and the statistics have paths below this one.
  const refreshes = { path: formsPath(form.eventId) };
  return {
    setStatus: useWrite({
      async write({ submission, status }: { submission: Submission; status: "accepted" | "declined" }) {
        // The person reads each decision in an email, and a colleague may have sent them theirs.
        const now = await lookBefore(fetchSubmission(form, submission), false);
        // The same decision is already there, so nothing is sent and the newer copy counts as the
        // result.
        if (now?.status === status) return now;
        // Someone decided otherwise in the meantime: the panel showed "new", this user accepts,
        // but the server says "declined". The caller gets the newer state before the throw, since
        // onSuccess is for writes that went through. A submission that wasn't found passes on to
        // the change itself.
        if (now && now.status !== submission.status) {
          onChange(now);
          throw versionConflict({});
        }
        return changeSubmission(form, submission, { status });
      },
      onSuccess: onChange,
      refreshes,
      success: (_, { status }) => t(`answers.toasts.${status}`),
    }),
    setTags: useWrite({
      write: ({ submission, tags }: { submission: Submission; tags: string[] }) => changeTags(form, submission, tags),
      onSuccess: onChange,
      refreshes,
    }),
    route: useWrite({
      write: (submission: Submission) => routeSubmission(form, submission),
      // A request can succeed while the routing itself failed, so the message depends on the
      // returned state and not on the request. Any state but "routed" gives a warning, with the
      // server's reason if there is one.
      onSuccess(submission) {
        const { status, error } = submission.routing;
        if (status === "routed") showToast(t("answers.toasts.added"));
        else showToast(error || t("answers.toasts.notAdded"), "warning");
        onChange(submission);
      },
      refreshes,
    }),
    exportAnswers: useWrite({
      write: (filters: Record<string, string>) => downloadAnswers(form, filters),
      success: t("answers.toasts.exported"),
    }),
    openFile: useWrite({
      async write({ id, fileId }: { id: string; fileId: string }) {
        const { url, signedName } = await fetchFileLink(form, id, fileId);
        // Without a url there is no file to open, only a typed name, which is shown in a toast.
        if (!url) return void showToast(t("answers.typedSignature", { name: signedName }));
        const address = fileAddress(url);
        // fileAddress may give nothing for a url; the browser is then not sent anywhere and a
        // general error is shown.
        if (!address) throw new ShownFailure(t("errors.generic"));
        location.assign(address);
      },
    }),
  };
}

export type SubmissionActions = ReturnType<typeof useSubmissionActions>;
