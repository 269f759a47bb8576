/*
 * Keeps the open and the undoable proposals of a brand or event up to date while a person decides
 * on them. Two queries supply the lists, and recentDecisions holds the answers to decisions made
 * here. Each decision runs through submit and write; its answer is stored and then laid over the
 * listed copy by version, so an accepted card can leave the open list before the queries are read
 * again.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isVersionConflict } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { showToast } from "@/kit/popups/toast";
import { useBankingWrite } from "../../useBankingWrite";
import { decide, proposalErrorKey, proposalsQuery, type BankingProposal, type Decision } from "./proposal";
import { canUndoProposal, proposalView } from "./proposal-rules";

const PAGE_SIZE = 6;
/**
 * More are read than shown because canUndoProposal drops rows after the read: of up to 20 read,
 * the first 5 that can be undone remain.
 */
const APPLIED = { read: 20, shown: 5 };

export type RecentDecision = Pick<Decision, "action" | "proposal">;

/** The open proposals of a brand or one of its events, those that can still be undone, and deciding on them. */
export function useProposalList(brandId: string, eventId?: string) {
  const { t } = useTranslation("vaultOrin");
  const open = usePagedList(proposalsQuery(brandId, "proposed", eventId), { pageSize: PAGE_SIZE, prefix: "help-" });
  const { key, fetchPage } = proposalsQuery(brandId, "applied", eventId);
  const applied = useQuery({
    queryKey: key,
    queryFn: ({ signal }) => fetchPage({ page: 1, pageSize: APPLIED.read, search: "" }, signal),
  });
  const [recentDecisions, setRecent] = useState<RecentDecision[]>([]);
  const without = (all: RecentDecision[], id: string) => all.filter(({ proposal }) => proposal.proposalId !== id);

  const write = useBankingWrite({
    brandId,
    write: (decision: Decision, attempt) => decide(brandId, decision, attempt),
    // Only accepting can ask first, and only for a kind whose view has a confirmation. Undefined
    // means no question.
    confirm: ({ action, proposal }) => (action === "accept" ? proposalView(proposal, t).confirmation : undefined),
    // The latest decision comes first and a proposal appears once, so accepting and then undoing
    // leaves just the undo.
    onSuccess: (proposal, { action }) =>
      setRecent((all) => [{ action, proposal }, ...without(all, proposal.proposalId)]),
    failure: (failure) => t(proposalErrorKey(failure)),
  });

  /** A dialog shows a failure itself. A conflict is only news, and ends it, because it was about another version. */
  async function submit(decision: Decision): Promise<void> {
    await write(decision).catch((failure: unknown) => {
      // Other failures are thrown on, so a dialog that awaits submit stays informed.
      if (!isVersionConflict(failure)) throw failure;
      showToast(claimFailure(failure) ?? "", "info");
    });
  }

  // The lists may not have been read again yet.
  const newest = (each: BankingProposal) =>
    recentDecisions
      .map(({ proposal }) => proposal)
      .find(({ proposalId, version }) => proposalId === each.proposalId && version > each.version) ?? each;
  return {
    open,
    openProposals: (open.data ?? []).map(newest).filter(({ status }) => status === "proposed"),
    appliedProposals: (applied.data?.rows ?? []).map(newest).filter(canUndoProposal).slice(0, APPLIED.shown),
    recentDecisions,
    // Besides hiding the news of a decision, this drops the stored proposal, after which the lists
    // show their own copy again.
    clearRecentDecision: (id: string) => setRecent((all) => without(all, id)),
    retry: () => Promise.all([open.refetch(), applied.refetch()]),
    busy: write.pendingInput,
    submit,
    // For plain click handlers that await nothing. Without the empty catch a failed decision would
    // become an unhandled rejection.
    start: (decision: Decision) => void submit(decision).catch(() => {}),
    dialog: write.dialog,
  };
}
