import type { ReactNode } from "react";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";

/** The line above a tab's list, which says what it shows. What can be added to it stands at the page's title. */
export const TabToolbar = ({ action, children }: { action?: ReactNode; children?: ReactNode }) => (
  <DashboardSectionShell actions={action}>
    <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-end tw:gap-3">{children}</div>
  </DashboardSectionShell>
);
