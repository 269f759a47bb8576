import type { ReactNode } from "react";

interface ChartTooltipProps {
  active?: boolean;
  primaryLabel?: ReactNode;
  secondaryLabel?: ReactNode;
}

/** The box that tells the figures of the part of a chart that is pointed at. */
export function ChartTooltip({ active = true, primaryLabel, secondaryLabel }: ChartTooltipProps) {
  if (!active) return null;
  return (
    <div className="tw:flex tw:w-max tw:max-w-60 tw:flex-col tw:gap-1 tw:rounded-control tw:bg-surface tw:px-3 tw:py-2 tw:text-xs tw:wrap-anywhere tw:shadow-floating">
      {primaryLabel != null && <div className="tw:font-semibold tw:text-ink">{primaryLabel}</div>}
      {secondaryLabel != null && <div className="tw:text-ink-soft">{secondaryLabel}</div>}
    </div>
  );
}
