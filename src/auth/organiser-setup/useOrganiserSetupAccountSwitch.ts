/*
 * Moves a person from the wrong account to a new sign-up that leads back to the same set-up. The
 * token is captured before signing out and put back afterwards, just before the navigation.
 */
import { useRef, useState } from "react";
import { snapshotHandoff } from "../handoff/setup-handoff";
import { readPostAuthNext } from "../post-auth-next";
import { useSignOut } from "../useSignOut";

export const setupPathOf = (onboardingId: string): string => `/organiser-setup/${onboardingId}`;
export const signUpForSetupPath = (onboardingId: string): string =>
  `/registration?next=${encodeURIComponent(setupPathOf(onboardingId))}`;

/**
 * The sign-up page counts as still here if its next path is this set-up.
 */
function isStillAt(onboardingId: string, origin: string): boolean {
  const path = location.pathname === "/registration" ? readPostAuthNext() : location.pathname;
  return location.origin === origin && path === setupPathOf(onboardingId);
}

/** Signs out and starts a sign-up, without losing the set-up link's token on the way. */
export function useOrganiserSetupAccountSwitch(
  onboardingId: string,
  canSwitch: boolean,
  navigate: (path: string) => unknown,
  isBlocked: () => boolean = () => false,
) {
  const signOut = useSignOut();
  // Two quick clicks come before the state has changed.
  const isRunning = useRef(false);
  const [switching, setSwitching] = useState(false);
  const [failed, setFailed] = useState(false);

  async function switchAccount(): Promise<void> {
    if (!canSwitch || isRunning.current || isBlocked()) return;
    const restore = snapshotHandoff(onboardingId);
    const { origin } = location;
    isRunning.current = true;
    setSwitching(true);
    setFailed(false);
    const isSignedOut = await signOut();
    isRunning.current = false;
    setSwitching(false);
    // The person may have gone elsewhere while the sign-out ran; then they are neither pulled back
    // nor shown a failure. The running marks are cleared before this, so leaving early doesn't
    // keep the switch locked.
    if (!isStillAt(onboardingId, origin)) return;
    if (!isSignedOut) return setFailed(true);
    restore?.();
    navigate(signUpForSetupPath(onboardingId));
  }

  return { switchAccount, switching, failed, canReturn: !!snapshotHandoff(onboardingId) };
}
