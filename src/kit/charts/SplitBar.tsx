/*
 * Draws weights as the coloured parts of one bar, with a legend that repeats the colours and adds
 * the amounts. Shares and colours are worked out once in `parts`, which both read.
 */
import { cn } from "../cn";
import { seriesColor } from "./chart-colors";
import { ChartLegend } from "./ChartLegend";
import { sum } from "./figures";

// Orange and yellow are kept for the warning.
const CALM_SERIES = [0, 2, 4, 6, 3, 7];

interface SplitSegment {
  /**
   * Serves as the React key, so it must be unique within the bar.
   */
  id: string;
  weight: number;
  label: string;
  amountLabel?: string;
  /** For what has a colour of its own everywhere. */
  color?: string;
  /** The segment is under its allowed minimum. */
  belowFloor?: boolean;
}

interface SplitBarProps {
  segments: readonly SplitSegment[];
  ariaLabel: string;
  className?: string;
}

/** How a whole, such as a budget, is shared out. */
export function SplitBar({ segments, ariaLabel, className }: SplitBarProps) {
  // Negative weights count as zero here and in the shares. Weights of 3, 1 and −2 total 4 and give
  // 75%, 25% and 0%.
  const total = sum(segments.map(({ weight }) => Math.max(weight, 0)));
  // Without any positive weight the parts are equal, which also avoids dividing by zero. A
  // segment's own colour wins over the warning colour; the calm colours repeat from the seventh
  // segment.
  const parts = segments.map((segment, index) => ({
    ...segment,
    share: total > 0 ? Math.max(segment.weight, 0) / total : 1 / segments.length,
    color: segment.color ?? seriesColor(segment.belowFloor ? 1 : CALM_SERIES[index % CALM_SERIES.length]!),
  }));
  return (
    <div className={cn("tw:flex tw:min-w-0 tw:flex-col tw:gap-2.5", className)}>
      <div role="img" aria-label={ariaLabel} className="tw:flex tw:h-3 tw:gap-0.5 tw:overflow-hidden tw:rounded-full">
        {parts.map(({ id, share, color }) => (
          <span
            key={id}
            data-testid={`split-segment-${id}`}
            style={{ width: `${share * 100}%`, background: color }}
            className="tw:transition-[width] tw:duration-300"
          />
        ))}
      </div>
      <ChartLegend
        entries={parts.map(({ label, color, amountLabel, belowFloor }) => ({
          label,
          color,
          figure: amountLabel && (
            <span className={cn(belowFloor && "tw:font-semibold tw:text-caution")}>{amountLabel}</span>
          ),
        }))}
      />
    </div>
  );
}
