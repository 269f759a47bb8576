/*
 * Draws a rounded label with an optional icon before its text. The `badge` recipe turns variant
 * and size into classes, and the caller's `className` is merged after them.
 */
import { cva } from "class-variance-authority";
import type { HTMLAttributes, ReactNode } from "react";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";

/**
 * The recipe has no defaults of its own; Badge supplies "silver" and "medium".
 */
const badge = cva(
  "tw:inline-flex tw:max-w-full tw:items-center tw:text-left tw:rounded-full tw:border tw:font-medium",
  {
    variants: {
      variant: {
        success: "tw:border-positive-soft tw:bg-positive-soft tw:text-positive",
        pending: "tw:border-caution-soft tw:bg-caution-soft tw:text-caution",
        danger: "tw:border-danger-soft tw:bg-danger-soft tw:text-danger",
        orin: "tw:border-accent-soft tw:bg-accent-soft tw:text-accent-strong",
        silver: "tw:border-sunken tw:bg-sunken tw:text-ink-soft",
        pill: "tw:border-sunken tw:bg-sunken tw:text-ink-soft",
        tertiary: "tw:border-line-strong tw:bg-surface tw:text-ink-soft",
      },
      size: {
        small: "tw:min-h-5 tw:gap-1 tw:px-2 tw:text-2xs",
        medium: "tw:min-h-6 tw:gap-1.5 tw:px-2.5 tw:text-xs",
      },
    },
  },
);

/**
 * Keep these names in step with the recipe's variants: one that is only here fails to type-check
 * in the `badge` call, and one that is only there can't be passed to Badge.
 */
export type BadgeVariant = "success" | "pending" | "danger" | "orin" | "silver" | "pill" | "tertiary";

export interface BadgeProps extends Omit<HTMLAttributes<HTMLElement>, "children"> {
  text: ReactNode;
  variant?: BadgeVariant;
  size?: "small" | "medium";
  iconName?: IconName;
  iconSize?: number;
  iconClassName?: string;
  as?: "div" | "span";
  /**
   * Off, the text is cut to one line with an ellipsis, except inside a table cell, where it may
   * wrap. On, it wraps everywhere, even within a long word.
   */
  wrapText?: boolean;
}

/** A small label for a state. */
export function Badge({
  text,
  variant = "silver",
  size = "medium",
  iconName,
  iconSize = 12,
  iconClassName,
  as: Element = "span",
  wrapText = false,
  className,
  ...rest
}: BadgeProps) {
  return (
    <Element className={cn(badge({ variant, size }), className)} {...rest}>
      {iconName && <Icon name={iconName} size={iconSize} className={iconClassName} />}
      <span className={wrapText ? "tw:min-w-0 tw:py-0.5 tw:wrap-anywhere" : "tw:truncate tw:[td_&]:whitespace-normal"}>
        {text}
      </span>
    </Element>
  );
}
