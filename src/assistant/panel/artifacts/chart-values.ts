/*
 * Turns the loose values of a chart into text for its axes, hints and table. The axis's own format
 * decides how a value reads, and one that doesn't suit the format falls back to plainer text.
 */
import { readRecord } from "@/kernel/api/loose-values";
import { getFormat } from "@/kernel/format/useFormat";
import { sum } from "@/kit/charts/figures";
import { chartValue } from "@/kit/charts/SeriesChart";
import type { AxisChart, ChartArtifact, SliceChart } from "../../protocol/run-records";

export const isAxisChart = (chart: ChartArtifact): chart is AxisChart => "series" in chart;

/** The assistant's rows may be anything; one that is no record is drawn empty. */
export const rowsOf = (chart: AxisChart) => chart.data.map(readRecord);

export function formatX({ x_axis: { format } }: AxisChart, value: unknown): string {
  // Null, booleans and objects give an empty label.
  if (typeof value !== "string" && typeof value !== "number") return "";
  const [text, { day, moment, number }] = [String(value), getFormat()];
  if (format === "date") return day(text, { day: "numeric", month: "short", fallback: text });
  if (format === "datetime") return moment(text, { fallback: text });
  // A number sent as a string, such as "2024", stays as written even under the number format.
  return format === "number" && typeof value === "number" ? number(value) : text;
}

/** Money is in whole units, a percentage in points. */
export function formatY({ y_axis: axis }: AxisChart, value: unknown): string {
  const [figure, { number, percent }] = [chartValue(value), getFormat()];
  if (axis?.format === "percent") return percent(figure);
  // Only a code of exactly three letters is used: "usd" passes, "dollars" gives a plain number.
  // Intl.NumberFormat, whose options these are, throws on a malformed code.
  const currency = axis?.format === "currency" && /^[a-z]{3}$/i.exec(axis.currency ?? "")?.[0];
  return number(figure, currency ? { style: "currency", currency, trailingZeroDisplay: "stripIfInteger" } : undefined);
}

export function sharesOf({ data }: SliceChart): string[] {
  const total = sum(data.map(({ value }) => value));
  // Values 1 and 3 give 25 and 75. A total of 0 is passed on as 0, which avoids dividing by it.
  return data.map(({ value }) => getFormat().percent(total && (value / total) * 100));
}
