/*
 * Shows a brand's event series in a table and opens the form, the events drawer or the delete
 * dialog over it. One state value says which view is open and for which row, so two can't be open
 * at once. The query's list feeds both the table and the open view, so a refreshed list also
 * reaches a dialog that is already open. A refusal with a known status replaces the whole page by
 * a notice.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { seriesListQuery, type EventSeries } from "../event-series-service";
import { SeriesFormModal } from "../SeriesFormModal";
import { SeriesSuggestionChips } from "../SeriesSuggestionChips";
import { usePublicPage } from "./usePublicPage";
import { DeleteSeriesDialog } from "./DeleteSeriesDialog";
import { SeriesEventsDrawer } from "./SeriesEventsDrawer";

/**
 * Statuses that get a notice of their own, by the translation key under which its title and
 * description stand. Other failures are left to LoadState.
 */
const NOTICES: Partial<Record<number, string>> = { 403: "accessDenied", 404: "notAvailable" };

export function EventSeriesPage() {
  const { t } = useTranslation("socialSeries");
  const brandId = useOpenBrand().id;
  const list = useQuery(seriesListQuery(brandId));
  const columns = useSeriesColumns();
  const openPage = usePublicPage();
  // Undefined while nothing is open. A "form" without a series creates a new one; "events" and
  // "delete" are rendered only with a series.
  const [open, setOpen] = useState<{ view: "form" | "events" | "delete"; series?: EventSeries }>();
  // Prefers the row of the current list over the one that was clicked, which may be outdated after
  // a save. If the list no longer has it, as after a delete, the clicked row keeps the dialog
  // mounted until it closes itself. For a new series both are undefined.
  const series = list.data?.find(({ id }) => id === open?.series?.id) ?? open?.series;
  const dialog = { brandId, onClose: () => setOpen(undefined) };

  // No status counts as 0, which has no notice. This early return has to stay below the hooks,
  // which React needs to run in the same order on every render.
  const notice = NOTICES[failureStatus(list.error) ?? 0];
  if (notice)
    return (
      <DashboardSectionShell title={t("page.title")}>
        <Callout>
          <p>
            <strong>{t(`event-series:${notice}.title`)}</strong> {t(`event-series:${notice}.description`)}
          </p>
        </Callout>
      </DashboardSectionShell>
    );

  // The suggestion chips stand outside LoadState, so they are also there while the table is empty,
  // when a first series is most likely to be made from one.
  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitle")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setOpen({ view: "form" })}>
          {t("form.createTitle")}
        </Button>
      }
    >
      <LoadState
        of={list}
        empty={<EmptyState iconName="events" title={t("page.emptyTitle")} description={t("page.emptyText")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("page.title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={(row) => setOpen({ view: "events", series: row })}
            rowMenu={(row) => [
              { label: t("page.manageEvents"), onClick: () => setOpen({ view: "events", series: row }) },
              { label: t("common:edit"), onClick: () => setOpen({ view: "form", series: row }) },
              row.publicPath && { label: t("common:viewPage"), onClick: () => openPage(row.publicPath) },
              { label: t("common:delete"), variant: "danger", onClick: () => setOpen({ view: "delete", series: row }) },
            ]}
          />
        )}
      </LoadState>
      <SeriesSuggestionChips brandId={brandId} />
      {open?.view === "form" && <SeriesFormModal {...dialog} series={series} />}
      {open?.view === "events" && series && <SeriesEventsDrawer {...dialog} series={series} />}
      {open?.view === "delete" && series && <DeleteSeriesDialog {...dialog} series={series} />}
    </DashboardSectionShell>
  );
}

function useSeriesColumns(): DataTableColumn<EventSeries>[] {
  const { t } = useTranslation("socialSeries", { keyPrefix: "list" });
  const format = useFormat();
  function ruleText({ matchRule: { nameStartsWith, nameContains, venueIds } }: EventSeries) {
    // A null name part or an empty venue list leaves null or false here, which the filter drops. A
    // rule with a start of "The Velvet" and two venues gives two terms joined by a dot; a rule
    // with no terms gives the text for a series filled by hand.
    const terms = [
      nameStartsWith && t("startsWith", { text: nameStartsWith }),
      nameContains && t("contains", { text: nameContains }),
      venueIds.length > 0 && t("atVenues"),
    ].filter((term) => typeof term === "string");
    return terms.join(" · ") || t("byHand");
  }
  return [
    { key: "name", title: t("name"), width: "minmax(180px, 2fr)", sortable: true, isPrimaryTextColor: true },
    { key: "matchRule", title: t("rule"), width: "minmax(200px, 2fr)", render: ruleText },
    {
      key: "eventCount",
      title: t("events"),
      align: "right",
      sortable: true,
      isMobileSummary: true,
      // Compares with null so that a count of 0 is still written out; an unknown count shows
      // nothing.
      renderMobile: ({ eventCount: count }) => count !== null && t("eventCount", { count }),
      render: ({ eventCount }) => format.number(eventCount),
    },
    {
      key: "isPublic",
      title: t("page"),
      render: ({ isPublic }) => <Badge variant={isPublic ? "success" : "silver"} text={t(isPublic ? "on" : "off")} />,
    },
  ];
}
