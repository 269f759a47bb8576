/*
 * Lists the tours, with a text search by name and a way to create one. The rows come from the
 * tours query, while their dates are worked out here from the separately loaded list of events,
 * joined by event id. One rights check per tour decides both whether its name is a link and
 * whether its row can be clicked, so the two ways to the performance page agree. The table gets
 * the rows already filtered by the search text.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { asset } from "@/kernel/asset";
import type { Tour } from "@/kernel/brands/brand";
import { useListedEvents } from "@/kernel/events/event-list";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { may } from "@/kernel/roles/rights";
import { Button } from "@/kit/actions/Button";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { searchFor } from "@/kit/values/typed-search";
import { toursQuery } from "./tour-service";

export function ToursPage() {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const format = useFormat();
  const navigate = useNavigate();
  const tours = useQuery(toursQuery);
  // The search text is held by the list address hook; this page reads its value to filter the rows
  // and hands the same controls to the filter bar.
  const { search } = useListAddress({}).controls.filterBar;
  const { user } = useFrameNavigation().viewer;
  /** The performance page is open to whoever may open any. */
  const mayOpen = (tour: Tour) => may({ user, tour }, "tour.performance");
  // Keeps the first ten characters of each start date, so "2027-03-01T20:00" counts as
  // "2027-03-01". An event without a start date stays in the map with undefined.
  const days = new Map(useListedEvents().events.map(({ id, startDate }) => [id, startDate?.slice(0, 10)]));

  // Events that are not in the list or have no date add nothing, as the empty array vanishes in
  // flatMap. Sorting as text gives date order for days written year first: "2027-03-01" and
  // "2027-02-27" become a range from 27 February to 1 March. Without any day, both ends are
  // undefined.
  function datesOf({ events }: Tour) {
    const dates = events.flatMap(({ id }) => days.get(id) || []).toSorted();
    return format.dayRange(dates.at(0), dates.at(-1));
  }

  const columns: DataTableColumn<Tour>[] = [
    {
      key: "displayName",
      title: t("tourName"),
      width: "minmax(220px, 3fr)",
      sortable: true,
      render(tour) {
        const name = (
          <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-3 tw:font-medium tw:text-ink">
            <InlineAvatar
              ariaHidden
              name={tour.displayName}
              imageUrl={asset(tour.bannerURL)}
              size={40}
              shape="rounded"
            />
            {tour.displayName}
          </span>
        );
        // Whoever may not open the tour still sees its picture and name, as plain content.
        return mayOpen(tour) ? <Link to={`/tour/${tour.id}`}>{name}</Link> : name;
      },
    },
    { key: "dates", title: t("dates"), width: "minmax(200px, 2fr)", isMobileSummary: true, render: datesOf },
    {
      key: "events.length",
      title: t("events"),
      align: "right",
      sortable: true,
      isMobileSummary: true,
      render: ({ events }) => format.number(events.length),
      renderMobile: ({ events }) => t("eventsCount", { count: events.length }),
    },
  ];

  const isFound = searchFor(search.value);
  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        <Button as={Link} to="/tours/new" startIcon={<Icon name="plus" />}>
          {t("createTour")}
        </Button>
      }
    >
      <LoadState of={tours} empty={<EmptyState title={t("noToursFound")} description={t("noToursHint")} />}>
        {(rows) => (
          <>
            <FilterBar search={{ ...search, placeholder: t("searchTours") }} />
            <DataTable
              aria-label={t("title")}
              columns={columns}
              data={rows.filter(({ displayName }) => isFound(displayName))}
              getRowId={({ id }) => id}
              isPaginationEnabled
              isRowClickable={mayOpen}
              onRowClick={({ id }) => void navigate(`/tour/${id}`)}
              emptyViewProps={{ emptyDataTitle: t("noToursMatchSearch"), emptyDataText: t("tryDifferentSearch") }}
            />
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
