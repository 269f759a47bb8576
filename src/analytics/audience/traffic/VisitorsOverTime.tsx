/*
 * Shows visits and conversions over time as summary tiles, a chart and a table whose rows open to
 * a finer unit. `splitVisits` supplies the lists behind the tiles and the opened rows, while
 * `trafficRowsOf` builds the rows shared by the chart and the main table. Everything drawn follows
 * the bucket of the loaded answer; the newly chosen one affects just the switch until its figures
 * arrive.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatCard } from "@/kit/display/StatCard";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { SHORT_DAY } from "../../reports/report-fields";
import { isUnfinished } from "../../reports/sales-series";
import { shareOf } from "../groups";
import type { TrafficData } from "./traffic-service";
import {
  BUCKETS,
  formatTrafficBucketLabel,
  isWithin,
  splitVisits,
  trafficRowsOf,
  type Bucket,
  type TrafficRow,
} from "./visits";

interface VisitorsOverTimeProps {
  traffic: TrafficData;
  /** The chosen one; the figures are still those of `traffic.bucket` while it loads. */
  bucket: Bucket;
  /**
   * Reports the choice without storing it here; the parent writes it to the address and passes it
   * back as `bucket`.
   */
  onBucketChange: (bucket: Bucket) => void;
}

/**
 * Keeps empty buckets out of the tables, while the chart gets every row so that quiet stretches
 * stay visible. A row with 0 visits and 1 conversion is kept.
 */
const isBusy = ({ visits, conversions }: TrafficRow) => visits + conversions > 0;

export function VisitorsOverTime({ traffic, bucket: chosen, onBucketChange }: VisitorsOverTimeProps) {
  const { t } = useTranslation("events", { keyPrefix: "traffic" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const column = useColumn<TrafficRow>();
  // Taken from the answer, not from the choice. After a switch from day to hour the switch changes
  // at once, but the old rows must still be labelled as days until the hourly answer is in.
  const { bucket } = traffic;
  // Uses the hourly confirmations whatever the bucket is, because opening a day has to place each
  // conversion in its hour.
  const { visits, conversions } = useMemo(
    () => splitVisits(traffic.pageVisits, traffic.hourlyConfirmations),
    [traffic],
  );
  const rows = useMemo(() => trafficRowsOf(visits, traffic.confirmations, traffic.bucket), [visits, traffic]);
  // Confirmations can outnumber the visits: 3 visits and 5 conversions give 0 here, not -2.
  const notConverted = Math.max(0, visits.length - conversions.length);
  // Rounded to whole percents, so 1 of 3 visits shows as 33%.
  const percentOf = (part: number) => format.percent(Math.round(shareOf(part, visits.length)));

  // The unit is a parameter because an opened row lists a finer unit than the table around it, and
  // its heading and labels must match that unit.
  const columnsBy = (unit: Bucket): DataTableColumn<TrafficRow>[] => [
    {
      key: "start",
      title: t(unit === "hour" ? "columns.viewHour" : "columns.viewDate"),
      width: "minmax(84px, 4fr)",
      sortable: true,
      render: ({ start }) => formatTrafficBucketLabel(start, unit, format),
      copyValueNormalizer: ({ start }) => formatTrafficBucketLabel(start, unit, format),
    },
    column.count("visits", t("columns.visits"), { width: "minmax(52px, 1fr)" }),
    column.count("conversions", t("columns.conversions"), { width: "minmax(96px, 1fr)" }),
  ];

  // Opens a day into hours and any longer bucket into days, using visits and conversions already
  // in memory, so nothing is fetched. The same `fits` test filters both lists, which keeps them to
  // the same stretch of time. An hour has no finer unit, so the main table offers no expansion for
  // that bucket.
  function breakdownOf({ start }: TrafficRow) {
    const unit = bucket === "day" ? "hour" : "day";
    const fits = isWithin(start, bucket);
    return (
      <DataTable
        isNestedTable
        aria-label={formatTrafficBucketLabel(start, bucket, format)}
        columns={columnsBy(unit)}
        data={trafficRowsOf(visits.filter(fits), conversions.filter(fits), unit).filter(isBusy)}
        getRowId={(row) => row.start}
        isMobileView={false}
      />
    );
  }

  // Up to 16 rows are drawn as bars, and from 17 on as an area. A bucket that isn't finished is
  // labelled as "since" its start day, so its lower figure isn't read as a drop. The main table is
  // keyed by the answer's bucket, so its open rows, page and sorting start afresh when the unit
  // changes.
  return (
    <>
      <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:sm:grid-cols-3">
        <StatCard title={t("totalVisitors")} value={format.number(visits.length)} className="tw:max-sm:col-span-2" />
        <StatCard
          title={t("converted")}
          value={format.number(conversions.length)}
          subStat={percentOf(conversions.length)}
          subStatVariant="success"
        />
        <StatCard
          title={t("notConverted")}
          value={format.number(notConverted)}
          subStat={percentOf(notConverted)}
          subStatVariant="silver"
        />
      </div>
      <Card
        title={t("overTime")}
        rightAction={
          <SegmentedSwitch
            size="small"
            ariaLabel={t("timeBucket.label")}
            options={Object.entries(BUCKETS).map(([value, name]) => ({
              value: value as Bucket,
              label: t(`timeBucket.${name}`),
            }))}
            value={chosen}
            onChange={onBucketChange}
          />
        }
      >
        <SeriesChart
          kind={rows.length > 16 ? "area" : "bar"}
          ariaLabel={t("overTime")}
          data={rows}
          xKey="start"
          series={[
            { key: "visits", name: t("columns.visits") },
            { key: "conversions", name: t("conversions") },
          ]}
          formatLabel={(start) =>
            isUnfinished(start, bucket)
              ? common("since", { date: format.venueDay(start, SHORT_DAY) })
              : formatTrafficBucketLabel(start, bucket, format)
          }
          height={300}
        />
      </Card>
      <DataTable
        key={bucket}
        tableHeader={{ title: t(`visitsBy.${bucket}`), isCopyAction: true }}
        columns={columnsBy(bucket)}
        data={rows.filter(isBusy)}
        getRowId={({ start }) => start}
        getExpandedContent={bucket === "hour" ? undefined : breakdownOf}
        initialSort={{ key: "start", direction: "desc" }}
        isMobileView={false}
        isPaginationEnabled
        initialPageSize={10}
      />
    </>
  );
}
