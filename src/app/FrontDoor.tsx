import "./front-door.css";
import { Suspense, useEffect } from "react";
import { PasswordSignIn } from "@/auth/sign-in/PasswordSignIn";
import { dismissBootLoader } from "@/kernel/boot-loader";
import { OfflineNotice } from "@/kernel/cache/OfflineNotice";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { PageServices } from "./services/PageServices";
import { showKnownTypeface } from "@/kernel/frame/typeface";

/** The sign-in on its own. `onEnter` puts the dashboard in its place, at the address that the page has by then. */
export function FrontDoor({ onEnter }: { onEnter: () => void }) {
  useSessionCheck();
  useEffect(showKnownTypeface, []);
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
