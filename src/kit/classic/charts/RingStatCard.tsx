/*
 * Lays out a progress ring next to a figure and its title, and shrinks the text and the ring's
 * stroke when the card is narrow. `useWidthBelow` supplies both the ref for the outer element and
 * the flag that picks the sizes.
 */
import type { ReactNode } from "react";
import { CircularProgress, type ColorPair } from "../../status/CircularProgress";
import { cn } from "../../cn";
import { useWidthBelow } from "../../browser/useElementWidth";

interface RingStatCardProps {
  percentage: number;
  gradient?: ColorPair;
  /**
   * Names the ring for screen readers too, but only when it is a plain string.
   */
  title: ReactNode;
  value?: ReactNode;
  /**
   * Replaces `value` unless it is null or undefined, so a 0 wins as well.
   */
  customValue?: ReactNode;
  isColumnOnMobile?: boolean;
}

/** A share as a ring, beside its figure and name. */
export function RingStatCard({
  percentage,
  gradient,
  title,
  value,
  customValue,
  isColumnOnMobile = false,
}: RingStatCardProps) {
  // Goes by the card's own width, whereas `isColumnOnMobile` goes by the viewport's.
  const [measure, isSmall] = useWidthBelow(250);
  return (
    <div
      ref={measure}
      className={cn(
        "tw:flex tw:w-full tw:min-w-0 tw:items-center tw:gap-4",
        isColumnOnMobile && "tw:max-sm:flex-col tw:max-sm:gap-2 tw:max-sm:text-center",
      )}
    >
      <CircularProgress
        value={percentage}
        gradient={gradient}
        strokeWidth={isSmall ? 4 : 6}
        ariaLabel={typeof title === "string" ? title : undefined}
      />
      <div className="tw:max-w-full tw:min-w-0">
        <div className={cn("tw:truncate tw:font-semibold tw:tabular-nums", isSmall ? "tw:text-xl" : "tw:text-2xl")}>
          {customValue ?? value}
        </div>
        <div className={cn("tw:text-ink-soft", isSmall ? "tw:text-xs" : "tw:text-sm")}>{title}</div>
      </div>
    </div>
  );
}
