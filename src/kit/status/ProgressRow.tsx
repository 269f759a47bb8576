/*
 * Puts a label, an optional count and a percentage on one line, with a bar of the same share
 * below. The label also names the bar for screen readers.
 */
import type { ReactNode } from "react";
import { formatPercent } from "../charts/figures";
import { ProgressBar, type ProgressBarProps } from "./ProgressBar";

/**
 * Left out, this reaches the bar as undefined, so the bar's own default of true applies.
 */
interface ProgressRowProps extends Pick<ProgressBarProps, "hasDotAtZero"> {
  label: string;
  /**
   * NaN is written as 0 and also drawn as 0. The bar limits its fill to 0 to 100, but the number
   * goes to the formatter without that limit.
   */
  percent: number;
  count?: ReactNode;
}

/** A named share in a list of shares. */
export function ProgressRow({ label, percent, count, hasDotAtZero }: ProgressRowProps) {
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5">
      <div className="tw:flex tw:items-baseline tw:gap-2 tw:text-sm">
        <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">{label}</span>
        <span className="tw:font-medium tw:tabular-nums">{count}</span>
        <span className="tw:min-w-9 tw:text-right tw:text-ink-faint tw:tabular-nums">
          {formatPercent(percent || 0)}
        </span>
      </div>
      <ProgressBar value={percent} ariaLabel={label} hasDotAtZero={hasDotAtZero} />
    </div>
  );
}
