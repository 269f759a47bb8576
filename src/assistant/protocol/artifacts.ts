// Decides whether a tool's result is a chart or a report that the panel can show.
import { isFilledText, isRecord, textOrNull } from "./outside-value";
import type { AxisChart, ChartArtifact, HtmlArtifact, SliceChart } from "./run-records";

const X_FORMATS = ["date", "datetime", "text", "number"];
const Y_FORMATS = ["number", "currency", "percent"];
/** Names of the kit's chart colours. */
const COLORS = Array.from({ length: 8 }, (_, index) => `chart-${index + 1}`);
/**
 * Compared with the string's length, which counts UTF-16 units and not bytes. Exactly a million
 * still passes.
 */
const LONGEST_HTML = 1_000_000;

type Heading = Pick<ChartArtifact, "title" | "subtitle">;

/**
 * `null` means that the result can't be shown as a chart. Faults in the structure refuse the whole
 * chart, while faulty extras such as a subtitle, colour or format just become `null`.
 */
export function parseChartSpec(spec: unknown): ChartArtifact | null {
  if (!isRecord(spec) || !isFilledText(spec.title) || !Array.isArray(spec.data) || spec.data.length === 0) return null;
  const heading = { title: spec.title, subtitle: isFilledText(spec.subtitle) ? spec.subtitle : null };
  switch (spec.type) {
    case "line":
    case "bar":
      return axisChart(spec.type, heading, spec, spec.data);
    case "pie":
    case "donut":
      return sliceChart(spec.type, heading, spec.data);
    default:
      return null;
  }
}

function axisChart(
  type: AxisChart["type"],
  heading: Heading,
  { x_axis: x, y_axis: y, series }: Record<string, unknown>,
  data: unknown[],
): AxisChart | null {
  if (!isRecord(x) || !isFilledText(x.key)) return null;
  // A missing or `null` y axis is fine and stays `null` in the result; any other value that is no
  // record refuses the chart.
  if (y !== undefined && y !== null && !isRecord(y)) return null;
  if (!Array.isArray(series) || series.length === 0) return null;
  const lines: AxisChart["series"] = [];
  for (const line of series) {
    // One unusable series refuses the chart, so no line goes missing unnoticed. An unknown colour
    // only becomes `null`.
    if (!isRecord(line) || !isFilledText(line.key) || !isFilledText(line.name)) return null;
    lines.push({ key: line.key, name: line.name, color: oneOf(COLORS, line.color) });
  }
  // The rows of `data` are passed on unchecked, so whoever draws the chart must expect entries
  // that are no records.
  return {
    type,
    ...heading,
    x_axis: { key: x.key, label: textOrNull(x.label), format: oneOf(X_FORMATS, x.format) },
    y_axis: y
      ? { label: textOrNull(y.label), format: oneOf(Y_FORMATS, y.format), currency: textOrNull(y.currency) }
      : null,
    series: lines,
    data,
  };
}

function sliceChart(type: SliceChart["type"], heading: Heading, data: unknown[]): SliceChart | null {
  const slices: SliceChart["data"] = [];
  for (const slice of data) {
    // Unlike the rows of an axis chart, every slice is checked here: one without a name or a
    // usable amount refuses the whole chart.
    if (!isRecord(slice) || !isFilledText(slice.name) || !isAmount(slice.value)) return null;
    const color = oneOf(COLORS, slice.color);
    // The colour is left out altogether when it isn't one of the known names, rather than set to
    // `null`.
    slices.push({ name: slice.name, value: slice.value, ...(color && { color }) });
  }
  return { type, ...heading, data: slices };
}

export function parseHtmlArtifactResult(result: unknown): { summary: string; artifact: HtmlArtifact } | null {
  if (!isRecord(result) || result.success !== true || !isRecord(result.data)) return null;
  const { html_artifact: given, summary } = result.data;
  if (!isRecord(given) || !isFilledText(given.title) || !isFilledText(given.html)) return null;
  if (given.html.length > LONGEST_HTML) return null;
  // The summary may be missing and is then empty. Without a usable `byte_size` the length of the
  // HTML stands in, which is lower than the byte count once the text goes beyond ASCII.
  return {
    summary: textOrNull(summary) ?? "",
    artifact: {
      title: given.title,
      html: given.html,
      byteSize: isAmount(given.byte_size) ? given.byte_size : given.html.length,
    },
  };
}

/**
 * Zero counts as an amount; negative numbers, NaN and the infinities don't.
 */
function isAmount(value: unknown): value is number {
  return typeof value === "number" && Number.isFinite(value) && value >= 0;
}

function oneOf(allowed: string[], value: unknown): string | null {
  return typeof value === "string" && allowed.includes(value) ? value : null;
}
