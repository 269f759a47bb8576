import { use, type ReactNode } from "react";
import { Link } from "react-router";
import { SecondaryActions, type Actions } from "../actions/Actions";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { PageTabs, type PageTabsProps } from "../tabs/PageTabs";
import { PageTitleContext } from "./page-title";

export interface DashboardSectionShellProps {
  title?: ReactNode;
  /** The name in the browser's tab, where it isn't the title. */
  documentTitle?: string;
  /** Stands beside the title: the state of the record that the page shows. */
  badge?: ReactNode;
  subtitle?: ReactNode;
  /** The way from a record's page back to its list; `onClick` where it leads elsewhere for those who came from there. */
  back?: { to: string; label: string; onClick?: () => void };
  /** The page's one primary button. */
  actions?: ReactNode;
  secondaryActions?: Actions;
  /** They stand below the children. */
  tabs?: PageTabsProps["tabs"];
  /** What a screen reader calls them; the page's title when left out. */
  tabsLabel?: string;
  /** For a route that ends in `/:tab?`: its address without the tab. */
  tabsPath?: string;
  /** The address's parameter in place of `tab`; the views of a workspace's section are under "view". */
  tabsParameter?: string;
  /** "focused" keeps forms and reading matter at a comfortable width. Both start at the same left edge. */
  width?: "wide" | "focused";
  walkthroughId?: string;
  tabsWalkthroughId?: string;
  className?: string;
  children?: ReactNode;
}

/** The frame of a dashboard page: its title line, then its content in a column. */
export function DashboardSectionShell({
  title,
  documentTitle = typeof title === "string" ? title : undefined,
  badge,
  subtitle,
  back,
  actions,
  secondaryActions,
  tabs,
  tabsLabel,
  tabsPath,
  tabsParameter,
  width = "wide",
  walkthroughId,
  tabsWalkthroughId,
  className,
  children,
}: DashboardSectionShellProps) {
  const nameDocument = use(PageTitleContext);
  return (
    <section
      className={cn(
        "tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5",
        width === "focused" && "tw:max-w-[840px]",
        className,
      )}
    >
      {documentTitle && nameDocument(documentTitle)}
      {(title || actions) && (
        <header data-walkthrough={walkthroughId}>
          {back && (
            <Link
              to={back.to}
              onClick={(press) => {
                if (!back.onClick || press.ctrlKey || press.metaKey || press.shiftKey) return;
                press.preventDefault();
                back.onClick();
              }}
              className="tw:print:hidden tw:touch-area tw:mb-1 tw:-ml-1 tw:flex tw:w-fit tw:items-center tw:gap-0.5 tw:rounded-tag tw:text-sm tw:font-medium tw:text-ink-soft tw:hover:text-ink"
            >
              <Icon name="chevron-left" size={16} />
              {back.label}
            </Link>
          )}
          <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-4 tw:gap-y-2">
            <div className="tw:flex tw:min-h-9 tw:max-w-full tw:grow tw:flex-wrap tw:items-center tw:gap-x-3">
              {title ? (
                <h1 className="tw:m-0 tw:text-xl tw:font-semibold tw:tracking-tight tw:text-balance tw:wrap-anywhere tw:md:text-2xl">
                  {title}
                </h1>
              ) : (
                <span className="tw:text-ink-soft">{subtitle}</span>
              )}
              {badge}
            </div>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:empty:hidden tw:pointer-coarse:-my-1 tw:print:hidden">
              {secondaryActions && <SecondaryActions actions={secondaryActions} />}
              {actions}
            </div>
          </div>
          {title && subtitle && (
            <div className="tw:mt-1 tw:max-w-[80ch] tw:text-ink-soft tw:pointer-coarse:mt-2">{subtitle}</div>
          )}
        </header>
      )}
      <ErrorBoundary>{children}</ErrorBoundary>
      {tabs && (
        <PageTabs
          tabs={tabs}
          path={tabsPath}
          parameter={tabsParameter}
          label={tabsLabel ?? documentTitle}
          walkthroughId={tabsWalkthroughId}
        />
      )}
    </section>
  );
}
