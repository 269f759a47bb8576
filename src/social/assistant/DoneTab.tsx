/*
 * Lists the suggestions that are no longer pending, with a tab for each outcome one may want to
 * see. The chosen tab is the status filter of the paged query, so changing it asks for other rows
 * instead of hiding loaded ones. The list is keyed by that filter and starts afresh with every
 * tab. When a refresh fails while older rows are at hand, an alert stands above them and they stay
 * in view.
 */
import { useTranslation } from "react-i18next";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { suggestionsQuery } from "./assistant-queries";
import { SUGGESTION_STATUSES } from "./assistant-suggestion";
import type { SocialAccount } from "../accounts/social-accounts";
import { SuggestionList } from "./SuggestionList";
import type { Decisions } from "./useDecisions";

/**
 * Serves both as the filter that is sent and as the value of the first tab. It is built from the
 * list of statuses, so a status added there is included here without a change, though it gets no
 * tab of its own.
 */
const ALL = SUGGESTION_STATUSES.filter((status) => status !== "pending").join(",");

interface DoneTabProps {
  brandId: string;
  accounts: readonly SocialAccount[];
  decisions: Decisions;
}

/** What has been decided, and what the assistant did by itself. */
export function DoneTab({ brandId, accounts, decisions }: DoneTabProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "history" });
  // The prefix keeps this list's filter apart from that of the pending list: the status stands in
  // the address as done_status, a name that DraftEditor also counts among its places.
  const suggestions = useShowMore(suggestionsQuery(brandId), {
    filters: { status: ALL },
    pageSize: 25,
    prefix: "done_",
  });
  const { filters, setFilters, table, isNarrowed } = suggestions;
  return (
    <>
      <TabsGroup
        aria-label={t("label")}
        tabs={[ALL, "applied", "dismissed", "failed", "expired"].map((value) => ({
          value,
          label: t(value === ALL ? "all" : `status.${value}`),
        }))}
        selectedValue={filters.status}
        onChange={(status) => setFilters({ status })}
      />
      {suggestions.isError && suggestions.data && <RefreshFailedAlert onRetry={suggestions.refetch} />}
      <LoadState of={suggestions}>
        {(rows) => (
          <SuggestionList
            key={filters.status}
            suggestions={rows}
            accounts={accounts}
            decisions={decisions}
            empty={
              !table.isLoading && (
                <EmptyState
                  title={t(isNarrowed ? "filtered" : "empty")}
                  description={isNarrowed ? undefined : t("emptyBody")}
                />
              )
            }
          />
        )}
      </LoadState>
      <ShowMoreButton of={suggestions} />
    </>
  );
}
