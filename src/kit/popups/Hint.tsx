/*
 * Draws small, faint text in a div; `text` goes before the children unless it is null or
 * undefined.
 */
import type { ComponentPropsWithoutRef } from "react";
import { cn } from "../cn";

interface HintProps extends ComponentPropsWithoutRef<"div"> {
  text?: React.ReactNode;
}

export function Hint({ text, className, children, ...rest }: HintProps) {
  return (
    <div className={cn("tw:text-xs tw:text-ink-faint", className)} {...rest}>
      {text ?? children}
    </div>
  );
}
