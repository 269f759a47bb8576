import { Suspense, useEffect, type ComponentType, type ReactNode } from "react";
import { Outlet } from "react-router";
import { dismissBootLoaderIfFree } from "../boot-loader";
import { SET_STAFF_PREVIEW } from "../session/auth-state";
import { FETCH_SESSION } from "../session/session-actions";
import { readStaffPreview, subscribeStaffView } from "../session/staff-view";
import { useAppDispatch, useAppSelector } from "../store/store";
import { PreLoader } from "./PreLoader";
import { useCurrentRoute } from "./route";
import { usePagePlace } from "./usePagePlace";

interface PageWrapperProps {
  /** What stands around the pages of signed-in users. It is no part of the first page. */
  SignedInLayer: ComponentType<{ children: ReactNode }>;
}

/** What is around every page: it stays while pages change. */
export function PageWrapper({ SignedInLayer }: PageWrapperProps) {
  const realUserId = useAppSelector((state) => state.auth.realUser?.id ?? null);
  const isChecked = useAppSelector((state) => state.auth.checked);
  const route = useCurrentRoute();
  const dispatch = useAppDispatch();

  useEffect(() => {
    const follow = () => void dispatch(SET_STAFF_PREVIEW(readStaffPreview(realUserId)));
    follow();
    return subscribeStaffView(follow);
  }, [realUserId, dispatch]);

  // The other routes' guards ask for the session themselves.
  const asksForSession = !isChecked && (!route || route.for === "everyone") && !route?.options?.skipSessionFetch;
  useEffect(() => {
    if (asksForSession) void dispatch(FETCH_SESSION({ hideError: true }));
  }, [asksForSession, dispatch]);

  usePagePlace();

  const isFramed = realUserId !== null && !route?.for;
  return (
    <div id="container" className="tw:min-h-dvh">
      <Suspense fallback={<PreLoader />}>
        {isFramed ? (
          <SignedInLayer key={realUserId}>
            <Outlet />
          </SignedInLayer>
        ) : (
          <Outlet />
        )}
        <PageShown />
      </Suspense>
    </div>
  );
}

/** Mounts with the first page that has all it needs to be drawn. */
function PageShown() {
  useEffect(dismissBootLoaderIfFree, []);
  return null;
}
