import { Suspense, useEffect } from "react";
import { PasswordSignIn } from "@/auth/sign-in/PasswordSignIn";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { dismissBootLoader } from "@/kernel/boot-loader";
import { OfflineNotice } from "@/kernel/cache/OfflineNotice";
import { appConfig } from "@/kernel/config";
import { isDesktop } from "@/kernel/desktop";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { buildAuthQuery } from "@/kernel/session/next-path";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { PageServices } from "./services/PageServices";

/** A signed-out visitor's first sight is the sign-in, which needs neither the router nor the query cache. */
export function comesToFrontDoor(): boolean {
  const { pathname, search } = location;
  if (getCookie(SESSION_COOKIE) || isDesktop() || appConfig.WHITE_LABEL_URL) return false;
  if (pathname === "/") history.replaceState(null, "", `/signin?${buildAuthQuery({ next: pathname + search })}`);
  return location.pathname === "/signin";
}

/** The sign-in on its own. `onEnter` puts the dashboard in its place, at the address that the page has by then. */
export function FrontDoor({ onEnter }: { onEnter: () => void }) {
  useSessionCheck();
  const isAdmitted = useAppSelector(({ auth }) => !!auth.user || auth.pendingTwoFactor);
  useEffect(() => {
    if (isAdmitted) onEnter();
  }, [isAdmitted, onEnter]);

  // The router keeps what one page hands to the next under `usr`.
  function navigate(to: string, { state }: { state: object }): void {
    history.pushState({ usr: state }, "", to);
    onEnter();
  }

  if (isAdmitted) return <PreLoader />;
  return (
    <Suspense>
      <div ref={dismissBootLoader}>
        <PasswordSignIn search={location.search} state={history.state?.usr} navigate={navigate} />
      </div>
      <PageServices pathname="/signin" />
      <OfflineNotice />
    </Suspense>
  );
}
