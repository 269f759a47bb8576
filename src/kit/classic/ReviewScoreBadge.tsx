/*
 * Puts a score in a coloured square beside up to two lines of text. The score is written with
 * exactly one decimal in the given locale, so in English 8 becomes "8.0" and 8.46 becomes "8.5".
 * The text block is left out when both labels are empty.
 */
import { cn } from "../cn";
import { interfaceLocale } from "../values/currency-amount";

const sizes = { sm: "tw:size-7 tw:text-xs", md: "tw:size-9 tw:text-base", lg: "tw:size-11 tw:text-lg" };

interface ReviewScoreBadgeProps {
  score: number;
  label?: string;
  reviewsLabel?: string;
  /**
   * Has to describe the whole badge, because `role="img"` hides the visible score and labels from
   * screen readers.
   */
  ariaLabel: string;
  locale?: string;
  /**
   * `end` reverses the row, so the square follows the text.
   */
  align?: "start" | "end";
  size?: keyof typeof sizes;
  className?: string;
}

export function ReviewScoreBadge({
  score,
  label,
  reviewsLabel,
  ariaLabel,
  locale = interfaceLocale(),
  align = "start",
  size = "md",
  className,
}: ReviewScoreBadgeProps) {
  return (
    <span
      role="img"
      aria-label={ariaLabel}
      className={cn(
        "tw:inline-flex tw:items-center tw:gap-2",
        align === "end" && "tw:flex-row-reverse tw:text-right",
        className,
      )}
    >
      <span
        aria-hidden="true"
        className={cn(
          "tw:grid tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-accent tw:font-semibold tw:text-on-accent",
          sizes[size],
        )}
      >
        {score.toLocaleString(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}
      </span>
      {(label || reviewsLabel) && (
        <span className="tw:flex tw:min-w-0 tw:flex-col">
          <span className="tw:text-sm tw:font-semibold">{label}</span>
          <span className="tw:text-xs tw:text-ink-soft">{reviewsLabel}</span>
        </span>
      )}
    </span>
  );
}
