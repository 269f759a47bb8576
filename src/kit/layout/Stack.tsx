/*
 * Lays its children out in a column, turning `gap` and `align` into classes and passing other
 * props to the `div`.
 */
import type { ComponentPropsWithoutRef } from "react";
import { cn, cva } from "../cn";

/**
 * What is left out falls back to the defaults: `gap="sm"` alone gives `tw:gap-2` with
 * `tw:items-stretch`.
 */
const stack = cva("tw:flex tw:min-w-0 tw:flex-col", {
  variants: {
    gap: {
      none: "tw:gap-0",
      "2xs": "tw:gap-0.5",
      xs: "tw:gap-1",
      sm: "tw:gap-2",
      md: "tw:gap-4",
      lg: "tw:gap-6",
      xl: "tw:gap-8",
      "2xl": "tw:gap-12",
    },
    align: {
      stretch: "tw:items-stretch",
      start: "tw:items-start",
      center: "tw:items-center",
      end: "tw:items-end",
    },
  },
  defaultVariants: { gap: "md", align: "stretch" },
});

interface StackProps extends ComponentPropsWithoutRef<"div"> {
  /**
   * These names must match the keys of the variants above.
   */
  gap?: "none" | "2xs" | "xs" | "sm" | "md" | "lg" | "xl" | "2xl";
  align?: "stretch" | "start" | "center" | "end";
}

export function Stack({ gap, align, className, ...rest }: StackProps) {
  return <div className={cn(stack({ gap, align }), className)} {...rest} />;
}
