/*
 * Works out what approving an event's suggestions would do, then does it in batches. The plan is
 * computed from its arguments alone, with the time passed in, and splits the suggestions into
 * those to approve and those left out with a reason. The run takes a list such as the plan's
 * `eligible`, hands slices of it to `approve` and sorts each answer into done, failed or to be
 * tried again.
 */
import { SUGGESTION_KINDS, type AssistantSuggestion, type SuggestionKind } from "./assistant-suggestion";
import type { BulkResult } from "./suggestion-decisions";
import { canApprove, goesOutNow, isPromotional, needsImage } from "./suggestion-rules";

/** How many suggestions are read, and approved, at once. */
export const APPROVE_EVENT_BATCH_SIZE = 25;
export const APPROVE_EVENT_MAX_SUGGESTIONS = 200;
/** After so many batches in a row of which the server did nothing, the run gives up. */
const APPROVE_EVENT_MAX_STALLED_BATCHES = 3;
export const APPROVE_EVENT_EXCLUDED_SHOWN = 5;

type Exclusion = "paused_for_update" | "needs_image" | "not_allowed";

/** What approving all suggestions of an event would do. */
export interface ApproveEventPlan {
  /**
   * The first name found among all suggestions, also those left out; null if none has one.
   */
  eventName: string | null;
  eligible: AssistantSuggestion[];
  excluded: { suggestion: AssistantSuggestion; reason: Exclusion }[];
  /**
   * Follows the order of SUGGESTION_KINDS and leaves out kinds with no eligible suggestion.
   */
  countsByKind: { kind: SuggestionKind; count: number }[];
  postsGoingOutNow: number;
  /** There are more than one run can take. */
  isCapped: boolean;
}

export function buildApproveEventPlan(
  suggestions: readonly AssistantSuggestion[],
  accounts: Parameters<typeof needsImage>[1],
  isCapped: boolean,
  now: number,
  { promotionsPaused = false, waitsForManager = (_: AssistantSuggestion): boolean => false } = {},
): ApproveEventPlan {
  // A Map keeps the place of the first copy and the value of the last: ids 1, 2, 1 give the second
  // copy of 1, then 2.
  const all = [...new Map(suggestions.map((each) => [each.id, each])).values()];
  // The first reason that applies is the one reported, so the order matters: a paused promotion
  // that also can't be approved shows as paused.
  function reasonAgainst(suggestion: AssistantSuggestion): Exclusion | undefined {
    if (promotionsPaused && isPromotional(suggestion)) return "paused_for_update";
    if (!canApprove(suggestion)) return "not_allowed";
    return needsImage(suggestion, accounts) ? "needs_image" : undefined;
  }
  const judged = all.map((suggestion) => ({ suggestion, reason: reasonAgainst(suggestion) }));
  const eligible = judged.filter(({ reason }) => !reason).map(({ suggestion }) => suggestion);
  const countOf = (kind: SuggestionKind) => eligible.filter((each) => each.kind === kind).length;
  return {
    eventName: all.map(({ eventName }) => eventName).find(Boolean) ?? null,
    eligible,
    excluded: judged.flatMap(({ suggestion, reason }) => (reason ? [{ suggestion, reason }] : [])),
    countsByKind: SUGGESTION_KINDS.map((kind) => ({ kind, count: countOf(kind) })).filter(({ count }) => count > 0),
    postsGoingOutNow: eligible.filter((each) => goesOutNow(each, now) && !waitsForManager(each)).length,
    isCapped,
  };
}

/** How far a run has come. */
export interface ApproveEventProgress {
  done: number;
  failed: number;
  total: number;
  isStopping: boolean;
}

interface Run {
  approve: (batch: AssistantSuggestion[]) => Promise<BulkResult[]>;
  isStopped: () => boolean;
  onProgress: (done: number, failed: number) => void;
}

/** Approves suggestions batch by batch; those that the server didn't get to come first in the next one. */
export async function approveInBatches(eligible: readonly AssistantSuggestion[], run: Run) {
  let queue = [...eligible];
  let [done, failed, stalled] = [0, 0, 0];
  // A stop is noticed between batches only, so a batch already sent is still counted.
  while (queue.length && !run.isStopped() && stalled < APPROVE_EVENT_MAX_STALLED_BATCHES) {
    const batch = queue.slice(0, APPROVE_EVENT_BATCH_SIZE);
    const results = new Map((await run.approve(batch)).map((result) => [result.id, result]));
    const again = batch.filter(({ id }) => results.get(id)?.notAttempted);
    const approved = batch.filter(({ id }) => {
      const { outcome, item, notAttempted } = results.get(id) ?? {};
      // A suggestion missing from the answer has no outcome, so it is neither approved nor tried
      // again and ends up as failed.
      return !notAttempted && outcome === "done" && item?.status !== "failed";
    });
    done += approved.length;
    // Whatever is neither put off nor approved: a batch of 25 with 21 approved and 1 put off adds
    // 3.
    failed += batch.length - again.length - approved.length;
    // Only a batch that approves nothing and puts something off counts as stalled. One with
    // failures alone resets the count, since it still shortens the queue.
    stalled = !approved.length && again.length ? stalled + 1 : 0;
    queue = [...again, ...queue.slice(batch.length)];
    run.onProgress(done, failed);
  }
  return { done, failed, left: queue.length };
}
