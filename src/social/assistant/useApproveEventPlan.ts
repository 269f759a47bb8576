/*
 * Collects the pending suggestions that match the given filters, page by page, and turns them into
 * a plan that waits for the user's consent before its eligible ones are approved in batches. The
 * phase goes from idle through checking and confirming to running. `check` has to come first,
 * since `run` works on the plan that it stored. Both open an attempt through `begin` and compare
 * it with a shared ref after waiting, so results of a cancelled or replaced attempt are dropped.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { claimFailure } from "@/kernel/form/untold-failures";
import { reportApiError } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { suggestionsQuery } from "./assistant-queries";
import type { AssistantSuggestion } from "./assistant-suggestion";
import { eventUpdateActiveQuery, holdsPostsBack } from "../updates/event-updates";
import { useBulkSuggestionAction } from "./suggestion-decisions";
import {
  APPROVE_EVENT_BATCH_SIZE,
  APPROVE_EVENT_MAX_SUGGESTIONS,
  approveInBatches,
  buildApproveEventPlan,
  type ApproveEventPlan,
  type ApproveEventProgress,
} from "./approve-event-plan";

/**
 * A failed lookup counts as not paused, so that `check` can still build its plan. The stale time
 * of zero makes the query ask the server again instead of taking a cached answer.
 */
async function arePromotionsPaused(brandId: string, eventId: string): Promise<boolean> {
  try {
    return holdsPostsBack(await queryClient.fetchQuery({ ...eventUpdateActiveQuery(brandId, eventId), staleTime: 0 }));
  } catch {
    return false;
  }
}

type Phase = "idle" | "checking" | "confirming" | "running";
const NOT_BEGUN: ApproveEventProgress = { done: 0, failed: 0, total: 0, isStopping: false };

/** Approves all waiting suggestions of one event that the filters show. Its screen is drawn anew for other filters. */
export function useApproveEventPlan(
  brandId: string,
  shown: Record<"event_id" | "kind" | "account_id", string>,
  accounts: Parameters<typeof buildApproveEventPlan>[1],
  waitsForManager: (suggestion: AssistantSuggestion) => boolean,
) {
  const { t } = useTranslation("socialAssistant");
  const [phase, setPhase] = useState<Phase>("idle");
  const [plan, setPlan] = useState<ApproveEventPlan>();
  const [progress, setProgress] = useState(NOT_BEGUN);
  // What an earlier attempt still brings counts for nothing.
  const current = useRef<{ isStopped: boolean }>(undefined);
  // Clearing the ref on unmount makes the open attempt stale, so its loops end and it sets no more
  // state.
  useEffect(() => () => void (current.current = undefined), []);
  const approve = useBulkSuggestionAction(brandId, { failure: t("toast.actionFailed") });

  // Attempts are told apart by object identity, so beginning a new one makes the one before it
  // stale without any further signal.
  function begin() {
    const attempt = { isStopped: false };
    current.current = attempt;
    return { attempt, isStale: () => current.current !== attempt };
  }

  function reset() {
    current.current = undefined;
    setPhase("idle");
    setPlan(undefined);
    setProgress(NOT_BEGUN);
  }

  async function check() {
    const { isStale } = begin();
    setPhase("checking");
    const filters = { ...shown, status: "pending" };
    const found: AssistantSuggestion[] = [];
    let cursor: string | undefined;
    try {
      // Pages are read until the server has no further cursor or enough rows are there. If the
      // limit were 250 and a page held 100, three pages would be read and the 300 rows cut to 250
      // below.
      do {
        const request = { page: 1, pageSize: APPROVE_EVENT_BATCH_SIZE, cursor, filters };
        const page = await suggestionsQuery(brandId).fetchPage(request, new AbortController().signal);
        if (isStale()) return;
        found.push(...page.rows);
        cursor = page.nextCursor ?? undefined;
      } while (cursor && found.length < APPROVE_EVENT_MAX_SUGGESTIONS);
    } catch (failure) {
      // The stale check must come before `reset`, which would otherwise wipe the ref and state of
      // a newer attempt.
      if (isStale()) return;
      reset();
      return reportApiError(failure, t("approveEvent.checkFailed"));
    }
    const promotionsPaused = await arePromotionsPaused(brandId, shown.event_id);
    if (isStale()) return;
    const taken = found.slice(0, APPROVE_EVENT_MAX_SUGGESTIONS);
    // A cursor that is left over here means that the loop ended at the limit while the server
    // still had more pages.
    setPlan(buildApproveEventPlan(taken, accounts, !!cursor, Date.now(), { promotionsPaused, waitsForManager }));
    setPhase("confirming");
  }

  async function run() {
    if (!plan?.eligible.length) return;
    const { attempt, isStale } = begin();
    const total = plan.eligible.length;
    setPhase("running");
    setProgress({ ...NOT_BEGUN, total });
    try {
      const { done, failed, left } = await approveInBatches(plan.eligible, {
        approve: (suggestions) => approve({ action: "approve", suggestions }),
        isStopped: () => attempt.isStopped || isStale(),
        // Spreading the present progress keeps the `isStopping` that `stop` may have set in the
        // meantime.
        onProgress: (...[approved, refused]) =>
          !isStale() && setProgress((now) => ({ ...now, done: approved, failed: refused })),
      });
      if (isStale()) return;
      // Suggestions left over by a stop decide the toast before failures do, so a stopped run with
      // failures is told as stopped.
      if (left) showToast(t("approveEvent.stopped", { done, total }), "warning");
      else if (failed) showToast(t("approveEvent.partial", { done, total }), "error");
      else showToast(t("approveEvent.done", { count: total }));
    } catch (failure) {
      // The write itself says why, to whoever is still here.
      if (isStale()) return void claimFailure(failure);
    }
    reset();
  }

  function stop() {
    // Only the flag changes and the ref stays, so the attempt isn't stale: it ends through
    // `isStopped` and still shows its toast.
    if (current.current) current.current.isStopped = true;
    setProgress((now) => ({ ...now, isStopping: true }));
  }

  // Cancelling does nothing while approvals are running, where `stop` is the way out. During a
  // check it makes the attempt stale.
  return { phase, plan, progress, check, run, stop, cancel: () => phase !== "running" && reset() };
}
