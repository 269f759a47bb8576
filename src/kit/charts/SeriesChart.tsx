/*
 * Turns rows of any shape into the plain series, labels and tooltips that the lazily loaded `Plot`
 * draws. Each series names a field of the row; its values are parsed, its kind and colour are
 * filled in, and the result also feeds the legend and the default tooltip. The plot waits until
 * the container has a measured width. With no rows, an empty state takes the place of the whole
 * chart.
 */
import { Suspense, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { lazyPart } from "../lazy-part";
import { comma } from "../values/sentences";
import { cn } from "../cn";
import { EmptyState } from "../status/EmptyState";
import { Skeleton } from "../status/Skeleton";
import { useElementWidth } from "../browser/useElementWidth";
import { seriesColor } from "./chart-colors";
import { ChartLegend } from "./ChartLegend";
import { formatFigure, formatShortFigure } from "./figures";
import type { PlotSeries, SeriesKind } from "./value-axis";
import { SeriesTooltipContent } from "./SeriesTooltipContent";

/**
 * Created once at module level: a lazy component made during render would be a new type each time
 * and would remount the plot.
 */
const Plot = lazyPart(async () => (await import("./Plot")).Plot);
const drawingToCome = (
  <div aria-busy className="tw:h-full">
    <Skeleton className="tw:h-full" />
  </div>
);

export interface ChartSeries<Row> {
  /** The field of each row that holds this series' value. */
  key: keyof Row & string;
  /**
   * Without a name, the legend shows the key, while the tooltip line has just its dot and value.
   */
  name?: string;
  kind?: SeriesKind;
  color?: string;
  /** The colour of one row's bar. */
  colorOf?: (row: Row) => string | undefined;
  isDashed?: boolean;
}

export interface SeriesChartProps<Row> {
  data: readonly Row[];
  xKey: keyof Row & string;
  series: readonly ChartSeries<Row>[];
  /** Of the series that name none. */
  kind?: SeriesKind;
  isStacked?: boolean;
  height?: number;
  /** The widest that a bar gets, in pixels. */
  barSize?: number;
  xAxisLabel?: string;
  yAxisLabel?: string;
  /** 0 labels every category; otherwise the first, the last and as many as fit. */
  xAxisInterval?: "preserveStartEnd" | 0;
  yAxisWidth?: number;
  formatLabel?: (category: string) => string;
  /**
   * Used for tooltip values and, unless `formatTick` is given, for the ticks as well. Without it,
   * tooltips show full figures and ticks short ones.
   */
  formatValue?: (value: number) => string;
  /** For the value axis; `formatValue` when there is one, else short figures. */
  formatTick?: (value: number) => string;
  renderTooltip?: (row: Row) => ReactNode;
  /**
   * Replaces the name that is otherwise joined from the axis labels and series names.
   */
  ariaLabel?: string;
  className?: string;
}

/** A number, or a number as text; anything else is a gap. */
export function chartValue(value: unknown): number | null {
  // Blank text is left as text and so becomes a gap; `Number("")` would make it 0. "35" gives 35,
  // while "abc" becomes NaN and fails the finite check.
  const number = typeof value === "string" && value.trim() ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : null;
}

/** Lines, areas and bars over shared categories. The drawing loads when the first chart is shown. */
export function SeriesChart<Row>({
  data,
  xKey,
  series,
  kind = "line",
  isStacked = false,
  height = 260,
  barSize = 28,
  xAxisLabel,
  yAxisLabel,
  xAxisInterval,
  yAxisWidth,
  formatLabel = String,
  formatValue,
  formatTick = formatValue ?? formatShortFigure,
  renderTooltip,
  ariaLabel,
  className,
}: SeriesChartProps<Row>) {
  const { t } = useTranslation();
  const [measure, width] = useElementWidth();
  // This return has to stay below the hooks, which must run in the same order on each render.
  if (data.length === 0) {
    return (
      <div style={{ minHeight: height }} className={cn("tw:grid tw:place-items-center", className)}>
        <EmptyState iconName="statistics" description={t("noData")} className="tw:py-0" />
      </div>
    );
  }

  const labels = data.map((row) => formatLabel(String(row[xKey] ?? "")));
  // `colorOf` is taken out because it needs the row; the plot gets its results as `colors`, one
  // per row. A default colour depends on the series' position, so reordering the series recolours
  // them.
  const plotted = series.map(({ colorOf, ...one }, index): PlotSeries => ({
    ...one,
    kind: one.kind ?? kind,
    color: one.color ?? seriesColor(index),
    colors: colorOf && data.map(colorOf),
    values: data.map((row) => chartValue(row[one.key])),
  }));
  // `index` must be that of an existing row. A custom tooltip that returns null or undefined falls
  // back to the standard one.
  const tooltipAt = (index: number) =>
    renderTooltip?.(data[index]!) ?? (
      <SeriesTooltipContent
        active
        label={labels[index]}
        formatY={formatValue ?? formatFigure}
        payload={plotted.map(({ key, name, color, colors, values }) => ({
          dataKey: key,
          name,
          color: colors?.[index] ?? color,
          value: values[index],
        }))}
      />
    );
  // Missing labels and names are dropped before joining, so series "Online" and "Door" without
  // axis labels give "Online, Door". If nothing is left, the general chart name is used.
  const ownName = [yAxisLabel, ...series.map(({ name }) => name), xAxisLabel].filter(Boolean).join(comma());

  // The measured div is rendered even while the width is 0, since without it there would be
  // nothing to measure. Its fixed height keeps the page from jumping when the plot arrives.
  return (
    <div className={cn("tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:gap-2", className)}>
      {yAxisLabel && <div className="tw:text-xs tw:text-ink-soft">{yAxisLabel}</div>}
      <div ref={measure} style={{ height }} className="tw:relative">
        <Suspense fallback={drawingToCome}>
          {width > 0 && (
            <Plot
              name={ariaLabel ?? (ownName || t("chart.name"))}
              showsEveryLabel={xAxisInterval === 0}
              series={plotted}
              {...{ labels, width, height, isStacked, barSize, yAxisWidth, formatTick, tooltipAt }}
            />
          )}
        </Suspense>
      </div>
      {xAxisLabel && <div className="tw:text-center tw:text-xs tw:text-ink-soft">{xAxisLabel}</div>}
      {series.length > 1 && (
        <ChartLegend
          entries={plotted.map(({ key, name = key, color }) => ({ label: name, color }))}
          className="tw:justify-center"
        />
      )}
    </div>
  );
}
