/*
 * Shows the pending suggestions with filters, tick boxes and the ways to approve several together.
 * The filters drive the paged query, and their serialised value is also the key of the list and of
 * ApproveEvent, so both start afresh when a filter changes. Ticks are kept as a set of ids, from
 * which the chosen suggestions are worked out on each render and passed to BulkDecision. Opening a
 * ticked suggestion in the editor unticks it. Approval of a whole event is offered only once the
 * accounts are loaded, since its checks depend on them.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { FilterBar } from "@/kit/table/FilterBar";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { suggestionsQuery } from "./assistant-queries";
import { SUGGESTION_KINDS, type AssistantSummary } from "./assistant-suggestion";
import { eventMilestoneKind } from "./event-milestones";
import { EventUpdateBanner } from "../updates/EventUpdateBanner";
import type { SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { ApproveEvent } from "./ApproveEvent";
import { BulkDecision } from "./BulkDecision";
import { RunChecks } from "./RunChecks";
import { SuggestionList } from "./SuggestionList";
import { canApprove } from "./suggestion-rules";
import type { Decisions } from "./useDecisions";

interface ReadyTabProps {
  brandId: string;
  /**
   * Empty also while loading or after a failure, so an empty list alone doesn't mean that the
   * brand has no accounts; accountsState tells these cases apart.
   */
  accounts: readonly SocialAccount[];
  accountsState: "ready" | "error" | "loading";
  onRetryAccounts: () => unknown;
  /**
   * Undefined until it has loaded. The button for checks, the link to automatic work and the
   * coming dates are left out until then, while the list itself doesn't wait for it.
   */
  summary: AssistantSummary | undefined;
  canRunChecks: boolean;
  /**
   * Made once by the page and shared with the other tab, so its dialogs and pending state outlive
   * a single card.
   */
  decisions: Decisions;
}

