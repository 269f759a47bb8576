import { useTranslation } from "react-i18next";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { SeriesTooltipContent } from "@/kit/charts/SeriesTooltipContent";
import { seriesColor } from "@/kit/charts/chart-colors";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useFormat } from "@/kernel/format/useFormat";
import { counted, SHORT_DAY } from "../report-fields";
import { useChartMetric } from "../useChartMetric";
import { chartSeriesOf, weekRangeLabel } from "./sales-series";
import { isMoneyHidden, type SalesSummary } from "./sales-summary";

const TITLES = { day: "titleDaily", week: "titleWeekly", month: "titleMonthly" };
const MONTH = { month: "short", year: "numeric" } as const;

export function SalesChart({ report, status }: { report: SalesSummary; status: string }) {
  const { t } = useTranslation("brandSales", { keyPrefix: "chart" });
  const format = useFormat();
  const { metric, name, control, formats } = useChartMetric(report.currency, isMoneyHidden(report));
  const { bucket, points } = chartSeriesOf(report.series, report.period);
  const bars = points.map(({ date, [metric]: value }) => {
    const label = format.day(date.slice(0, 10), bucket === "month" ? MONTH : SHORT_DAY);
    return { label, title: bucket === "week" ? weekRangeLabel(date, report.period, format) : label, value: value ?? 0 };
  });
  const write =
    metric === "tickets" ? (count: number) => t("ticketsCount", counted(format, count)) : formats.formatValue;

  return (
    <Card
      title={t(TITLES[bucket])}
      subtitle={report.seriesScope === "all_statuses" && status !== "all" && t("allStatuses")}
      rightAction={control}
      data-walkthrough={brandSalesWalkthrough.anchors.chart}
    >
      {bars.length ? (
        <SeriesChart
          kind="bar"
          height={300}
          data={bars}
          xKey="label"
          series={[{ key: "value", name }]}
          yAxisWidth={metric === "tickets" ? 56 : 72}
          ariaLabel={t(TITLES[bucket])}
          formatTick={formats.formatTick}
          renderTooltip={({ title, value }) => (
            <SeriesTooltipContent
              active
              label={title}
              formatY={write}
              payload={[{ dataKey: metric, color: seriesColor(0), value }]}
            />
          )}
        />
      ) : (
        <EmptyState iconName="statistics" description={t("empty")} />
      )}
    </Card>
  );
}
