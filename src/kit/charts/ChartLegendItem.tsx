/*
 * Shows one legend entry with a figure, its share and a label. An amount given as text is split
 * into a number that can be animated and the characters around it, which are put back in front.
 * The mobile form shows only one of figure and share.
 */
import { cn } from "../cn";
import { formatCurrencyAmount } from "../values/currency-amount";
import { StatusDot } from "../badges/StatusDot";
import { useAnimatedValue } from "../display/useAnimatedValue";
import { formatFigure } from "./figures";

interface ChartLegendItemProps {
  color: string;
  /** A number, or an amount as text with a point before its decimals: "€1,234.56". */
  value: string | number;
  percent: string;
  label: string;
  mobile?: boolean;
  currencySymbol?: string;
  isPercentShowedFirst?: boolean;
  className?: string;
}

/** A legend's entry whose figure counts up. */
export function ChartLegendItem({
  color,
  value,
  percent,
  label,
  mobile = false,
  currencySymbol = "",
  isPercentShowedFirst = false,
  className,
}: ChartLegendItemProps) {
  // "€1,234.56" becomes 1234.56. Text without a readable number becomes 0.
  const amount = typeof value === "number" ? value : Number(value.replace(/[^\d.]/g, "")) || 0;
  // What is left besides digits, commas and points, so a symbol behind the amount moves to the
  // front: "5 €" is shown as "€ 5".
  const sign = typeof value === "number" ? "" : value.replace(/[\d,.]/g, "").trim();
  const counted = `${sign} ${formatFigure(useAnimatedValue(amount), 0)}`.trim();
  // The digits were taken without their minus, so it is restored here for text; a negative number
  // still has its own.
  const exact = formatCurrencyAmount(/[-−]/.test(sign) ? -amount : amount, currencySymbol);
  return (
    <div className={cn("tw:min-w-0", className)}>
      <div className="tw:flex tw:flex-wrap tw:items-baseline tw:gap-x-2 tw:whitespace-nowrap tw:tabular-nums">
        <StatusDot color={color} shape="square" size="lg" className="tw:self-center" />
        <span className={cn("tw:font-semibold", mobile ? "tw:text-lg" : "tw:text-xl")}>
          {isPercentShowedFirst ? percent : counted}
        </span>
        {!mobile && (
          <span className="tw:text-sm tw:text-ink-faint">{isPercentShowedFirst ? exact : `(${percent})`}</span>
        )}
      </div>
      <div className="tw:pl-6 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{label}</div>
    </div>
  );
}
