/*
 * Lays out a signed-in user's page: a skip button, the sidebar, the header and footer, and the
 * page itself in a focusable main element. The current route's options can switch off the sidebar,
 * header and footer separately; a route without options gets all three. Two contexts serve the
 * page: one holds a function that draws the document title, the other the place to step back to. A
 * page that suspends is replaced by a loading bar inside main, so the frame around it stays in
 * place.
 */
import { Suspense, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigation } from "react-router";
import { cn } from "@/kit/cn";
import { PageTitleContext } from "@/kit/layout/page-title";
import { StepBackContext } from "@/kit/layout/step-back";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { useDocumentTitle } from "../document-title";
import { useAppSelector } from "../store/store";
import { Footer } from "./Footer";
import "./frame.css";
import { Header } from "./header/Header";
import { useFrameNavigation } from "./navigation/navigation";
import { useCurrentRoute } from "./route";
import { Sidebar } from "./sidebar/Sidebar";
import { useSidebarState } from "./sidebar/sidebar-state";
import { StaffViewBanner } from "./StaffViewBanner";
import { usePageFocus } from "./usePageFocus";
import { useStepBackTo } from "./usePagePlace";

/**
 * Draws nothing. It is a component because its hooks can't be called from the plain function
 * below, which is what pages get. The section's name and day are undefined while no section is
 * open.
 */
function DocumentTitle({ name }: { name: string }) {
  const { section } = useFrameNavigation();
  useDocumentTitle(name, section?.name, section?.day);
  return null;
}
/**
 * Defined outside the frame so that the context value stays the same function from render to
 * render, and its readers don't render again with the frame.
 */
const nameDocument = (name: string) => <DocumentTitle name={name} />;

/** Sidebar, header and footer around a signed-in user's page, as far as its route wants them. */
export function SignedInFrame({ children }: { children: ReactNode }) {
  const { t } = useTranslation("nav");
  const realUser = useAppSelector((state) => state.auth.realUser);
  const { hideSidebar, hideHeader, hideFooter } = useCurrentRoute()?.options ?? {};
  const { isDrawerOpen } = useSidebarState();
  // A form being sent has the state "submitting" and shows no progress bar.
  const isLoadingPage = useNavigation().state === "loading";
  const { pathname } = useLocation();
  const main = usePageFocus(isDrawerOpen);
  const stepBackTo = useStepBackTo();
  /** A page with a menu of its own marks where it starts beside that. */
  const skipToPage = () => (main.current?.querySelector<HTMLElement>("[data-page-start]") ?? main.current)?.focus();

  // An open drawer makes the header, page and footer inert, so they take neither focus nor clicks.
  // The sidebar must stay outside that element, or the drawer would be inert as well.
  return (
    <>
      <button
        type="button"
        onClick={skipToPage}
        className="tw:fixed tw:top-2 tw:left-2 tw:z-(--z-overlay) tw:-translate-y-16 tw:rounded-control tw:bg-surface tw:px-3 tw:py-2 tw:font-medium tw:shadow-floating tw:focus:translate-y-0"
      >
        {t("skipToContent")}
      </button>
      {isLoadingPage && <div aria-hidden className="page-progress" />}
      {!hideSidebar && <Sidebar />}
      <div inert={isDrawerOpen} className={cn(!hideSidebar && "beside-sidebar")}>
        {/* The footer starts below the fold, where a page that grows doesn't push it about in sight. */}
        <div className="tw:flex tw:min-h-dvh tw:flex-col">
          <ErrorBoundary resetKey={pathname}>{!hideHeader && <Header hasSidebar={!hideSidebar} />}</ErrorBoundary>
          <main
            ref={main}
            tabIndex={-1}
            className="page-grid tw:min-w-0 tw:grow tw:pt-5 tw:pb-10 tw:outline-none tw:md:pt-7"
          >
            <PageTitleContext value={nameDocument}>
              <StepBackContext value={stepBackTo}>
                <Suspense fallback={<LoadingBar className="tw:min-h-[60vh]" size="sm" />}>{children}</Suspense>
              </StepBackContext>
            </PageTitleContext>
          </main>
        </div>
        {!hideFooter && <Footer />}
      </div>
      {realUser && <StaffViewBanner user={realUser} />}
    </>
  );
}
