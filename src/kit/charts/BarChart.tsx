/*
 * Shows one number per data row as bars. Normally the rows go to `SeriesChart` as a single bar
 * series; when `reverseMobileAxis` is set and the measured width is below 480, they become a
 * description list with HTML bars instead. Without data the list is skipped, so `SeriesChart` also
 * handles the empty case.
 */
import type { ReactNode } from "react";
import { useWidthBelow } from "../browser/useElementWidth";
import { seriesColor } from "./chart-colors";
import { formatFigure } from "./figures";
import { chartValue, SeriesChart, type SeriesChartProps } from "./SeriesChart";

interface BarChartProps<Row> extends Omit<SeriesChartProps<Row>, "series" | "kind" | "isStacked" | "renderTooltip"> {
  yKey: keyof Row & string;
  color?: string;
  /** In a narrow chart the bars lie on their sides, each under its whole label. */
  reverseMobileAxis?: boolean;
  /**
   * Gets the raw label, before `formatLabel`, with the value and the whole row. The narrow list
   * doesn't call it.
   */
  renderTooltip?: (bar: { active: boolean; label: string; value: number; row: Row }) => ReactNode;
}

export function BarChart<Row>({
  yKey,
  color = seriesColor(0),
  reverseMobileAxis = false,
  renderTooltip,
  className,
  ...chart
}: BarChartProps<Row>) {
  // The measured element wraps both forms, so measuring goes on when one replaces the other.
  const [measure, isNarrow] = useWidthBelow(480);
  const { data, xKey, formatLabel = String, formatValue = formatFigure } = chart;
  // A missing label becomes empty text, and a value that `chartValue` can't give becomes 0.
  const barOf = (row: Row) => ({ label: String(row[xKey] ?? ""), value: chartValue(row[yKey]) ?? 0 });
  // Scales the narrow list: with values 50 and 200 the bars get 25% and 100%. Falling back to 1
  // avoids dividing by zero when no value is positive.
  const most = data.reduce((largest, row) => Math.max(largest, barOf(row).value), 0) || 1;
  return (
    <div ref={measure} className={className}>
      {reverseMobileAxis && isNarrow && data.length > 0 ? (
        <dl aria-label={chart.ariaLabel ?? chart.yAxisLabel} className="tw:flex tw:flex-col tw:gap-2.5 tw:text-sm">
          {data.map(barOf).map(({ label, value }, index) => (
            <div key={index} className="tw:relative tw:flex tw:justify-between tw:gap-3 tw:pb-3">
              <dt className="tw:min-w-0 tw:wrap-anywhere tw:text-ink-soft">{formatLabel(label)}</dt>
              <dd className="tw:font-medium tw:tabular-nums">
                {formatValue(value)}
                <span
                  style={{ width: `${(Math.max(value, 0) / most) * 100}%`, background: color }}
                  className="tw:absolute tw:bottom-0 tw:left-0 tw:h-2 tw:min-w-0.5 tw:rounded-r-tag"
                />
              </dd>
            </div>
          ))}
        </dl>
      ) : (
        <SeriesChart<Row>
          {...chart}
          kind="bar"
          series={[{ key: yKey, color }]}
          renderTooltip={renderTooltip && ((row) => renderTooltip({ active: true, row, ...barOf(row) }))}
        />
      )}
    </div>
  );
}
