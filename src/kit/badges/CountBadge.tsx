/*
 * Draws a number in a small rounded badge and caps what it shows. Zero is drawn like any other
 * count, so a caller who wants no badge then must leave it out.
 */
import { cn } from "../cn";

const tones = {
  neutral: "tw:bg-sunken tw:text-ink-soft",
  accent: "tw:bg-accent tw:text-on-accent",
  warning: "tw:bg-caution-soft tw:text-caution",
  danger: "tw:bg-danger tw:text-white",
};

interface CountBadgeProps {
  /**
   * With the default `max`, 99 shows as 99 and 100 as "99+".
   */
  count: number;
  /** Larger counts show as this and a plus. */
  max?: number;
  tone?: keyof typeof tones;
  size?: "sm" | "md";
  className?: string;
}

export function CountBadge({ count, max = 99, tone = "neutral", size = "md", className }: CountBadgeProps) {
  return (
    <span
      className={cn(
        "tw:inline-grid tw:shrink-0 tw:place-items-center tw:rounded-full tw:font-semibold tw:tabular-nums",
        size === "sm"
          ? "tw:h-4 tw:min-w-4 tw:px-1 tw:text-[10px] tw:leading-none"
          : "tw:h-5 tw:min-w-5 tw:px-1.5 tw:text-2xs",
        tones[tone],
        className,
      )}
    >
      {count > max ? `${max}+` : count}
    </span>
  );
}
