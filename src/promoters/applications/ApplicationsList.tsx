/*
 * Lists the applications by status, with filters, search, ticking for a joint decision, and a
 * panel for a single one. The paged list holds filters, selection and rows, and the facts in its
 * meta add the counts per status, the time of the list and the right to approve for a brand.
 * Ticked rows are kept here as whole records and go to the selection bar, while a clicked row
 * opens the review. The review gets its neighbours from the rows now loaded, so it can move on
 * after a decision removes the open one.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpened } from "@/kernel/lists/useOpened";
import { isNotFoundError } from "@/kernel/api/http-errors";
import { parse } from "@/kernel/api/record";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { promoterApplicationsWalkthrough as walkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useTeamTenant } from "../commission/useTeamTenant";
import { applicantNameOf, ApplicationListFacts, isBeingRead, STATUSES, type PromoterApplication } from "./application";
import { inApplicationWords } from "./application-failures";
import { applicationsQuery, POLL_MS } from "./application-service";
import { ApplicationReview } from "./ApplicationReview";
import { SelectionBar } from "./SelectionBar";
import { useApplicationColumns } from "./useApplicationColumns";

/**
 * Leaves out status and order on purpose: clearing the filters spreads these values and keeps both
 * the tab and the sorting.
 */
const NO_FILTERS = { suggestion: "", updated: "", eventId: "" };
const ORDERS = ["oldest", "newest", "followers", "expected_sales"];
const SUGGESTIONS = ["approve", "review", "decline", "pending"];

interface ApplicationsListProps {
  /** While no applications are taken: what stands above the list, and what in place of one that holds nobody. */
  whileOff?: { notice: ReactNode; empty: ReactNode };
}

