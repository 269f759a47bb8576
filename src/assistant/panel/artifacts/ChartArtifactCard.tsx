/*
 * Shows a chart as a card in the log and, once pressed, larger in a dialog with its figures as a
 * table. ChartView draws both sizes and picks a donut or a series chart by the shape of the data.
 * The table is built from the same chart record but reads it on its own, so it lists values as
 * they came and not as they were prepared for drawing. The card's open state is the only state
 * held here.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import { chartValue, SeriesChart } from "@/kit/charts/SeriesChart";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import type { EntryOf } from "../../conversation/log-entry";
import type { ChartArtifact } from "../../protocol/run-records";
import { ArtifactCard } from "./ArtifactCard";
import { formatX, formatY, isAxisChart, rowsOf, sharesOf } from "./chart-values";

const CARD_HEIGHT = 200;
/**
 * ChartView also tells card from dialog by this: any lower height gets the smaller limit on
 * labels.
 */
const MODAL_HEIGHT = 420;

/**
 * "accent", for instance, becomes "var(--tw-color-accent)". A missing or empty name gives
 * undefined, which passes on no colour.
 */
const colorOf = (name?: string | null) => (name ? `var(--tw-color-${name})` : undefined);

export function ChartArtifactCard({ entry: { chart, summary } }: { entry: EntryOf<"chart_artifact"> }) {
  const { t } = useTranslation("agent", { keyPrefix: "chartArtifact" });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <ArtifactCard
        {...{ summary, title: chart.title, subtitle: chart.subtitle }}
        label={t("inline.expandAriaLabel")}
        hint={t("inline.clickToExpand")}
        isWhollyPressable
        onExpand={() => setOpen(true)}
      >
        <ChartView chart={chart} height={CARD_HEIGHT} />
      </ArtifactCard>
      <BaseModal isOpen={isOpen} destroyOnClose size="xl" title={chart.title} onClose={() => setOpen(false)}>
        <div className="tw:flex tw:flex-col tw:gap-3">
          {chart.subtitle && <p className="tw:text-ink-soft">{chart.subtitle}</p>}
          {summary && <p>{summary}</p>}
          <ChartView chart={chart} height={MODAL_HEIGHT} />
          <DisclosurePanel title={t("modal.showDataTable")}>
            <ChartDataTable chart={chart} />
          </DisclosurePanel>
        </div>
      </BaseModal>
    </>
  );
}

function ChartView({ chart, height }: { chart: ChartArtifact; height: number }) {
  if (!isAxisChart(chart)) {
    const slices = chart.data.map(({ name, value, color }) => {
      // The same colour at both ends makes the gradient a flat fill.
      const fill = colorOf(color);
      return { label: name, value, gradient: fill ? { from: fill, to: fill } : undefined };
    });
    return <DonutPieChart data={slices} hintLabel={() => ""} showPercentage />;
  }
  const { type, title, x_axis, y_axis, series } = chart;
  // A lone series gets 0 where it has no value, while one of several gets null, which stays
  // distinct from a real zero.
  const gap = series.length === 1 ? 0 : null;
  // Each series is stored under its position and not its key. A series whose key is "x" therefore
  // can't overwrite the label, and two series with the same key still get a column each. With
  // x_axis.key "day" and one series "x", the row { day: "Mon", x: 5 } becomes { 0: 5, x: "Mon" }
  // if the axis has no format. The series passed below must use the same positions as keys.
  const data = rowsOf(chart).map((row): Record<string, unknown> => ({
    ...Object.fromEntries(series.map(({ key }, index) => [index, chartValue(row[key]) ?? gap])),
    x: formatX(chart, row[x_axis.key]),
  }));
  // Up to 12 points in the card and 24 in the dialog the interval is set to 0; above that the
  // choice is left to SeriesChart.
  const mostLabels = height < MODAL_HEIGHT ? 12 : 24;
  return (
    <SeriesChart
      {...{ data, height }}
      xKey="x"
      kind={type}
      series={series.map(({ name, color }, index) => ({ key: String(index), name, color: colorOf(color) }))}
      ariaLabel={title}
      xAxisLabel={x_axis.label ?? undefined}
      yAxisLabel={y_axis?.label ?? undefined}
      xAxisInterval={data.length <= mostLabels ? 0 : undefined}
      formatValue={(value) => formatY(chart, value)}
    />
  );
}

function ChartDataTable({ chart }: { chart: ChartArtifact }) {
  const { t } = useTranslation("agent", { keyPrefix: "chartArtifact.modal.table" });
  const { number } = useFormat();
  // The first row is the header and the rest are the body, so both kinds of chart share the markup
  // below.
  function cells(): string[][] {
    if (!isAxisChart(chart)) {
      // One share for each slice, in the order of the data, which is why the index below is sure
      // to find one.
      const shares = sharesOf(chart);
      return [
        [t("category"), t("value"), t("share")],
        ...chart.data.map(({ name, value }, at) => [name, number(value), shares[at]!]),
      ];
    }
    // The rows are read anew here, so the zeros that ChartView fills into a lone series are not
    // taken from there.
    const { x_axis, series } = chart;
    return [
      [x_axis.label ?? x_axis.key, ...series.map(({ name }) => name)],
      ...rowsOf(chart).map((row) => [
        formatX(chart, row[x_axis.key]),
        ...series.map(({ key }) => formatY(chart, row[key])),
      ]),
    ];
  }
  // The default is there for the type alone, as cells() puts a header first in either case.
  const [header = [], ...rows] = cells();
  const cell = "tw:px-3 tw:py-1.5 tw:text-right tw:first:text-left";
  return (
    <div className="tw:max-h-75 tw:overflow-auto">
      <table aria-label={chart.title} className="tw:w-full tw:text-sm tw:tabular-nums">
        <thead className="tw:sticky tw:top-0 tw:bg-canvas tw:font-semibold">
          <tr>
            {header.map((text, index) => (
              <th key={index} className={cell}>
                {text}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((texts, row) => (
            <tr key={row} className="tw:border-t tw:border-line">
              {texts.map((text, index) => (
                <td key={index} className={cell}>
                  {text}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
