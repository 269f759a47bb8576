/*
 * A button styled as a tile or chip that shows whether it is selected, both by its colours and to
 * screen readers.
 */
import type { ComponentPropsWithRef } from "react";
import { cn, cva } from "../cn";

const tile = cva(
  "tw:inline-flex tw:min-w-0 tw:items-center tw:gap-2 tw:border tw:text-left tw:transition-colors tw:disabled:cursor-not-allowed tw:disabled:opacity-50",
  {
    variants: {
      variant: {
        default: "tw:w-full tw:rounded-card tw:p-4 tw:text-base",
        chip: "tw:min-h-8 tw:rounded-full tw:px-3 tw:py-1 tw:text-sm tw:font-medium",
      },
      selected: {
        true: "tw:border-accent tw:bg-accent-soft tw:text-accent-strong",
        false: "tw:border-line-strong tw:bg-surface tw:text-ink tw:not-disabled:hover:bg-hover",
      },
    },
  },
);

interface SelectableTileProps extends ComponentPropsWithRef<"button"> {
  variant?: "default" | "chip";
  /**
   * Set by the caller: a press does not toggle it here.
   */
  selected?: boolean;
}

export function SelectableTile({ variant = "default", selected = false, className, ...rest }: SelectableTileProps) {
  // `rest` comes last, so a caller can replace `type` or `aria-pressed`; `className` is merged
  // with the tile's own classes instead.
  return (
    <button type="button" aria-pressed={selected} className={cn(tile({ variant, selected }), className)} {...rest} />
  );
}
