// Shapes a report's points for its charts. Days are "YYYY-MM-DD", counted in UTC.
import { dayAt } from "@/kernel/events/event-time";
import type { Format } from "@/kernel/format/useFormat";
import { SHORT_DAY } from "./report-fields";
import type { Metric } from "./useChartMetric";
import type { SalesCurves, SalesSummary } from "./brand-sales/sales-summary";

type Range = SalesSummary["period"];
type Bucket = SalesSummary["series"]["bucket"];
type Point = Pick<SalesSummary["series"]["points"][number], "date" | "tickets" | "netRevenue">;
type Series = { bucket: Bucket; points: readonly Point[] };

/** What a chart shows; `range` holds the days that its first and last week may tell. */
export type ChartSeries = Series & { range: Range };

const endsOf = ({ points }: Series): Range => ({ from: points[0]?.date ?? null, to: points.at(-1)?.date ?? null });

const MOST_DAILY_BARS = 92;
const isDay = (text: string | null | undefined): text is string => !Number.isNaN(Date.parse(text?.slice(0, 10) ?? ""));

function later(day: string, days: number, months = 0): string {
  const date = new Date(day);
  date.setUTCMonth(date.getUTCMonth() + months, date.getUTCDate() + days);
  return date.toISOString().slice(0, 10);
}

/** Days or months without sales become points of zero, out to the ends of the range. */
function fillSeriesGaps({ points, bucket }: Series, range: Range): readonly Point[] {
  const [first, last] = [points[0]?.date, points.at(-1)?.date];
  if (bucket === "week" || !isDay(first) || !isDay(last)) return points;
  const startOf = (day: string) => (bucket === "month" ? `${day.slice(0, 7)}-01` : day.slice(0, 10));
  const known = new Map(points.map((point) => [startOf(point.date), point]));
  const ends = [first, last, range.from, range.to].filter(isDay).map(startOf).toSorted();
  const filled: Point[] = [];
  for (let date = ends[0]!; date <= ends.at(-1)!; date = bucket === "month" ? later(date, 0, 1) : later(date, 1))
    filled.push({ tickets: 0, netRevenue: 0, ...known.get(date), date });
  return filled;
}

/** The filled series; too many days go by weeks from Monday. */
export function chartSeriesOf(series: Series, range: Range = endsOf(series)): ChartSeries {
  const points = fillSeriesGaps(series, range);
  if (series.bucket !== "day" || points.length <= MOST_DAILY_BARS) return { ...series, points, range };
  const weeks = new Map<string, Point>();
  for (const point of points.filter(({ date }) => isDay(date))) {
    const date = later(point.date, -((new Date(point.date).getUTCDay() + 6) % 7));
    const added = (figure: "tickets" | "netRevenue") => (weeks.get(date)?.[figure] ?? 0) + (point[figure] ?? 0);
    weeks.set(date, { date, tickets: added("tickets"), netRevenue: added("netRevenue") });
  }
  return { bucket: "week", points: [...weeks.values()], range };
}

/** Whether a week or month that starts on this day isn't over: its figures will still rise. */
export const isUnfinished = (start: string, bucket: string, today = dayAt(undefined)): boolean =>
  bucket === "month"
    ? start.slice(0, 7) === today.slice(0, 7)
    : bucket === "week" && later(today, -7) < start.slice(0, 10);

/** The days of a week that lie in the report's range. */
export function weekRangeLabel(weekStart: string, { from, to }: Range, { locale }: Pick<Format, "locale">): string {
  if (!isDay(weekStart)) return weekStart;
  const held = (day: string) =>
    new Date((isDay(from) && day < from ? from : isDay(to) && day > to ? to : day).slice(0, 10));
  const [first, last] = [held(later(weekStart.slice(0, 10), 0)), held(later(weekStart.slice(0, 10), 6))];
  const year = first.getUTCFullYear() === last.getUTCFullYear() ? undefined : "numeric";
  return new Intl.DateTimeFormat(locale, { ...SHORT_DAY, year, timeZone: "UTC" }).formatRange(first, last);
}

export type Alignment = "calendar" | "days_before";
type CurveRow = Record<string, string | number | null>;

/** One row for each date or day before the start, `x`, with each event's running total under its id. */
export function pivotSalesCurves(curves: SalesCurves["curves"], alignment: Alignment, metric: Metric): CurveRow[] {
  const rows = new Map<string | number, CurveRow>();
  for (const { eventId, points } of curves)
    for (const point of points) {
      const x = alignment === "calendar" ? point.date : point.daysBefore;
      if (x !== null && x !== "") rows.set(x, { ...rows.get(x), x, [eventId]: point[`${metric}Cum`] });
    }
  const inOrder = [...rows.values()].toSorted((a, b) =>
    alignment === "calendar" ? String(a.x).localeCompare(String(b.x)) : Number(b.x) - Number(a.x),
  );
  // A day without sales may lack its point; the total stands until the curve's last one.
  for (const { eventId } of curves) {
    let total: CurveRow[string] = null;
    const last = inOrder.findLastIndex((row) => eventId in row);
    for (const row of inOrder.slice(0, last)) total = row[eventId] ??= total;
  }
  return inOrder;
}
