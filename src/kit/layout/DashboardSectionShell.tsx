import { createContext, memo, use, useMemo, useState, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { Link } from "react-router";
import { SecondaryActions, type Actions } from "../actions/Actions";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { PageTabs, type PageTabsProps } from "../tabs/PageTabs";
import { PageTitleContext } from "./page-title";
import { StepBackContext } from "./step-back";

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

const nameOf = ({ title, documentTitle }: DashboardSectionShellProps): string | undefined =>
  documentTitle ?? (typeof title === "string" ? title : undefined);

/** Where a page's title line has room for what the open view brings along. */
interface TitleLine {
  subtitle: HTMLElement | null;
  actions: HTMLElement | null;
}

const TitleLineContext = createContext<TitleLine | null>(null);

/**
 * The frame of a dashboard page: its title line, then its content in a column. Within another page, such as in one of its
 * tabs, its subtitle and buttons stand in the title line of that page.
 */
export function DashboardSectionShell(props: DashboardSectionShellProps) {
  const page = use(TitleLineContext);
  return page && !props.back ? <View {...props} page={page} /> : <Page {...props} />;
}

function View({ page, ...view }: DashboardSectionShellProps & { page: TitleLine }) {
  return (
    <>
      {page.subtitle &&
        view.subtitle &&
        createPortal(<div data-walkthrough={view.walkthroughId}>{view.subtitle}</div>, page.subtitle)}
      {page.actions && createPortal(<Buttons {...view} />, page.actions)}
      <Content {...view} />
    </>
  );
}

// Both are spared the page's second drawing, once the title line's places are known.
const Buttons = memo(({ secondaryActions, actions }: DashboardSectionShellProps) => (
  <>
    {secondaryActions && <SecondaryActions actions={secondaryActions} />}
    {actions}
  </>
));

const Content = memo(({ children, ...page }: DashboardSectionShellProps) => (
  <>
    <ErrorBoundary>{children}</ErrorBoundary>
    {page.tabs && (
      <PageTabs
        tabs={page.tabs}
        path={page.tabsPath}
        parameter={page.tabsParameter}
        label={page.tabsLabel ?? nameOf(page)}
        walkthroughId={page.tabsWalkthroughId}
      />
    )}
  </>
));

// On a phone it is nearly as wide as the page, below the buttons that stand beside the title.
const SUBTITLE =
  "tw:mt-1 tw:max-w-[100ch] tw:text-pretty tw:text-ink-soft tw:empty:hidden tw:max-md:w-[calc(100vw-2.25rem)]";

function Page(props: DashboardSectionShellProps) {
  const { title, badge, subtitle, back, width = "wide", walkthroughId, className } = props;
  const documentTitle = nameOf(props);
  const nameDocument = use(PageTitleContext);
  const stepBack = use(StepBackContext);
  const [subtitlePlace, setSubtitlePlace] = useState<HTMLElement | null>(null);
  const [actionsPlace, setActionsPlace] = useState<HTMLElement | null>(null);
  const titleLine = useMemo(() => ({ subtitle: subtitlePlace, actions: actionsPlace }), [subtitlePlace, actionsPlace]);
  return (
    <section
      className={cn(
        "tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5",
        width === "focused" && "tw:max-w-[840px]",
        className,
      )}
    >
      {documentTitle && nameDocument(documentTitle)}
      {title && (
        <header data-walkthrough={walkthroughId}>
          {back && (
            <Link
              to={back.to}
              onClick={(press) => {
                if (press.ctrlKey || press.metaKey || press.shiftKey) return;
                if (back.onClick) back.onClick();
                else if (!stepBack(back.to)) return;
                press.preventDefault();
              }}
              className="tw:print:hidden tw:touch-area tw:mb-1 tw:-ml-1 tw:flex tw:w-fit tw:items-center tw:gap-0.5 tw:rounded-tag tw:text-sm tw:font-medium tw:text-ink-soft tw:hover:text-ink"
            >
              <Icon name="chevron-left" size={16} />
              {back.label}
            </Link>
          )}
          <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-4 tw:gap-y-2">
            <div
              className={cn(
                "tw:max-w-full tw:grow",
                // On a phone a title takes two lines before its buttons take one of their own.
                !badge && "tw:max-md:min-w-min tw:max-md:basis-0",
              )}
            >
              <div className="tw:flex tw:min-h-9 tw:flex-wrap tw:items-center tw:gap-x-3">
                <h1 className="tw:max-w-[calc(100vw-2rem)] tw:max-md:break-keep tw:text-xl tw:font-semibold tw:tracking-tight tw:text-balance tw:wrap-break-word tw:md:text-2xl tw:md:wrap-anywhere">
                  {title}
                </h1>
                {badge}
              </div>
              {/* However long it is, it pushes the buttons to a line of their own only before it becomes a narrow column. */}
              <div className="tw:w-0 tw:min-w-full tw:md:w-fit tw:md:max-w-64">
                {/* The view's own subtitle takes the place of the page's. */}
                <div className={cn(SUBTITLE, "tw:has-[+:not(:empty)]:hidden")}>{subtitle}</div>
                <div ref={setSubtitlePlace} className={SUBTITLE} />
              </div>
            </div>
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:has-[>:only-child:empty]:hidden tw:pointer-coarse:-my-1 tw:print:hidden">
              <Buttons {...props} />
              <div ref={setActionsPlace} className="tw:contents" />
            </div>
          </div>
        </header>
      )}
      <TitleLineContext value={titleLine}>
        <Content {...props} />
      </TitleLineContext>
    </section>
  );
}
