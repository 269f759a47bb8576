import type { ReactNode } from "react";
import { Button } from "../actions/Button";

interface SelectionFrameProps {
  /** What the rows are. */
  "aria-label": string;
  /** "3 selected". */
  count: ReactNode;
  clearLabel?: string;
  onClear?: () => void;
  /** What can be done with them. */
  children: ReactNode;
}

/** Stays in view below a list while rows of it are ticked. */
export function SelectionFrame({ "aria-label": label, count, clearLabel, onClear, children }: SelectionFrameProps) {
  return (
    <section
      data-save-bar
      aria-label={label}
      className="tw:sticky tw:bottom-4 tw:z-10 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:px-4 tw:py-3 tw:shadow-lg"
    >
      <output className="tw:mr-auto tw:font-medium">{count}</output>
      {onClear && (
        <Button size="sm" variant="ghost" onClick={onClear}>
          {clearLabel}
        </Button>
      )}
      {children}
    </section>
  );
}
