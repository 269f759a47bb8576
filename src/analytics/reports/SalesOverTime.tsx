/*
 * Turns a series of dated points into labelled bars, or into an area that accumulates, and hands
 * them to SeriesChart. The chosen metric decides which figure is read from a point, and the
 * tooltip shows a longer title than the axis where a week is complete.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { seriesColor } from "@/kit/charts/chart-colors";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { SeriesTooltipContent } from "@/kit/charts/SeriesTooltipContent";
import { SHORT_DAY } from "./report-fields";
import { isUnfinished, weekRangeLabel, type ChartSeries } from "./sales-series";
import type { Metric } from "./useChartMetric";

const MONTH = { month: "short", year: "numeric" } as const;

interface SalesOverTimeProps {
  series: ChartSeries;
  metric?: Metric;
  /** Draws what was sold up to each point. */
  isRunning?: boolean;
  name: string;
  formatValue: (value: number) => string;
  formatTick?: (value: number) => string;
  ariaLabel?: string;
  height?: number;
  yAxisWidth?: number;
}

/** Sales by day, week or month. */
export function SalesOverTime({ series, metric = "tickets", isRunning, name, ...chart }: SalesOverTimeProps) {
  const { t } = useTranslation();
  const format = useFormat();
  const { bucket, points, range } = series;
  // Starts from zero on each render and grows inside the map below, so the points must already be
  // in date order.
  let soldSoFar = 0;
  const bars = points.map(({ date, [metric]: figure }) => {
    // Keeps the date part of a timestamp: 2031-03-09T00:00:00Z becomes 2031-03-09.
    const day = date.slice(0, 10);
    // A running total is valid up to its point, so it isn't marked as unfinished.
    const isOpen = !isRunning && isUnfinished(day, bucket);
    const label = isOpen
      ? t("since", { date: format.day(day, SHORT_DAY) })
      : format.day(day, bucket === "month" ? MONTH : SHORT_DAY);
    // A missing figure counts as zero: 3, null, 4 gives 3, 3, 7 as a running total and 3, 0, 4 as
    // bars.
    soldSoFar += figure ?? 0;
    return {
      label,
      title: bucket === "week" && !isOpen ? weekRangeLabel(date, range, format) : label,
      value: isRunning ? soldSoFar : (figure ?? 0),
    };
  });
  return (
    <SeriesChart
      {...chart}
      kind={isRunning ? "area" : "bar"}
      data={bars}
      xKey="label"
      series={[{ key: "value", name }]}
      renderTooltip={({ title, value }) => (
        <SeriesTooltipContent
          active
          label={title}
          formatY={chart.formatValue}
          payload={[{ dataKey: metric, color: seriesColor(0), value }]}
        />
      )}
    />
  );
}
