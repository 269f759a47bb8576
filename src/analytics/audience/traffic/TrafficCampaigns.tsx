/*
 * Shows visits and sales grouped by a campaign tag, as tiles, a bar chart and a table with an
 * expandable split for each row. Period, grouping, search and page come from the address and go
 * into one query, so paging and searching happen on the server. The resulting report is passed
 * down whole, and the chart and table take their grouping from it rather than from the address.
 * That keeps titles and rows in step while a new grouping is still loading.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { percentOf } from "@/kernel/format/numbers";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import type { DataTableColumn } from "@/kit/table/column";
import type { ServerPaging } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { noted } from "@/kit/values/sentences";
import { eventTrafficCampaignsWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CampaignsExplainer, CampaignTotalsTiles, TrafficSourceSplits, useRevenue } from "./CampaignParts";
import { CAMPAIGN_GROUPS, campaignsQuery, type CampaignRow, type CampaignsReport } from "./traffic-service";
import { TrafficPeriodPicker, UpdatedAt, useTrafficPeriod } from "./TrafficPeriodPicker";
import { TrafficReportState } from "./TrafficReportState";

const { anchors } = eventTrafficCampaignsWalkthrough;
/**
 * The chart takes the first rows of the current page in the order the report gives them: a page of
 * 20 rows draws 8 bars, and the table still lists all 20.
 */
const MOST_BARS = 8;

export function TrafficCampaigns({ eventId }: { eventId: string }) {
  const { t } = useTranslation("trafficCampaigns");
  const period = useTrafficPeriod();
  const { page, request, change, controls } = useListAddress({ filters: { group: "source" } });
  const { pageSize, search } = request;
  // Looks the address value up in the known groups instead of casting it, so an unknown name
  // becomes "source" before it reaches the query or the translation keys.
  const group = CAMPAIGN_GROUPS.find((each) => each === controls.filters.group) ?? "source";
  // An empty search is sent as `undefined`, not as empty text. The previous page stays as
  // placeholder data while the next one loads, and the table shows that state through `isLoading`.
  const campaigns = useQuery({
    ...campaignsQuery(eventId, {
      ...period.days,
      group_by: group,
      page,
      per_page: pageSize,
      search: search || undefined,
    }),
    placeholderData: keepPreviousData,
  });
  // Waits for a report because some of the anchors, such as those for the tiles and the table, sit
  // inside the report's content and have no element before it is drawn.
  useWalkthrough(eventTrafficCampaignsWalkthrough, { enabled: !!campaigns.data });

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <TrafficPeriodPicker {...period.picker} walkthroughId={anchors.campaignsPeriod} />
        <SegmentedSwitch
          ariaLabel={t("groupBy.label")}
          walkthroughId={anchors.campaignsGroupBy}
          options={CAMPAIGN_GROUPS.map((value) => ({ value, label: t(`groupBy.${value}`) }))}
          value={group}
          onChange={(value) => controls.setFilters({ group: value })}
        />
        <UpdatedAt moment={campaigns.data?.computedAt} />
      </div>
      <TrafficReportState of={campaigns} report="campaigns">
        {(report) => (
          <>
            {report.moneyHidden && <Callout iconName="info">{t("limitedStats")}</Callout>}
            <CampaignTotalsTiles report={report} walkthroughAnchor={anchors.campaignsTiles} />
            {report.rows.length > 0 && <CampaignsChart report={report} />}
            {(report.rows.length > 0 || search) && (
              <FilterBar search={{ ...controls.filterBar.search, placeholder: t("table.search") }} />
            )}
            <CampaignsTable
              report={report}
              isLoading={campaigns.isPlaceholderData}
              isSearched={!!search}
              serverMode={{
                page,
                pageSize,
                total: report.total,
                // Values in the address are text, so the page number is converted before it is
                // stored.
                onPageChange: (next) => change({ page: String(next) }),
              }}
            />
            {report.truncated && <Callout iconName="info">{t("table.truncated")}</Callout>}
          </>
        )}
      </TrafficReportState>
      <CampaignsExplainer eventId={eventId} />
    </>
  );
}

/**
 * Rows without a tag are copied with a translated label in `value`, since that field is what the
 * horizontal axis prints. The report's own rows are left unchanged, because the table uses the
 * same objects.
 */
