import { cn } from "../cn";

/** The colours of states, for dots and other marks. */
export const statusColors = {
  healthy: "var(--tw-color-chart-3)",
  active: "var(--tw-color-accent)",
  waiting: "var(--tw-color-chart-2)",
  attention: "var(--tw-color-danger)",
  inert: "var(--tw-color-ink-disabled)",
};

const sizes = { xs: "tw:size-1.5", sm: "tw:size-2", md: "tw:size-2.5", lg: "tw:size-4" };

interface StatusDotProps {
  /** Any colour or fill; states take theirs from `statusColors`. */
  color?: string | null;
  shape?: "circle" | "square";
  size?: keyof typeof sizes;
  /** Without it the dot is decoration. */
  ariaLabel?: string;
  className?: string;
}

export function StatusDot({ color, shape = "circle", size = "md", ariaLabel, className }: StatusDotProps) {
  return (
    <span
      {...(ariaLabel ? { role: "img", "aria-label": ariaLabel } : { "aria-hidden": true })}
      style={{ background: color || statusColors.inert }}
      className={cn(
        "tw:inline-block tw:shrink-0",
        shape === "circle" ? "tw:rounded-full" : "tw:rounded-[25%]",
        sizes[size],
        className,
      )}
    />
  );
}
