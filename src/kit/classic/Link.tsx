/*
 * Renders a plain anchor in one of three colours, underlined unless told otherwise; other anchor
 * props such as `href` go straight through.
 */
import type { ComponentPropsWithRef } from "react";
import { cn } from "../cn";

const variants = {
  primary: "tw:text-accent tw:hover:text-accent-strong",
  secondary: "tw:text-ink-soft tw:hover:text-ink",
  danger: "tw:text-danger tw:hover:text-danger-strong",
};

interface LinkProps extends ComponentPropsWithRef<"a"> {
  variant?: keyof typeof variants;
  underline?: boolean;
}

/**
 * `className` is taken out of `rest` so that it adds to the variant's classes instead of replacing
 * them.
 */
export function Link({ variant = "primary", underline = true, className, children, ...rest }: LinkProps) {
  return (
    <a
      className={cn("tw:rounded-tag tw:underline-offset-2", variants[variant], underline && "tw:underline", className)}
      {...rest}
    >
      {children}
    </a>
  );
}
