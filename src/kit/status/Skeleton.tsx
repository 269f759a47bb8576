import type { CSSProperties } from "react";
import { cn } from "../cn";

/** A grey shape where content is about to appear; one line of text unless its classes size it. */
export function Skeleton({ className, style }: { className?: string; style?: CSSProperties }) {
  return (
    <span
      aria-hidden="true"
      style={style}
      className={cn("tw:block tw:h-4 tw:animate-pulse tw:rounded-tag tw:bg-sunken", className)}
    />
  );
}
