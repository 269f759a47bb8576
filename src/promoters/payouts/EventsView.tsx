/*
 * Lists a brand's events with their sign-off state and the commission that is ready, as one of the
 * views of the payouts page. A paged query feeds the filter bar, the load state and the table
 * alike, so a changed filter reaches the rows through that shared list. Clicking a row passes the
 * event's id up, and the parent opens the drawer. A list without events shows an empty state and
 * no filter bar, while a filter without matches has a text of its own inside the table.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { ReadyAmountsList } from "./statement-blocks";
import { eventNameOf } from "./statement-records";
import { ListFilter, useRefusal, type PayoutsViewProps } from "./list-parts";
import { signOffsQuery, type EventSignOff } from "./sign-offs";
import { SignOffBadge } from "./SignOffDrawer";

/**
 * Holds no drawer and no navigation of its own: `onOpen` gets an event id here, and `onRefused`
 * lets the parent replace the whole view.
 */
export function EventsView({ brand, onOpen, onRefused }: PayoutsViewProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "signOff" });
  const format = useFormat();
  // An empty state filter stands for any state. With a stale time of 0 the cached rows count as
  // outdated at once, so returning to this view reads them again.
  const signOffs = usePagedList(signOffsQuery(brand), { filters: { state: "" }, staleTime: 0 });
  useRefusal(signOffs, onRefused);

  const columns: DataTableColumn<EventSignOff>[] = [
    {
      key: "event",
      title: t("list.event"),
      width: "minmax(200px, 2.5fr)",
      // Only an event that moved to another brand gets the note; otherwise the cell receives a
      // falsy value in its place.
      render: (row) => <NotedCell notes={row.eventMovedToOtherBrand && t("movedEvent")}>{eventNameOf(row)}</NotedCell>,
    },
    { key: "endsAt", title: t("list.ends"), render: ({ endsAt }) => format.day(endsAt) },
    {
      key: "state",
      title: t("list.state"),
      width: "minmax(190px, 1.4fr)",
      isMobileSummary: true,
      render: ({ state }) => <SignOffBadge state={state} />,
    },
    {
      key: "ready",
      title: t("list.commission"),
      width: "minmax(170px, 1.2fr)",
      align: "right",
      // The dash keeps the column readable for events with no amount ready.
      render: ({ ready }) => <ReadyAmountsList amounts={ready} emptyText="—" />,
    },
  ];

  return (
    <>
      {!signOffs.isEmpty && (
        <FilterBar
          {...signOffs.filterBar}
          search={{ ...signOffs.filterBar.search, placeholder: t("list.search") }}
          walkthroughId="commission-sign-offs-filter"
        >
          <ListFilter
            label={t("list.state")}
            all={t("list.anyState")}
            options={["open", "signed_off"].map((value) => ({ value, label: t(`state.${value}`) }))}
            value={signOffs.filters.state}
            onChange={(state) => signOffs.setFilters({ state })}
          />
        </FilterBar>
      )}
      <LoadState
        of={signOffs}
        failedTitle={t("list.loadFailed")}
        isEmpty={() => signOffs.isEmpty}
        empty={<EmptyState iconName="calendar-2" title={t("list.emptyTitle")} description={t("list.emptyBody")} />}
      >
        {() => (
          <DataTable
            {...signOffs.table}
            aria-label={t("list.label")}
            data-walkthrough="commission-sign-offs-list"
            columns={columns}
            getRowId={({ eventId }) => eventId}
            emptyViewProps={{ emptyDataTitle: t("list.noMatches") }}
            onRowClick={({ eventId }) => onOpen(eventId)}
          />
        )}
      </LoadState>
    </>
  );
}