export function ApplicationsList({ whileOff }: ApplicationsListProps) {
  const { t } = useTranslation("promoterApplications");
  const tenant = useTeamTenant();
  // Starts with the oldest waiting applications. A stale time of 0 makes a return to the list read
  // it again.
  const list = usePagedList(applicationsQuery(tenant), {
    filters: { status: "applied", order: "oldest", ...NO_FILTERS },
    staleTime: 0,
    // Polls while the server reports that it is still deciding, or while isBeingRead holds for a
    // row on this page. Once neither is true the result is false and polling stops.
    refetchInterval: (meta, rows) =>
      (parse(ApplicationListFacts, meta).isDeciding || rows.some(isBeingRead)) && POLL_MS,
  });
  const { filters, setFilters, selection, table } = list;
  const { search } = list.filterBar;
  const rows = table.data;
  // The same facts that the polling reads from the meta. This also runs before the first answer,
  // when there is no meta yet; the tabs leave out their counts until there is.
  const { counts, canApproveForBrand, asOf } = parse(ApplicationListFacts, list.meta);
  // A status filter that isn't one of the known ones shows as the "applied" tab.
  const status = STATUSES.find((each) => each === filters.status) ?? "applied";
  const columns = useApplicationColumns(status, tenant.scope === "brand");
  // Waits for a row, because the tour points at the table, among other things.
  useWalkthrough(walkthrough, { enabled: rows.length > 0 });

  // A decision is about the version that was ticked, whichever page shows now.
  const [ticked, setTicked] = useState<PromoterApplication[]>([]);
  // The paged list owns which ids are ticked, and this state owns the records behind them.
  // Filtering one by the other drops what was unticked or cleared without a separate clean-up.
  const chosen = ticked.filter(({ id }) => selection.selectedIds.has(id));
  function tick(ids: ReadonlySet<string>) {
    // Earlier ticks keep the record they had, and only newly ticked ids take theirs from the
    // current rows. With 1 and 2 selected and 3 added, the records of 1 and 2 stay and 3 is looked
    // up. Starting from chosen rather than ticked matters: a row that was unticked and is ticked
    // again would otherwise be in the list twice, once in its old version.
    setTicked([...chosen, ...rows.filter(({ id }) => ids.has(id) && !selection.selectedIds.has(id))]);
    selection.onChange(ids);
  }

  // Remembers the row and also its position, which is needed once the row is gone from the list.
  const [open, setOpen] = useOpened<{ row: PromoterApplication; place: number }>("application");
  const review = (row: PromoterApplication) => setOpen({ row, place: rows.indexOf(row) });
  // Once decided, the open application leaves the list, and its neighbours close up.
  const others = rows.filter(({ id }) => id !== open?.row.id);
  // Prefers the row's current position and falls back on the one it was opened at. With rows A, B,
  // C and B open, place is 1 and the others are A, C, so the previous is others[0] and the next is
  // others[1]. After B leaves the list, the lookup gives -1, the stored 1 is used, and the
  // neighbours remain A and C.
  const place = open ? [rows.findIndex(({ id }) => id === open.row.id), open.place].find((at) => at >= 0)! : 0;

  // Search is not counted here, as the filter bar has it separately, but it does make the list
  // narrowed below.
  const activeCount = [filters.suggestion, filters.updated, filters.eventId].filter(Boolean).length;
  const isNarrowed = activeCount > 0 || !!search.value;
  // True only when no filter or search is set, loading is over, and no status has a count. An
  // empty tab alone is not enough, since other tabs may hold people.
  const isUnused = !isNarrowed && !table.isLoading && STATUSES.every((each) => !counts[each]);
  // Must stay below the hooks above: React needs them called in the same order on each render, and
  // this return would skip those placed after it.
  if (whileOff && isUnused) return whileOff.empty;

  // Props for a select over one filter. The filter's name and its texts can differ: the order
  // filter uses the "sort" texts, so "oldest" is labelled by filters.sort.oldest. A value without
  // an option shows as null, meaning nothing chosen.
  const choice = (name: "order" | "suggestion", texts: string, values: string[]) => {
    const options = values.map((value) => ({ value, label: t(`filters.${texts}.${value}`) }));
    return {
      ariaLabel: t(`filters.${texts}Label`),
      options,
      value: options.find(({ value }) => value === filters[name]) ?? null,
      // Clearing the select passes null, which sets the filter to undefined.
      onChange: (option: { value: string } | null) => setFilters({ [name]: option?.value }),
    };
  };
  // Picks the pair of empty texts, such as empty.noMatchesTitle when narrowed or
  // empty.appliedTitle on an untouched tab.
  const emptiness = isNarrowed ? "noMatches" : status;

  // Changing tabs resets the "updated" filter, because its checkbox is shown only on the applied
  // tab and could not be unticked elsewhere. A failed refresh keeps the rows it had and puts an
  // alert above them. The next waiting application is sought from the open one's place onward,
  // then from the top: with others A, C, D and place 1, the order is C, D, A.
  return (
    <>
      {whileOff?.notice}
      <TabsGroup
        aria-label={t("statusTabs.label")}
        data-walkthrough={walkthrough.anchors.statuses}
        tabs={STATUSES.map((value) => ({
          value,
          label: t(`statusTabs.${value}${list.meta ? "WithCount" : ""}`, { count: counts[value] }),
        }))}
        selectedValue={status}
        onChange={(value) => setFilters({ status: value, updated: "" })}
      />
      <FilterBar
        search={{ ...search, placeholder: t("table.search") }}
        activeCount={activeCount}
        onClear={() => setFilters(NO_FILTERS)}
        end={
          status === "applied" && (
            <TwCheckbox
              label={t("filters.updated")}
              checked={!!filters.updated}
              onChange={({ target }) => setFilters({ updated: target.checked ? "true" : "" })}
            />
          )
        }
      >
        {tenant.scope === "brand" && (
          <EventPicker
            brandId={tenant.id}
            ariaLabel={t("filters.event")}
            placeholder={t("filters.allEvents")}
            isClearable
            value={filters.eventId}
            onChange={(eventId: string) => setFilters({ eventId })}
          />
        )}
        <Select
          {...choice("suggestion", "suggestion", SUGGESTIONS)}
          placeholder={t("filters.suggestion.any")}
          isClearable
        />
        <Select {...choice("order", "sort", ORDERS)} />
      </FilterBar>
      {list.isError && list.data && <RefreshFailedAlert message={t("errors.stale")} onRetry={list.refetch} />}
      <LoadState
        // "Not found" has words for a single application.
        of={isNotFoundError(list.error) ? list : inApplicationWords(list)}
        failedTitle={t("errors.loadFailedTitle")}
        isEmpty={() => !table.isLoading && !rows.length}
        empty={
          <EmptyState
            iconName="users"
            title={t(`empty.${emptiness}Title`)}
            description={t(`empty.${emptiness}Body`)}
            actions={
              search.value && (
                <Button variant="tertiary" onClick={() => search.onChange("")}>
                  {t("errors.clearSearch")}
                </Button>
              )
            }
          />
        }
      >
        {() => (
          <DataTable
            {...table}
            aria-label={t("panel.title")}
            data-walkthrough={walkthrough.anchors.table}
            columns={columns}
            onRowClick={review}
            onMobileRowClick={review}
            selection={
              status === "approved"
                ? undefined
                : {
                    selectedIds: selection.selectedIds,
                    onChange: tick,
                    // A row without any decision left can't be ticked, as the selection bar would
                    // have nothing to offer for it.
                    isSelectable: ({ decisions }) => decisions.length > 0,
                    labelOf: applicantNameOf,
                  }
            }
          />
        )}
      </LoadState>
      {chosen.length > 0 && (
        <SelectionBar
          chosen={chosen}
          // The server's filter knows no search text.
          matching={search.value || table.isLoading ? undefined : { filter: filters, asOf, expectedTotal: list.total }}
          canApproveForBrand={canApproveForBrand}
          onClear={() => selection.onChange(new Set())}
        />
      )}
      {open && (
        <ApplicationReview
          listed={open.row}
          previous={others[place - 1]}
          next={others[place]}
          nextWaiting={[...others.slice(place), ...others].find((row) => row.status === "applied")}
          canApproveForBrand={canApproveForBrand}
          onOpen={review}
          onClose={() => setOpen(undefined)}
        />
      )}
    </>
  );
}
