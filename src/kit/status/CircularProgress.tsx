/*
 * Draws a percentage as a ring with a figure or label in its centre. The value runs through an
 * animation first, and both the ring and the written figure follow the animated number, so they
 * move together. The hidden progress element gets the final value at once, so assistive technology
 * doesn't follow the steps in between.
 */
import { useId, type ReactNode } from "react";
import { formatPercent } from "../charts/figures";
import { cn } from "../cn";
import { useAnimatedValue } from "../display/useAnimatedValue";

export interface ColorPair {
  from: string;
  to: string;
}

interface CircularProgressProps {
  /** Per cent. */
  value: number;
  size?: number;
  strokeWidth?: number;
  gradient?: ColorPair;
  color?: string;
  /**
   * Colour of the full circle that lies beneath the filled part.
   */
  trackColor?: string;
  /** Replaces the percentage in the centre. */
  label?: ReactNode;
  /**
   * Asks for the small text at sizes of 56 and up; below 56 the text is small anyway.
   */
  isSmall?: boolean;
  ariaLabel?: string;
  className?: string;
}

export function CircularProgress({
  value,
  size = 72,
  strokeWidth = 6,
  gradient,
  color = "var(--tw-color-accent)",
  trackColor = "var(--tw-color-sunken)",
  label,
  isSmall = false,
  ariaLabel,
  className,
}: CircularProgressProps) {
  const shown = useAnimatedValue(value, 1500);
  // The id must be unique on the page, or one ring would take another's gradient. Characters other
  // than letters, digits and underscores are stripped so that it can stand inside url(#…).
  const gradientId = `gradient-${useId().replaceAll(/\W/g, "")}`;
  const centre = size / 2;
  // A stroke is centred on its path, so half its width lies outside the radius. With size 72 and
  // stroke 6 the radius is 33, and the outer edge ends exactly at 36.
  const radius = (size - strokeWidth) / 2;
  // One dash as long as the whole circumference, shifted back by the unfilled share, makes the
  // arc. At radius 33 the length is about 207; at 25 per cent the offset is about 155, which
  // leaves a quarter visible.
  const length = 2 * Math.PI * radius;
  const ring = { cx: centre, cy: centre, r: radius, fill: "none", strokeWidth };
  return (
    <div
      className={cn("tw:relative tw:grid tw:shrink-0 tw:place-items-center", className)}
      style={{ width: size, height: size }}
    >
      <progress className="tw:sr-only" value={value} max={100} aria-label={ariaLabel} />
      <svg width={size} height={size} aria-hidden="true" className="tw:absolute tw:inset-0 tw:-rotate-90">
        {gradient && (
          <linearGradient id={gradientId}>
            <stop stopColor={gradient.from} />
            <stop offset="1" stopColor={gradient.to} />
          </linearGradient>
        )}
        <circle {...ring} stroke={trackColor} />
        {Math.round(shown) === 0 ? (
          <circle cx={centre + radius} cy={centre} r={strokeWidth / 2} fill={gradient?.from ?? color} />
        ) : (
          <circle
            {...ring}
            stroke={gradient ? `url(#${gradientId})` : color}
            strokeLinecap="round"
            strokeDasharray={length}
            strokeDashoffset={length - (shown / 100) * length}
          />
        )}
      </svg>
      <span
        aria-hidden={label === undefined}
        className={cn(
          "tw:relative tw:font-semibold tw:tabular-nums",
          isSmall || size < 56 ? "tw:text-xs" : "tw:text-base",
          // "100 %" has a blank in many languages.
          size < 56 && label === undefined && value >= 100 && "tw:text-[10px] tw:tracking-tighter",
        )}
      >
        {label ?? formatPercent(shown)}
      </span>
    </div>
  );
}
