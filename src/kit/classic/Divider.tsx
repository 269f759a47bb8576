import type { HTMLAttributes } from "react";
import { cn } from "../cn";

/** A rule across the page, with words in its middle when it has children. */
export function Divider({ className, children, ...rest }: HTMLAttributes<HTMLElement>) {
  if (!children) return <hr className={cn("tw:my-4 tw:border-line", className)} {...rest} />;
  return (
    <div className={cn("tw:my-4 tw:flex tw:items-center tw:gap-3 tw:text-sm tw:text-ink-faint", className)} {...rest}>
      <span className="tw:h-px tw:grow tw:bg-line" />
      {children}
      <span className="tw:h-px tw:grow tw:bg-line" />
    </div>
  );
}
