/*
 * Draws one metric day by day in a card, with a switch between reach and views. It holds no state:
 * the parent keeps the chosen metric, hears of a change through onMetricChange, and must then hand
 * in the series that belongs to it.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SingleSeriesChart } from "@/kit/charts/SingleSeriesChart";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { LoadState, type Loadable } from "@/kit/status/LoadState";

export type DailyMetric = "reach" | "views";

interface ReachViewsChartProps {
  /**
   * A null value counts as nothing. The values 0, null, 0 give the empty state, with the note if
   * there is one and a chart without points; 0, 3, null are drawn as 0, 3, 0.
   */
  series: Loadable<{ date: string; value: number | null }[]>;
  metric: DailyMetric;
  onMetricChange: (metric: DailyMetric) => void;
  /** Said while there is nothing but zeros. */
  collectingNote?: string;
}

/** One of two figures, day by day. */
export function ReachViewsChart({ series, metric, onMetricChange, collectingNote }: ReachViewsChartProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "chart" });
  const format = useFormat();
  return (
    <Card
      title={t("title")}
      rightAction={
        <SegmentedSwitch
          size="small"
          ariaLabel={t("metricLabel")}
          options={(["reach", "views"] as const).map((value) => ({ value, label: t(value) }))}
          value={metric}
          onChange={onMetricChange}
        />
      }
    >
      <LoadState
        of={series}
        isEmpty={(days) => !days.some(({ value }) => value)}
        empty={
          <>
            {collectingNote && <p className="tw:text-ink-soft">{collectingNote}</p>}
            <SingleSeriesChart points={[]} />
          </>
        }
      >
        {(days) => (
          <SingleSeriesChart
            name={t(metric)}
            points={days.map(({ date, value }) => ({ date, value: value ?? 0 }))}
            formatValue={format.compact}
          />
        )}
      </LoadState>
    </Card>
  );
}
