import { Suspense, useEffect } from "react";
import { Outlet, useMatches } from "react-router";
import { useAppDispatch, useAppSelector } from "../store/store";
import { SET_STAFF_PREVIEW } from "../session/auth-state";
import { readStaffPreview, subscribeStaffView } from "../session/staff-view";
import { PreLoader } from "./PreLoader";
import type { AppRoute } from "./route";
import { getWhiteLabelConfig } from "./white-label";

/** The route whose page is shown. */
export function useCurrentRoute(): AppRoute | undefined {
  return useMatches().at(-1)?.handle as AppRoute | undefined;
}

/** The frame around every page: it stays while pages change. */
export function PageWrapper() {
  const realUserId = useAppSelector((state) => state.auth.realUser?.id ?? null);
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
        <Outlet />
      </Suspense>
    </div>
  );
}
