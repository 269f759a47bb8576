/*
 * Loads the named drafts one by one and shows them as a single list to edit and approve. The
 * separate queries are combined into one state, so the list appears only when every draft has been
 * answered for. Each draft reports its unsaved changes, and these are counted into one yes or no
 * for the caller.
 */
import { useQueries } from "@tanstack/react-query";
import { useCallback, useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { isNotFoundError } from "@/kernel/api/http-errors";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { SuggestionList } from "./SuggestionList";
import { useDecisions } from "./useDecisions";
import { suggestionQuery } from "./assistant-suggestion";
import { useSocialAccounts } from "../accounts/social-accounts";

interface AssistantDraftReviewProps {
  brandId: string;
  suggestionIds: readonly number[];
  /** Told while a draft holds changes that aren't approved; whoever draws the review then asks before it closes. */
  onUnsaved: (isUnsaved: boolean) => void;
}

/**
 * Drafts of the assistant, to change and approve on the spot. Its texts stand in the catalogues `socialAssistant`,
 * `socialPublish` and `socialWorkflows`.
 */
export function AssistantDraftReview({ brandId, suggestionIds, onUnsaved }: AssistantDraftReviewProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "panel" });
  const { data: accounts = [] } = useSocialAccounts(brandId);
  const decisions = useDecisions(brandId);
  const drafts = useQueries({
    queries: suggestionIds.map((id) => suggestionQuery(brandId, id)),
    // A draft that no longer exists isn't a failure and is just left out: of three ids with one
    // not found, two are shown. Any other error withholds the whole list, even if the rest has
    // loaded.
    combine(results) {
      const failed = results.find(({ error }) => error && !isNotFoundError(error));
      return {
        data:
          failed || results.some(({ isPending }) => isPending) ? undefined : results.flatMap(({ data }) => data ?? []),
        isError: !!failed,
        error: failed?.error,
        isFetching: results.some(({ isFetching }) => isFetching),
        refetch: () => results.forEach(({ refetch }) => void refetch()),
      };
    },
  });

  // Counts the drafts with changes. A plain flag would be cleared by the first draft approved
  // while another still had edits; here 2 drops to 1 and the warning stays.
  const [unsaved, setUnsaved] = useState(0);
  // Each report of true must be matched by one of false, or the count drifts. The function keeps
  // its identity between renders, so effects that depend on it don't run again.
  const count = useCallback((isUnsaved: boolean) => setUnsaved((now) => now + (isUnsaved ? 1 : -1)), []);
  const hasUnsaved = unsaved > 0;
  useEffect(() => {
    if (!hasUnsaved) return;
    onUnsaved(true);
    // Withdraws the warning when the last change is gone, and also when the review itself is taken
    // away.
    return () => onUnsaved(false);
  }, [hasUnsaved, onUnsaved]);
  return (
    <>
      <LoadState of={drafts} failedTitle={t("loadFailed")} empty={<EmptyState description={t("empty")} />}>
        {(suggestions) => <SuggestionList {...{ suggestions, accounts, decisions }} onUnsaved={count} />}
      </LoadState>
      {decisions.dialogs}
    </>
  );
}
