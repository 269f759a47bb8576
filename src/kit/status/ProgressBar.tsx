import { cn } from "../cn";

const tones = {
  peach: "tw:bg-accent",
  violet: "tw:bg-chart-5",
  success: "tw:bg-positive",
  warning: "tw:bg-chart-2",
  danger: "tw:bg-danger",
};

export interface ProgressBarProps {
  /** Per cent. */
  value: number;
  /** The least that a value above 0 fills, in per cent. */
  minVisibleValue?: number;
  size?: "default" | "thin";
  tone?: keyof typeof tones;
  /** Pulses, for work that is still going on. */
  animated?: boolean;
  /** Off for a share of a total, where 0 shows nothing; work that hasn't begun shows a dot. */
  hasDotAtZero?: boolean;
  ariaLabel?: string;
  className?: string;
}

export function ProgressBar({
  value,
  minVisibleValue = 0,
  size = "default",
  tone = "peach",
  animated = false,
  hasDotAtZero = true,
  ariaLabel,
  className,
}: ProgressBarProps) {
  const percent = Math.min(Math.max(value || 0, 0), 100);
  const width = percent === 0 ? 0 : Math.min(Math.max(percent, minVisibleValue), 100);
  return (
    <span
      className={cn("tw:relative tw:block tw:w-full tw:rounded-full tw:bg-sunken tw:forced-colors:border", className)}
    >
      <progress className="tw:sr-only" value={percent} max={100} aria-label={ariaLabel} />
      {/* Its least width makes the fill a dot at 0. */}
      <span
        style={{ width: `${width}%` }}
        className={cn(
          "tw:block tw:rounded-full tw:forced-color-adjust-none tw:transition-[width] tw:duration-500 tw:ease-out",
          size === "thin" ? "tw:h-1 tw:min-w-1" : "tw:h-2 tw:min-w-2",
          tones[tone],
          percent === 0 && !hasDotAtZero && "tw:invisible",
          animated && "tw:animate-pulse",
        )}
      />
    </span>
  );
}
