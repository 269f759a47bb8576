/*
 * Draws each share twice from the same item: as an upright bar and as a legend entry. The row of
 * bars is hidden from assistive technology, so the legend has to carry the meaning alone. Without
 * items both rows collapse and an empty state stands in their place.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { EmptyState } from "../status/EmptyState";
import { SectionTitle } from "../layout/SectionTitle";
import { useWidthBelow } from "../browser/useElementWidth";
import { seriesColor } from "./chart-colors";
import { ChartLegendItem } from "./ChartLegendItem";
import { VerticalPercentBar, type BarSize } from "./percent-bars";

interface BarGraphItem {
  /**
   * The figure in the legend; it doesn't affect the bar.
   */
  value: number;
  /** Its share as text. */
  valueLabel: string;
  /**
   * Must make sense without `barLabel`, which is shown only in the hidden row of bars.
   */
  legendLabel: string;
  /** Short, under the bar. */
  barLabel?: string;
  /**
   * Drives the bar alone. Nothing here compares it with `valueLabel`, so the caller keeps the two
   * in step.
   */
  percent: number;
  gradient?: string;
  /** The bar's width in a narrow graph. */
  barSizeCompact?: BarSize;
}

/** A few shares side by side, with their figures in a legend. */
export function BarGraph({ title, items }: { title?: ReactNode; items: readonly BarGraphItem[] }) {
  const { t } = useTranslation();
  const [measure, isNarrow] = useWidthBelow(480);
  // Settled once, so that a bar and its legend entry get the same fill. The fallback goes by
  // position: a second item without a gradient gets `seriesColor(1)`, even if the first brought
  // its own.
  const bars = items.map((item, index) => ({ ...item, gradient: item.gradient ?? seriesColor(index) }));
  return (
    <div ref={measure} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      {title && <SectionTitle level={3} title={title} />}
      {bars.length === 0 && <EmptyState iconName="statistics" description={t("noData")} />}
      <div aria-hidden="true" className="tw:flex tw:gap-2 tw:empty:hidden">
        {bars.map(({ percent, gradient, barLabel, barSizeCompact }, index) => (
          <div key={index} className="tw:flex tw:min-w-0 tw:flex-1 tw:flex-col tw:items-center tw:gap-1.5">
            <VerticalPercentBar percent={percent} gradient={gradient} size={isNarrow ? barSizeCompact : undefined} />
            <span className="tw:max-w-full tw:truncate tw:text-xs tw:text-ink-faint">{barLabel}</span>
          </div>
        ))}
      </div>
      <ul className="tw:grid tw:grid-cols-[repeat(auto-fit,minmax(140px,1fr))] tw:gap-3 tw:empty:hidden">
        {bars.map(({ gradient, value, valueLabel, legendLabel }, index) => (
          <li key={index}>
            <ChartLegendItem color={gradient} value={value} percent={valueLabel} label={legendLabel} />
          </li>
        ))}
      </ul>
    </div>
  );
}
