/*
 * Draws the sales over time of one report in a card, or an empty state when the series has no
 * points. The metric hook supplies the chosen metric, its name, the control on the card and the
 * formatters, while the points and their bucket come from the report. The bucket picks the title,
 * which doubles as the chart's aria label.
 */
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useFormat } from "@/kernel/format/useFormat";
import { counted } from "../report-fields";
import { chartSeriesOf } from "../sales-series";
import { SalesOverTime } from "../SalesOverTime";
import { useChartMetric } from "../useChartMetric";
import { isMoneyHidden, type SalesSummary } from "./sales-summary";

/**
 * Indexed by the bucket of the series, so a new bucket needs an entry here.
 */
const TITLES = { day: "titleDaily", week: "titleWeekly", month: "titleMonthly" };

export function SalesChart({ report, status }: { report: SalesSummary; status: string }) {
  const { t } = useTranslation("brandSales", { keyPrefix: "chart" });
  const format = useFormat();
  const { metric, name, control, formats } = useChartMetric(report.currency, isMoneyHidden(report));
  const series = chartSeriesOf(report.series, report.period);
  const title = t(TITLES[series.bucket]);

  // The subtitle appears only when the series covers all statuses while the filter asks for one,
  // as the chart then counts more than the filter suggests. For tickets, formatValue must follow
  // the spread formats to override theirs.
  return (
    <Card
      title={title}
      subtitle={report.seriesScope === "all_statuses" && status !== "all" && t("allStatuses")}
      rightAction={control}
      data-walkthrough={brandSalesWalkthrough.anchors.chart}
    >
      {series.points.length ? (
        <SalesOverTime
          {...{ series, metric, name }}
          height={300}
          yAxisWidth={metric === "tickets" ? 56 : 72}
          ariaLabel={title}
          {...formats}
          {...(metric === "tickets" && { formatValue: (count) => t("ticketsCount", counted(format, count)) })}
        />
      ) : (
        <EmptyState iconName="statistics" description={t("empty")} />
      )}
    </Card>
  );
}
