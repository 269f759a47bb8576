/*
 * Draws a small dark label and leaves its position to whatever wraps it.
 */
import type { Placement } from "@floating-ui/react";
import type { ComponentPropsWithoutRef, ReactNode } from "react";
import { cn } from "../cn";

/**
 * A div has a `content` attribute of its own, typed as a string; it is left out here so that any
 * node may be given.
 */
interface TooltipProps extends Omit<ComponentPropsWithoutRef<"div">, "content"> {
  content?: ReactNode;
  /** Given by the layer that draws it. */
  placement?: Placement;
}

/**
 * An empty string in `content` still wins over `children`.
 */
export function Tooltip({ content, placement, className, children, ...rest }: TooltipProps) {
  return (
    <div
      role="tooltip"
      data-placement={placement}
      className={cn(
        "tw:max-w-72 tw:rounded-control tw:bg-ink tw:px-2.5 tw:py-1.5 tw:text-xs tw:break-words tw:text-white tw:shadow-floating",
        /^(top|bottom)/.test(placement ?? "") && "tw:my-1",
        className,
      )}
      {...rest}
    >
      {content ?? children}
    </div>
  );
}
