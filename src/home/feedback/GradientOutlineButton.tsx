/*
 * Draws a button whose gradient background shows as a thin border, because one pixel of padding
 * separates it from the opaque inner span. `onClick` and `disabled` reach the button through
 * `rest`, and the hover tint applies only while it is enabled.
 */
import type { ReactNode } from "react";
import { cn } from "@/kit/cn";

interface Props {
  children: ReactNode;
  onClick: () => void;
  disabled?: boolean;
  className?: string;
  ariaLabel?: string;
}

export function GradientOutlineButton({ children, ariaLabel, className, ...rest }: Props) {
  return (
    <button
      type="button"
      aria-label={ariaLabel}
      className={cn(
        "tw:group tw:rounded-control tw:bg-linear-to-r tw:from-accent-line tw:to-info-line tw:p-px tw:text-sm tw:font-medium tw:disabled:opacity-50",
        className,
      )}
      {...rest}
    >
      <span className="tw:flex tw:h-7.5 tw:items-center tw:justify-center tw:gap-1.5 tw:rounded-[7px] tw:bg-surface tw:px-3 tw:whitespace-nowrap tw:transition-colors tw:group-enabled:group-hover:bg-accent-soft tw:pointer-coarse:h-10">
        {children}
      </span>
    </button>
  );
}
