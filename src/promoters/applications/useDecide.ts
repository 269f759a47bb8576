/*
 * Sends a reviewer's decisions to the server and tells what came of them. A decision on chosen
 * applications is answered with a result, which `decisions` turns into counts and then notices,
 * shown here as toasts. A decision on every match is answered with a task id instead, which is
 * handed to the store to be watched. An approval can be taken back from its first toast, which is
 * itself a write with notices of its own. Each write names the same `refreshes` for the tenant.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { ENQUEUE_TASK_ID } from "@/kernel/frame/tasks/watched-tasks";
import { useAppDispatch } from "@/kernel/store/store";
import { showToast } from "@/kit/popups/toast";
import { parseUtc } from "@/kit/values/parse-utc";
import type { CommissionTenant } from "../commission-paths";
import { ApplicationDecisionResult, type Decision, type PromoterApplication } from "./application";
import { applicationFailureText } from "./application-failures";
import { allOf, applicationsPath } from "./application-service";
import * as rules from "./decisions";
import type { DecisionValues, EveryMatch, Notice } from "./decisions";

/** Tells what a decision did. An approval's first toast offers to undo it for as long as the server allows. */
function useDecisionUndoToasts(tenant: CommissionTenant) {
  const { t } = useTranslation("promoterApplications");
  const undo = useWrite({
    // The approvals carry the versions from the decision's answer, not those the reviewer first
    // saw, which the decision may have outdated.
    write: async (approvals: ApplicationDecisionResult["changed"], attempt) =>
      readAnswer(
        ApplicationDecisionResult,
        await apiClient.post(`${applicationsPath(tenant)}/undo`, rules.idsAndVersionsOf(approvals), attempt),
      ),
    refreshes: allOf(tenant),
    failure: () => t("undo.failed"),
    onSuccess(result) {
      // Approvals whose time ran out are a skip reason of their own, so they are counted apart
      // from the tally.
      const { done, moved } = rules.tallyDecisionResult(result);
      const notices = rules.noticesOf(t, [
        ["undo.done", done, "success"],
        ["undo.expired", rules.skippedFor(result, "undo_expired"), "warning"],
        ["notices.moved", moved, "warning"],
      ]);
      for (const notice of notices) showToast(notice.text, notice.tone);
    },
  });

  return (decision: Decision, result: ApplicationDecisionResult, notices: Notice[]) => {
    // Entries skipped as "already" are not in `changed`, so undoing doesn't touch approvals made
    // before this decision.
    const approvals = decision === "approve" ? result.changed.filter(({ status }) => status === "approved") : [];
    // Milliseconds until the offer ends, by this device's clock. If the time can't be read and
    // comes out as NaN, the comparison below is false and no undo is offered.
    const timeLeft = parseUtc(result.undoUntil).getTime() - Date.now();
    const action = { label: t("undo.action"), onClick: () => undo.start(approvals) };
    // The toast closes when the offer ends, so its button doesn't outlast the time the server
    // gave: with 30 seconds left, `autoClose` is 30000.
    const offer = approvals.length > 0 && timeLeft > 0 ? { autoClose: timeLeft, action } : {};
    // Only the notice at place 0 gets the offer, so several notices don't show several undo
    // buttons.
    notices.forEach((notice, place) => showToast(notice.text, notice.tone, place ? {} : offer));
  };
}

type Wishes = DecisionValues & { decision: Decision };

/** Decides on chosen applications. */
export function useDecide(tenant: CommissionTenant) {
  const { t, i18n } = useTranslation("promoterApplications");
  const tell = useDecisionUndoToasts(tenant);
  return useWrite({
    async write(input: Wishes & { applications: PromoterApplication[] }, attempt) {
      // Built inside the write, so the RangeError for too many applications rejects it before
      // anything is posted. The language is the one in use at that moment.
      const body = rules.buildApplicationDecision({ ...input, language: i18n.language });
      return readAnswer(
        ApplicationDecisionResult,
        await apiClient.post(`${applicationsPath(tenant)}/decisions`, body, attempt),
      );
    },
    refreshes: allOf(tenant),
    failure: applicationFailureText,
    onSuccess: (result, { decision }) =>
      tell(decision, result, rules.decisionNotices(t, decision, rules.tallyDecisionResult(result))),
  });
}

/** Has the server decide on every match, in the background. */
export function useDecideEveryMatch(tenant: CommissionTenant) {
  const { t, i18n } = useTranslation("promoterApplications");
  const format = useFormat();
  const dispatch = useAppDispatch();
  return useWrite({
    async write(input: Wishes & EveryMatch, attempt) {
      const body = rules.buildFilteredApplicationDecision({ ...input, language: i18n.language });
      // The same path as for chosen applications; the body's filter in place of ids marks the
      // difference. The answer holds a task, not a result, so there is nothing to tally or undo
      // here.
      return readAnswer(
        record({ taskId: text }),
        await apiClient.post(`${applicationsPath(tenant)}/decisions`, body, attempt),
      );
    },
    refreshes: allOf(tenant),
    failure: applicationFailureText,
    // Says that the work has started, not that it is done. The count is the expected total the
    // reviewer saw; `count` picks the plural form and `total` is the formatted number.
    success: (_, { decision, expectedTotal: count }) =>
      t(`everyMatch.${decision}Started`, { count, total: format.number(count) }),
    // Without a task id there is nothing to watch, and just the message above is shown.
    onSuccess: ({ taskId }) => taskId && dispatch(ENQUEUE_TASK_ID(taskId, { openModal: false })),
  });
}
