/*
 * Puts a tooltip on its children through `OverlayTrigger`, with default placement and delays.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { OverlayTrigger, type OverlayTriggerProps } from "../popups/OverlayTrigger";

export type CustomTooltipProps = Pick<
  OverlayTriggerProps,
  "tooltip" | "placement" | "delayShow" | "delayHide" | "trigger" | "id" | "className"
> & { children?: ReactNode };

/** A tooltip around any content. */
export function CustomTooltip({ className, children, ...rest }: CustomTooltipProps) {
  // The defaults precede `rest`, so a caller's prop wins, even one passed explicitly as undefined.
  // `className` goes to the span around the children.
  return (
    <OverlayTrigger placement="top" delayShow={250} delayHide={400} offsetValue={4} {...rest}>
      <span className={cn("tw:inline-flex tw:max-w-full", className)}>{children}</span>
    </OverlayTrigger>
  );
}