function CampaignsChart({ report: { rows, groupBy } }: { report: CampaignsReport }) {
  const { t } = useTranslation("trafficCampaigns");
  const title = t(`chart.${groupBy}`);
  return (
    <Card title={title}>
      <SeriesChart
        kind="bar"
        ariaLabel={title}
        data={rows.slice(0, MOST_BARS).map((row) => (row.isNone ? { ...row, value: t("table.notTagged") } : row))}
        xKey="value"
        xAxisInterval={0}
        series={[
          { key: "visits", name: t("table.visits") },
          { key: "orders", name: t("table.orders") },
        ]}
      />
    </Card>
  );
}

interface CampaignsTableProps {
  report: CampaignsReport;
  /**
   * True while the rows on screen still belong to the previous query.
   */
  isLoading: boolean;
  /**
   * Chooses the text for an empty table: no search results, or no campaigns at all.
   */
  isSearched: boolean;
  /**
   * `total` counts the rows of the whole report, not of the page. Paging shows once it exceeds the
   * page size, so with a page size of 25, 25 rows show none and 26 do.
   */
  serverMode: ServerPaging;
}

/**
 * `isLoading` and `serverMode` stay in `table` and are spread onto `DataTable` unchanged.
 * `useRevenue` runs even when money is hidden, as hooks must be called on every render.
 */
function CampaignsTable({ report, isSearched, ...table }: CampaignsTableProps) {
  const { t } = useTranslation(["trafficCampaigns", "common"]);
  const format = useFormat();
  const column = useColumn<CampaignRow>();
  const { amountsOf, cellsOf, currencies } = useRevenue(report);
  // Builds a right-aligned text column in which one function writes both the cell and the copied
  // value, so the two can't drift apart. Callers spread the result first and then override single
  // fields.
  const text = (key: string, title: string, write: (row: CampaignRow) => string): DataTableColumn<CampaignRow> => ({
    key,
    title,
    render: write,
    copyValueNormalizer: write,
    align: "right",
  });
  // A row can hold amounts in several currencies. On screen they share one cell, joined with " +
  // ", while copying uses one header for each currency code and takes its values from `cellsOf`.
  // With two currencies, that is one visible column but two copied headers. These fields must
  // follow the spread, or the joined text would be copied instead.
  const revenue: DataTableColumn<CampaignRow> = {
    ...text("netRevenue", t("table.netRevenue"), (row) => amountsOf(row).join(" + ")),
    copyHeader: currencies.map((code) => noted(t("table.netRevenue"), code)),
    copyValueNormalizer: cellsOf,
    width: "minmax(140px, 2fr)",
  };
  // The counts are not sortable: the table holds a single server page, so sorting in the browser
  // would order that page and not the report. The revenue column is left out altogether when the
  // report hides money. The conversion rate keeps at least one decimal.
  const columns: DataTableColumn<CampaignRow>[] = [
    {
      ...text("value", t(`groupBy.${report.groupBy}`), (row) => (row.isNone ? t("table.notTagged") : row.value)),
      align: "left",
      width: "minmax(140px, 2fr)",
      isMobileSummary: true,
    },
    ...(["clicks", "visits", "orders", "tickets"] as const).map((key) =>
      column.count(key, t(`table.${key}`), { width: "100px", isMobileSummary: key === "visits", sortable: false }),
    ),
    ...(report.moneyHidden ? [] : [revenue]),
    text("conversionRate", t("table.conversion"), ({ conversionRate, orders, visits }) =>
      format.percent(percentOf(conversionRate, orders, visits), { minimumFractionDigits: 1 }),
    ),
  ];

  // The row id includes `isNone`, so the untagged row stays distinct from a campaign whose tag has
  // the same text.
  return (
    <DataTable
      {...table}
      data-walkthrough={anchors.campaignsTable}
      tableHeader={{ title: t("table.title"), isCopyAction: true }}
      columns={columns}
      data={report.rows}
      getRowId={({ value, isNone }) => `${value} ${isNone}`}
      getExpandedContent={(row) => <TrafficSourceSplits splits={row.byTrafficSource} report={report} />}
      emptyViewProps={{ emptyDataTitle: t(isSearched ? "common:noSearchResults" : "table.empty") }}
      isPaginationEnabled={report.total > table.serverMode.pageSize}
    />
  );
}
