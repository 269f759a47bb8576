/*
 * Builds the queries that read a brand's suggestions, their summary and the assistant's settings.
 * Pages of suggestions pass through the recorded decisions after they arrive, so an answer made
 * before a decision doesn't bring back the old row. The paged list and the single first page share
 * one fetch function and thus this correction.
 */
import { useQuery } from "@tanstack/react-query";
import { pagedQuery, recordQuery, type PagedQuery } from "@/kernel/cache/queries";
import { keepWithinBrand } from "@/kernel/cache/query-options";
import { mergeAssistantReceipts } from "./assistant-receipts";
import { assistantPath, AssistantSettings, AssistantSuggestion, AssistantSummary } from "./assistant-suggestion";
import { isAssistantAccessError, suggestionsPath } from "./assistant-suggestion";

/**
 * Counts from zero, so a request is made three times at most; an access error ends it at once.
 */
const retry = (retries: number, failure: unknown): boolean => retries < 2 && !isAssistantAccessError(failure);

/** The suggestions, by `status`, `kind`, `event_id` and `account_id`, for `useShowMore`. */
export function suggestionsQuery(brandId: string): PagedQuery<AssistantSuggestion> {
  const sent = pagedQuery({ path: suggestionsPath(brandId), of: AssistantSuggestion, paging: "cursor" });
  return {
    ...sent,
    retry,
    // The filters go along because a decided row may no longer fit the list that was asked for.
    fetchPage: async (request, signal) =>
      mergeAssistantReceipts(brandId, await sent.fetchPage(request, signal), request.filters),
  };
}

const PAGE_SIZE = 50;

/** The first suggestions of a kind, for screens that only look something up. */
export function useAssistantSuggestions(brandId: string, filters: Record<string, string> = {}, enabled = true) {
  const { key, fetchPage } = suggestionsQuery(brandId);
  return useQuery({
    queryKey: [...key, "first", { filters }],
    queryFn: ({ signal }) => fetchPage({ page: 1, pageSize: PAGE_SIZE, filters }, signal),
    enabled: enabled && !!brandId,
    retry,
    ...keepWithinBrand(brandId),
  });
}

export const assistantSummaryQuery = (brandId: string) => ({
  ...recordQuery({ path: `${suggestionsPath(brandId)}/summary`, of: AssistantSummary }),
  retry,
});

export const assistantSettingsQuery = (brandId: string) => ({
  ...recordQuery({ path: `${assistantPath(brandId)}/settings`, of: AssistantSettings }),
  retry,
});
