/*
 * Shows a stage's name after a small square in its colour, and can tint the whole badge too. A
 * long name is cut off within the badge's width.
 */
import { withOpacity } from "../display/avatar";
import { cn } from "../cn";
import { StatusDot, statusColors } from "./StatusDot";

interface StageBadgeProps {
  name: string;
  /**
   * Null, missing or empty gives the inert colour, in the tint as in the dot, so the two agree.
   */
  color?: string | null;
  /** "primary" tints the whole badge; otherwise only its mark has the stage's colour. */
  emphasis?: "primary" | "secondary";
  size?: "sm" | "md";
  className?: string;
  labelClassName?: string;
}

export function StageBadge({ name, color, emphasis, size = "md", className, labelClassName }: StageBadgeProps) {
  // Leaving `emphasis` out looks the same as "secondary".
  const isTinted = emphasis === "primary";
  return (
    <span
      style={isTinted ? { background: withOpacity(color || statusColors.inert, 14) } : undefined}
      className={cn(
        "tw:inline-flex tw:max-w-full tw:items-center tw:gap-1.5 tw:rounded-tag tw:align-middle",
        size === "sm" ? "tw:min-h-5 tw:text-xs" : "tw:min-h-6 tw:text-sm",
        isTinted ? "tw:px-2 tw:font-medium tw:text-ink" : "tw:text-ink-soft",
        className,
      )}
    >
      <StatusDot color={color} shape="square" size="sm" />
      <span className={cn("tw:truncate", labelClassName)}>{name}</span>
    </span>
  );
}
