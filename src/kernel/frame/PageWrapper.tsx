import { lazy, Suspense, useEffect } from "react";
import { Outlet, useMatches } from "react-router";
import { useAppDispatch, useAppSelector } from "../store/store";
import { SET_STAFF_PREVIEW } from "../session/auth-state";
import { readStaffPreview, subscribeStaffView } from "../session/staff-view";
import { PreLoader } from "./PreLoader";
import type { AppRoute } from "./route";
import { getWhiteLabelConfig } from "./white-label";

const ToastRegion = lazy(async () => ({ default: (await import("@/kit/ToastRegion")).ToastRegion }));

/** The route whose page is shown. */
export function useCurrentRoute(): AppRoute | undefined {
  return useMatches().at(-1)?.handle as AppRoute | undefined;
}

/** The frame around every page: it stays while pages change. */
export function PageWrapper() {
  const realUserId = useAppSelector((state) => state.auth.realUser?.id ?? null);
  const route = useCurrentRoute();
  const isFramed = realUserId !== null && (route?.for ?? "members") === "members";
  const dispatch = useAppDispatch();

  useEffect(() => {
    const follow = () => void dispatch(SET_STAFF_PREVIEW(readStaffPreview(realUserId)));
    follow();
    return subscribeStaffView(follow);
  }, [realUserId, dispatch]);

  useEffect(() => {
    const config = getWhiteLabelConfig();
    document.documentElement.style.setProperty("--baseFont", config.global?.appearance?.fontFamily ?? "");
    const favicon = document.getElementById("favicon") as HTMLLinkElement | null;
    if (favicon) favicon.href = config["*"]?.appearance?.icons?.favicon ?? "/resources/images/favicon.ico";
  }, []);

  return (
    <div id="container" className="tw:min-h-screen">
      <Suspense fallback={<PreLoader />}>
        {isFramed ? (
          <main className="tw:px-4 tw:py-5 tw:md:px-8 tw:md:py-7">
            <Outlet />
          </main>
        ) : (
          <Outlet />
        )}
      </Suspense>
      <Suspense>
        <ToastRegion />
      </Suspense>
    </div>
  );
}
