/*
 * Draws an amount and its total as two squares that share their bottom left corner, with both
 * figures passed through `useAnimatedValue`. `side` sets the small square's width and also the
 * height of the line under the value's caption, so that line meets the square's top edge. The
 * square has width 0 until `useEntered` reports true, and the CSS transition then widens it.
 */
import type { ReactNode } from "react";
import { formatCurrencyAmount } from "../../values/currency-amount";
import { useAnimatedValue } from "../../display/useAnimatedValue";
import { clamp } from "../../charts/figures";
import { useEntered } from "../../charts/useEntered";

interface ValueOfTotalGraphicProps {
  /**
   * Sets the side of the square, not its area: 250 of 1000 gives 25%, 20 of 1000 is raised to 8%,
   * and 900 of 1000 is held at 60%. A 0 also dims the square.
   */
  value: number;
  /**
   * At 0 the share counts as 0, which avoids a division by zero.
   */
  total?: number;
  currencySymbol: string;
  /** Names the value. */
  leftLabel: ReactNode;
  /** Names the total. */
  totalLabel?: ReactNode;
}

/** An amount as a small square inside the square of its total. */
export function ValueOfTotalGraphic({
  value,
  total = 0,
  currencySymbol,
  leftLabel,
  totalLabel,
}: ValueOfTotalGraphicProps) {
  const hasEntered = useEntered();
  const countedTotal = useAnimatedValue(total, 800);
  const countedValue = useAnimatedValue(value || 0, 1200);
  // Neither so small that it vanishes, nor so large that it covers the total's figure.
  const side = `${clamp(total ? (value || 0) / total : 0, 0.08, 0.6) * 100}%`;
  const figure = "tw:truncate tw:text-lg tw:font-semibold tw:tabular-nums tw:@md:text-2xl";
  return (
    <div className="tw:@container tw:flex tw:w-full tw:max-w-126.25">
      <div className="tw:relative tw:min-w-0 tw:grow">
        <div
          style={{ bottom: side }}
          className="tw:absolute tw:inset-x-0 tw:border-b tw:border-accent-line tw:pr-3 tw:pb-1"
        >
          <div className={figure}>{formatCurrencyAmount(countedValue, currencySymbol)}</div>
          <div className="tw:text-sm tw:text-ink-soft">{leftLabel}</div>
        </div>
      </div>
      <div className="tw:relative tw:aspect-square tw:w-[52%] tw:shrink-0 tw:overflow-hidden tw:rounded-card tw:bg-accent-soft tw:p-3 tw:text-right">
        <div className={figure}>{formatCurrencyAmount(countedTotal, currencySymbol)}</div>
        <div className="tw:text-sm tw:text-ink-soft">{totalLabel}</div>
        <span
          style={{ width: hasEntered ? side : 0, opacity: value ? 1 : 0.3 }}
          className="tw:absolute tw:bottom-0 tw:left-0 tw:aspect-square tw:rounded-tr-control tw:bg-accent tw:transition-[width] tw:duration-700 tw:ease-calm"
        />
      </div>
    </div>
  );
}
