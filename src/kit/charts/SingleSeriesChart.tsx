/*
 * Adapts a list of dated points to `SeriesChart` as its single series. A "line" is drawn as an
 * area, and a point's own colour is passed on through `colorOf`.
 */
import { interfaceLocale } from "../values/currency-amount";
import { SeriesChart, type SeriesChartProps } from "./SeriesChart";

interface SeriesPoint {
  date: string;
  value: number;
  color?: string;
}

interface SingleSeriesChartProps extends Pick<
  SeriesChartProps<SeriesPoint>,
  "height" | "formatValue" | "formatTick" | "xAxisLabel" | "yAxisLabel" | "ariaLabel" | "className"
> {
  points: readonly SeriesPoint[];
  name?: string;
  kind?: "line" | "bar";
  color?: string;
  /** The points' dates are labels already, to be shown as they are. */
  useCustomDates?: boolean;
}

function shortDay(text: string): string {
  // Just the leading date is parsed, which JavaScript reads as midnight UTC; formatting in UTC as
  // well keeps the day the same in every time zone. Text without such a date, or with an
  // impossible month, comes back unchanged.
  const day = new Date(/^\d{4}-\d\d-\d\d/.exec(text)?.[0] ?? NaN);
  if (Number.isNaN(day.getTime())) return text;
  return day.toLocaleDateString(interfaceLocale(), { day: "numeric", month: "short", timeZone: "UTC" });
}

/** One figure over time, or over a few named things. */
export function SingleSeriesChart({
  points,
  name,
  kind = "line",
  color,
  useCustomDates = false,
  ...chart
}: SingleSeriesChartProps) {
  // `chart` is spread first so that it can't override the props set here.
  return (
    <SeriesChart
      {...chart}
      data={points}
      xKey="date"
      kind={kind === "line" ? "area" : "bar"}
      series={[{ key: "value", name, color, colorOf: (point) => point.color }]}
      formatLabel={useCustomDates ? undefined : shortDay}
      xAxisInterval={useCustomDates && kind === "bar" && points.length <= 12 ? 0 : undefined}
    />
  );
}
