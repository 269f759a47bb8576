/*
 * Draws events as an ordered list, with a dot beside each title and a thin line running from dot
 * to dot. The line is no element of its own: an item draws its stretch in `before`, and the last
 * item hides its own. Items therefore have to be direct children of the list, or `last:` would end
 * the line in the wrong place.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";

interface TimelineProps {
  ariaLabel?: string;
  className?: string;
  children?: ReactNode;
  "data-walkthrough"?: string;
}

/**
 * `children` stays in `rest` and reaches the `ol` that way.
 */
export function Timeline({ ariaLabel, className, ...rest }: TimelineProps) {
  return <ol aria-label={ariaLabel} className={cn("tw:min-w-0", className)} {...rest} />;
}

const tones = {
  neutral: "tw:bg-line-strong tw:ring-sunken",
  accent: "tw:bg-accent tw:ring-accent-soft",
  success: "tw:bg-positive tw:ring-positive-soft",
  warning: "tw:bg-chart-2 tw:ring-caution-soft",
  danger: "tw:bg-danger tw:ring-danger-soft",
};

export type TimelineTone = keyof typeof tones;

interface TimelineItemProps {
  title: ReactNode;
  timestamp?: ReactNode;
  /** A line under the title, such as who did it. */
  meta?: ReactNode;
  tone?: TimelineTone;
  spacing?: "default" | "compact";
  children?: ReactNode;
}

/**
 * The 8px dot at 3px and the 1px line at 6.5px share one centre, 7px, so move them together. The
 * gap between items is padding because the line stops at the item's bottom edge and would not
 * cross a margin.
 */
export function TimelineItem({ title, timestamp, meta, tone = "neutral", spacing, children }: TimelineItemProps) {
  return (
    <li
      className={cn(
        "tw:relative tw:pl-6 tw:before:absolute tw:before:top-5 tw:before:bottom-0 tw:before:left-[6.5px] tw:before:w-px tw:before:bg-line tw:last:pb-0 tw:last:before:hidden",
        spacing === "compact" ? "tw:pb-3" : "tw:pb-5",
      )}
    >
      <span className={cn("tw:absolute tw:top-1.5 tw:left-[3px] tw:size-2 tw:rounded-full tw:ring-3", tones[tone])} />
      <div className="tw:flex tw:flex-wrap tw:items-baseline tw:justify-between tw:gap-x-3">
        <span className="tw:min-w-0 tw:font-medium tw:wrap-anywhere">{title}</span>
        {timestamp && <span className="tw:text-xs tw:text-ink-faint tw:tabular-nums">{timestamp}</span>}
      </div>
      {meta && <div className="tw:text-xs tw:text-ink-faint">{meta}</div>}
      {children && <div className="tw:mt-0.5 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{children}</div>}
    </li>
  );
}
