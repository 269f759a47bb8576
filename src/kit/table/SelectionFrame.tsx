import type { ReactNode } from "react";

interface SelectionFrameProps {
  "aria-label": string;
  /** How many rows are ticked, and what can be done with them. */
  children: ReactNode;
}

/** Stays in view below a list while rows of it are ticked. */
export function SelectionFrame(props: SelectionFrameProps) {
  return (
    <section
      className="tw:sticky tw:bottom-4 tw:z-10 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:px-4 tw:py-3 tw:shadow-lg"
      {...props}
    />
  );
}