/** What waits for a decision. */
export function ReadyTab(props: ReadyTabProps) {
  const { brandId, accounts, accountsState, onRetryAccounts, summary, canRunChecks, decisions } = props;
  const { t } = useTranslation("socialAssistant");
  // An empty string stands for a filter that isn't set. The status is fixed, as no control here
  // changes it. The other three names are the ones that DraftEditor lists as the place of a draft.
  const suggestions = useShowMore(suggestionsQuery(brandId), {
    filters: { status: "pending", kind: "", event_id: "", account_id: "" },
    pageSize: 25,
  });
  const { filters, setFilters, filterBar, selection, table } = suggestions;
  // The options are also searched for the selected one, so a kind in the address that isn't among
  // them shows as nothing selected.
  const kinds = SUGGESTION_KINDS.map((value) => ({ value, label: t(`kinds.${value}`) }));
  // Limited to the rows loaded so far: an id that is still ticked but whose suggestion has left
  // the list, because it was decided elsewhere for instance, is ignored. The selection holds
  // strings while a suggestion's id is converted, so the comparison needs String on both ways in.
  const chosen = table.data.filter(({ id }) => selection.selectedIds.has(String(id)));

  function toggle(id: string) {
    // Works on a copy, because the selection is state and changing it in place would give React
    // the same object again.
    const ids = new Set(selection.selectedIds);
    // Set.delete tells whether the id was there. With 4 and 7 ticked, toggling 7 removes it and
    // stops; toggling 9 finds nothing to delete and adds it.
    if (!ids.delete(id)) ids.add(id);
    // Hands over the whole new set, not the difference.
    selection.onChange(ids);
  }
  return (
    <>
      <FilterBar
        activeCount={filterBar.activeCount}
        onClear={filterBar.onClear}
        walkthroughId="social-assistant-filters"
      >
        <Select
          ariaLabel={t("filters.kind")}
          placeholder={t("filters.allKinds")}
          isClearable
          options={kinds}
          value={kinds.find(({ value }) => value === filters.kind) ?? null}
          onChange={(option) => setFilters({ kind: option?.value ?? "" })}
        />
        <EventPicker
          brandId={brandId}
          ariaLabel={t("filters.event")}
          placeholder={t("filters.allEvents")}
          isClearable
          value={filters.event_id}
          onChange={(event_id: string) => setFilters({ event_id })}
        />
        {accounts.length > 1 && (
          <SocialAccountSelector
            accounts={accounts}
            allowAll
            value={Number(filters.account_id) || null}
            onChange={(id) => setFilters({ account_id: id ? String(id) : "" })}
          />
        )}
      </FilterBar>
      {filters.event_id && <EventUpdateBanner brandId={brandId} eventId={filters.event_id} placement="page" />}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        {accountsState === "ready" && (
          <ApproveEvent
            key={JSON.stringify(filters)}
            brandId={brandId}
            filters={filters}
            accounts={accounts}
            waitsForManager={decisions.waitsForManager}
          />
        )}
        {canRunChecks && summary && <RunChecks brandId={brandId} summary={summary} />}
        {!!summary?.autoAppliedLast7Days && (
          <Button as={Link} to="?tab=done" variant="ghost" size="sm" wraps>
            {t("ready.autoApplied", { count: summary.autoAppliedLast7Days })}
          </Button>
        )}
      </div>
      {accountsState === "error" && (
        <RefreshFailedAlert message={t("ready.accountsFailed")} onRetry={onRetryAccounts} />
      )}
      {suggestions.isError && suggestions.data && <RefreshFailedAlert onRetry={suggestions.refetch} />}
      <div data-walkthrough="social-assistant-list">
        <LoadState of={suggestions} failedTitle={t("ready.loadFailed")}>
          {(rows) => (
            <SuggestionList
              key={JSON.stringify(filters)}
              empty={
                !table.isLoading &&
                !suggestions.hasMore && (
                  <EmptyState
                    iconName="tick-circle"
                    title={t(suggestions.isNarrowed ? "ready.filtered" : "ready.empty")}
                    description={suggestions.isNarrowed ? undefined : t("ready.emptyBody")}
                  />
                )
              }
              suggestions={rows}
              accounts={accounts}
              decisions={decisions}
              // Deciding on many would send it without the changes.
              onEdit={({ id }) => selection.selectedIds.has(String(id)) && toggle(String(id))}
              startOf={(suggestion) =>
                canApprove(suggestion) && (
                  <TwCheckbox
                    className="tw:shrink-0"
                    aria-label={t("bulk.select", { title: suggestion.title || t("card.untitled") })}
                    checked={selection.selectedIds.has(String(suggestion.id))}
                    onChange={() => toggle(String(suggestion.id))}
                  />
                )
              }
            />
          )}
        </LoadState>
      </div>
      <ShowMoreButton of={suggestions} label={t("loadMore")} />
      {!!summary?.nextMilestones.length && <NextMilestones milestones={summary.nextMilestones} />}
      <BulkDecision
        brandId={brandId}
        chosen={chosen}
        accounts={accounts}
        waitsForManager={decisions.waitsForManager}
        onClear={() => selection.onChange(new Set())}
      />
    </>
  );
}

/** The key dates that the assistant will write about. */
function NextMilestones({ milestones }: { milestones: AssistantSummary["nextMilestones"] }) {
  // One event can have several milestones, so the key of a row joins the event's id with the
  // milestone. Its kind picks the wording.
  const { t } = useTranslation("socialAssistant", { keyPrefix: "ready" });
  // Each date is written in the time zone of its event, so that a moment near midnight falls on
  // the day meant there. Without a zone the formatter is left to its default.
  const format = useFormat();
  return (
    <div className="tw:text-sm tw:text-ink-soft">
      <p className="tw:font-medium">{t("next")}</p>
      <ul className="tw:flex tw:flex-wrap tw:gap-x-5">
        {milestones.map(({ eventId, eventName, milestone, dueAt, timezone }) => (
          <li key={`${eventId} ${milestone}`}>
            {t("milestone", {
              what: t(`milestones.${eventMilestoneKind(milestone)}`),
              event: eventName,
              date: format.day(dueAt, { timeZone: timezone ?? undefined }),
            })}
          </li>
        ))}
      </ul>
    </div>
  );
}
