/*
 * Shows two amounts and their total as captions above a stacked bar. `part` builds a caption and
 * `width` sizes a segment; both sides use the same two fills, which is how a swatch matches its
 * segment. Segments are sized by `percent` and captions by `value`, so the caller has to keep the
 * two in agreement.
 */
import { formatCurrencyAmount } from "../../values/currency-amount";
import { StatusDot } from "../../badges/StatusDot";
import { clamp } from "../../charts/figures";

const SOLID = "var(--tw-color-chart-1)";
const HATCHED = `repeating-linear-gradient(135deg, ${SOLID} 0 2px, var(--tw-color-accent-line) 2px 5px)`;

interface AmountBarItem {
  percent: number;
  value: number;
  valueLabel?: string;
  legendLabel: string;
}

interface StackedAmountBarProps {
  /**
   * The position decides the role. Of the total, only `value` and `legendLabel` are read.
   */
  items: readonly [first: AmountBarItem, second: AmountBarItem, total: AmountBarItem];
  currency?: string;
}

/** Two amounts as parts of a total. Swatches tie the labels to the parts, so they can wrap instead of colliding. */
export function StackedAmountBar({ items: [first, second, total], currency = "$" }: StackedAmountBarProps) {
  // When empty, the second caption and segment are left out and the first segment becomes a fixed
  // stub of 8 pixels.
  const isEmpty = total.value === 0 || (first.value === 0 && second.value === 0);
  const part = ({ value, valueLabel, legendLabel }: AmountBarItem, fill: string) => (
    <div>
      <div className="tw:text-xl tw:font-semibold">{valueLabel}</div>
      <div className="tw:font-medium">{formatCurrencyAmount(value, currency)}</div>
      <div className="tw:flex tw:items-center tw:gap-1.5 tw:text-sm tw:text-ink-soft">
        <StatusDot color={fill} shape="square" />
        {legendLabel}
      </div>
    </div>
  );
  // `percent || 0` turns the NaN of a 0 / 0 into 0 before clamping; 130 is drawn as 100%.
  const width = ({ percent }: AmountBarItem) => `${clamp(percent || 0, 0, 100)}%`;
  return (
    <div className="tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:gap-3 tw:tabular-nums">
      <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-x-6 tw:gap-y-3">
        {part(first, SOLID)}
        {!isEmpty && part(second, HATCHED)}
        <div className="tw:ml-auto tw:text-right">
          <div className="tw:font-medium">{formatCurrencyAmount(total.value, currency)}</div>
          <div className="tw:text-sm tw:text-ink-soft">{total.legendLabel}</div>
        </div>
      </div>
      <div aria-hidden="true" className="tw:flex tw:h-6 tw:overflow-hidden tw:rounded-tag tw:bg-sunken">
        <span style={{ width: isEmpty ? 8 : width(first), background: SOLID }} />
        {!isEmpty && <span style={{ width: width(second), background: HATCHED }} className="tw:min-w-2.5" />}
      </div>
    </div>
  );
}
