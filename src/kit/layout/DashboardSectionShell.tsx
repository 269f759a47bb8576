import type { ReactNode } from "react";
import { cn } from "../cn";

export interface DashboardSectionShellProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  actions?: ReactNode;
  /** "focused" keeps forms and reading matter at a comfortable width. */
  width?: "wide" | "focused";
  walkthroughId?: string;
  className?: string;
  children?: ReactNode;
}

/** The frame of a dashboard page: its title line, then its content. */
export function DashboardSectionShell({
  title,
  subtitle,
  actions,
  width = "wide",
  walkthroughId,
  className,
  children,
}: DashboardSectionShellProps) {
  return (
    <section
      className={cn(
        "tw:mx-auto tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:gap-5",
        width === "focused" ? "tw:max-w-[840px]" : "tw:max-w-[1500px]",
        className,
      )}
    >
      {(title || actions) && (
        <header data-walkthrough={walkthroughId} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-3">
          <div className="tw:min-w-0 tw:grow tw:basis-64">
            <h1 className="tw:m-0 tw:text-xl tw:font-semibold tw:tracking-tight tw:text-balance tw:wrap-anywhere tw:md:text-2xl">
              {title}
            </h1>
            {subtitle && <div className="tw:mt-1 tw:max-w-[80ch] tw:text-ink-soft">{subtitle}</div>}
          </div>
          {actions && <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">{actions}</div>}
        </header>
      )}
      {children}
    </section>
  );
}
