import type { ReactNode } from "react";

/** The line above a tab's list: what it shows, and what can be added to it. */
export const TabToolbar = ({ action, children }: { action?: ReactNode; children?: ReactNode }) => (
  <div className="tw:flex tw:flex-wrap tw:items-end tw:justify-between tw:gap-3">
    <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-end tw:gap-3 tw:max-sm:w-full">{children}</div>
    {action}
  </div>
);
