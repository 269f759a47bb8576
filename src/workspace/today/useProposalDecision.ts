/*
 * Sends a decision on a proposal and keeps the cached overview in step with it. The proposal is
 * taken out of the cache before the request goes, the earlier overview is put back if the request
 * fails, and the words for the outcome are picked from the answer. Outside a live workspace the
 * answer is made up locally and nothing is refreshed afterwards.
 */
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { approveProposal, rejectProposal, snoozeProposal, type TodayProposal } from "../proposals";
import { useSectionLabels } from "../useSectionLabels";
import { isWorkspaceLive } from "../workspace-mode";
import { hasFailed, tasksOf } from "./proposal-rules";
import { refreshToday, todayPaths, todayQuery, type TodayOverview } from "./today";

/**
 * The decision field tells the variants apart, so each carries just what its own request needs.
 */
type ProposalDecision = { proposal: TodayProposal } & (
  | { decision: "approve"; payload?: object; confirmResend?: boolean }
  | { decision: "reject"; reason: string; stopKind: boolean }
  | { decision: "snooze"; until: string }
);

/** The demonstration sends nothing. */
const decideHere = async ({ proposal, decision }: ProposalDecision): Promise<TodayProposal> => ({
  ...proposal,
  status: decision === "approve" ? "approved" : "rejected",
});

function decideProposal(eventId: string, asked: ProposalDecision, attempt?: Attempt): Promise<TodayProposal> {
  if (!isWorkspaceLive) return decideHere(asked);
  // The version that the user saw goes along as expectedVersion with each of the three requests.
  const { id, version: expectedVersion } = asked.proposal;
  if (asked.decision === "approve") {
    const { payload, confirmResend } = asked;
    return approveProposal(eventId, id, { payload, expectedVersion, confirmResend }, attempt);
  }
  if (asked.decision === "snooze") return snoozeProposal(eventId, id, { until: asked.until, expectedVersion }, attempt);
  // Only a rejection is left here, which is what lets TypeScript find reason and stopKind.
  const { reason, stopKind } = asked;
  return rejectProposal(eventId, id, { reason, stopKind, expectedVersion }, attempt);
}

function withoutProposal(overview: TodayOverview, { id, impact }: TodayProposal): TodayOverview {
  const { open, top } = overview.proposals;
  // The impact doubles as the name of its counter: with 5 open and 2 high, deciding a high one
  // leaves 4 and 1. The counters drop even if the proposal isn't in top, which holds just the most
  // urgent, and they stop at 0.
  const counts = { ...open, total: Math.max(0, open.total - 1), [impact]: Math.max(0, open[impact] - 1) };
  return { ...overview, proposals: { open: counts, top: top.filter((each) => each.id !== id) } };
}

/** Decides a proposal, which leaves the queue at once. It comes back where the decision fails, or can't be carried out. */
export function useProposalDecision(eventId: string) {
  const { t, format, errorMessage } = useSectionLabels("eventOps");

  return useWrite({
    async write(asked: ProposalDecision, attempt) {
      const { queryKey } = todayQuery(eventId);
      // An answer on its way would bring it back.
      await queryClient.cancelQueries({ queryKey, exact: true });
      // Taken after the cancelling and before the removal, so it is the overview to go back to. It
      // is undefined where the overview was never loaded, and then nothing is removed.
      const before = queryClient.getQueryData(queryKey);
      if (before) queryClient.setQueryData(queryKey, withoutProposal(before, asked.proposal));
      try {
        return await decideProposal(eventId, asked, attempt);
      } catch (failure) {
        // Puts the whole earlier overview back, including anything else that changed in it
        // meanwhile, hence the refresh that follows.
        patchQuery(queryKey, () => before);
        void refreshToday(eventId);
        // Thrown again so that useWrite learns of the failure; the refresh isn't awaited and
        // doesn't hold it up.
        throw failure;
      }
    },
    refreshes: isWorkspaceLive ? { path: todayPaths(eventId) } : undefined,
    success(answer, asked) {
      // The request may succeed while the proposal itself couldn't be carried out, so no words of
      // success are given then.
      if (hasFailed(answer)) return undefined;
      if (asked.decision === "snooze") return t("toasts.snoozed", { day: format.day(asked.until) });
      if (asked.decision === "reject") return t("toasts.rejected");
      const done = [`toasts.approved.${answer.action}`, "toasts.approved.other"];
      return t(done, { count: tasksOf(answer).length });
    },
    failure: errorMessage,
  });
}
