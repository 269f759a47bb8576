/*
 * Shows a brand's work items as a list with totals, status tabs, filters and row actions.
 * `useShowMore` holds the filters and the rows loaded so far; the tabs, the overdue checkbox and
 * the filter bar all write to it through `setFilters`, with only the keys that they change. The
 * rows then go to the table, whose columns and actions come from two hooks, and the dialogs of
 * those actions are drawn at the end of the page. Live updates are tied to the same path that the
 * list is read from.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { DataTable } from "@/kit/table/DataTable";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { LiveUpdatesBar } from "../frame/LiveUpdatesBar";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { workItemsPath, workItemsQuery } from "./work-items";
import { countFilters, NO_FILTERS, WorkItemFilters } from "./WorkItemFilters";
import { WorkSummary } from "./WorkSummary";
import { useWorkItemActions } from "./useWorkItemActions";
import { useWorkItemColumns } from "./useWorkItemColumns";

const PAGE_SIZE = 50;
const STATUSES = ["open", "snoozed", "done"];

export function WorkQueuePage() {
  const { t } = useTranslation("socialWork");
  const brandId = useOpenBrand().id;
  const live = useSocialLive("work_item", workItemsPath(brandId));
  // The list starts with the open items. `status` is kept beside the filters of `NO_FILTERS` and
  // not among them, so clearing the filters leaves the chosen tab as it is.
  const items = useShowMore(workItemsQuery(brandId), {
    filters: { status: "open", ...NO_FILTERS },
    pageSize: PAGE_SIZE,
  });
  const { filters, setFilters } = items;
  // Counts the overdue checkbox too, but not the status tab.
  const isNarrowed = countFilters(filters) > 0;
  const actions = useWorkItemActions(brandId);
  const columns = useWorkItemColumns(brandId);
  const clear = () => setFilters(NO_FILTERS);

  // No rows doesn't mean that there is nothing to find: with `hasMore` set, the page says so below
  // and doesn't claim that the list is empty.
  const isEmpty = !items.table.isLoading && !items.data?.length;
  // The plain "title" text is only for open items without a filter. On the done tab without
  // filters the text is the filtered one, yet no clear button appears, since `isNarrowed` is false
  // and there is nothing to clear.
  const emptiness = isNarrowed || filters.status !== "open" ? "filteredTitle" : "title";
  return (
    <SocialLayout section="work" subtitle={t("subtitle")} actions={<LiveUpdatesBar {...live.bar} />}>
      <WorkSummary brandId={brandId} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <TabsGroup
          aria-label={t("filters.status")}
          tabs={STATUSES.map((value) => ({ value, label: t(`status.${value}`) }))}
          selectedValue={filters.status}
          onChange={(status) => setFilters({ status, overdue: "" })}
        />
        {filters.status === "open" && (
          <TwCheckbox
            label={t("filters.overdue")}
            checked={filters.overdue === "1"}
            onChange={({ target }) => setFilters({ overdue: target.checked ? "1" : "" })}
          />
        )}
      </div>
      <WorkItemFilters brandId={brandId} filters={filters} onChange={setFilters} />
      {items.isError && items.data && <RefreshFailedAlert onRetry={items.refetch} />}
      <LoadState
        of={items}
        failedTitle={t("errors.loadFailed")}
        isEmpty={() => isEmpty}
        empty={
          items.hasMore ? (
            <EmptyState description={t("emptyPageMore")} />
          ) : (
            <EmptyState
              iconName="tick-circle"
              title={t(`empty.${emptiness}`)}
              description={t(emptiness === "title" ? "empty.description" : "empty.filteredDescription")}
              actions={
                isNarrowed && (
                  <Button variant="tertiary" onClick={clear}>
                    {t("filters.clear")}
                  </Button>
                )
              }
            />
          )
        }
      >
        {() => (
          <DataTable
            {...items.table}
            aria-label={t("title")}
            columns={columns}
            onRowClick={actions.open}
            isRowClickable={actions.canOpen}
            getRowActions={actions.buttonsOf}
            rowMenu={actions.menuOf}
            actionsWidth="230px"
          />
        )}
      </LoadState>
      <ShowMoreButton of={items} label={t("loadMore")} />
      {actions.dialogs}
    </SocialLayout>
  );
}
