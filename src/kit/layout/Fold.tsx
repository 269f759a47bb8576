import type { ReactNode } from "react";
import { cn } from "../cn";

interface FoldProps {
  isOpen: boolean;
  id?: string;
  /** Goes on the content's own box. */
  className?: string;
  children?: ReactNode;
}

/** Content that slides open and shut. While shut it keeps its state, out of reach of the keyboard and screen readers. */
export function Fold({ isOpen, id, className, children }: FoldProps) {
  return (
    <div
      id={id}
      data-fold
      inert={!isOpen}
      aria-hidden={!isOpen || undefined}
      className={cn(
        "tw:grid tw:transition-[grid-template-rows,visibility] tw:duration-150 tw:ease-calm",
        isOpen ? "tw:grid-rows-[1fr]" : "tw:invisible tw:grid-rows-[0fr]",
      )}
    >
      <div className={cn("tw:min-h-0 tw:min-w-0", isOpen ? "tw:animate-unclip" : "tw:overflow-hidden")}>
        <div className={className}>{children}</div>
      </div>
    </div>
  );
}
