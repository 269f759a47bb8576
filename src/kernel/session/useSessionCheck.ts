import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useStore } from "react-redux";
import { showToast } from "@/kit/popups/toast";
import { apiClient } from "../api/api-client";
import { getCookie, SESSION_COOKIE } from "../api/cookies";
import { watchSecondFactor } from "../api/second-factor";
import { useAppDispatch, useAppSelector, type AppDispatch, type RootState } from "../store/store";
import { isLeaderTab } from "./leader-tab";
import { FETCH_SESSION, sessionTransitions, type SessionAnswer, type SessionCheckOptions } from "./session-actions";
import { hasSignedOutSince } from "./sign-out-steps";

const COOKIE_WATCH_MS = 500;
const FOLLOWING_TAB_WAIT_MS = 300;

/** The leading tab asks who is signed in at once; the others wait a moment, and ask if they still don't know. */
export const checkSessionInTurn =
  (signal?: AbortSignal) => async (dispatch: AppDispatch, getState: () => RootState) => {
    const isAtOnce = isLeaderTab() || !getCookie(SESSION_COOKIE);
    if (!isAtOnce) await new Promise((waited) => setTimeout(waited, FOLLOWING_TAB_WAIT_MS));
    const { checked, unreachable } = getState().auth;
    if (!checked && !unreachable && !signal?.aborted) await dispatch(FETCH_SESSION({ hideError: true }));
  };

/**
 * Finds out who is signed in, and again whenever the session cookie appears, goes or is replaced, which is how a tab
 * notices what another one did. Returns whether the answer is known.
 */
export function useSessionCheck(): boolean {
  const { user, checked, pendingTwoFactor, unreachable } = useAppSelector((state) => state.auth);
  const dispatch = useAppDispatch();
  const check = useEffectEvent((options?: SessionCheckOptions) =>
    dispatch(FETCH_SESSION({ hideError: true, ...options })),
  );

  const isUnknown = !checked && !unreachable;
  useEffect(() => {
    if (!isUnknown) return undefined;
    const leaving = new AbortController();
    void dispatch(checkSessionInTurn(leaving.signal));
    return () => leaving.abort();
  }, [isUnknown, dispatch]);

  // Another tab has signed in while this one showed a public page, which doesn't watch the cookie.
  const [isBehind, setIsBehind] = useState(() => checked && !user && !pendingTwoFactor && !!getCookie(SESSION_COOKIE));
  useEffect(() => {
    if (isBehind) void check().then(() => setIsBehind(false));
  }, [isBehind]);

  const look = useEffectEvent((cookie: string | undefined, hasChanged: boolean) => {
    if (!cookie && (user || hasChanged)) void check();
    else if (hasChanged && !pendingTwoFactor) void check({ credentialChanged: true, preserveUserOnFailure: !!user });
  });
  const confirm = useEffectEvent(() => void (user && check({ preserveUserOnFailure: true })));
  // The code that was entered in another tab holds here too, and doesn't change the cookie. Any other answer than a user
  // says nothing new to whoever is still fetching the code.
  const lookAgain = useEffectEvent(async () => {
    if (!pendingTwoFactor || document.hidden) return;
    const answer = await apiClient
      .get<SessionAnswer>("/auth", { skipUnauthorizedRedirect: true })
      .catch(() => undefined);
    if (answer?.data.data?.id) void check({ preserveUserOnFailure: true });
  });
  // To a page that counts as signed out any cookie is news, also one that came before the watch began.
  const cookieAtStart = useEffectEvent(() => (checked && !user ? undefined : getCookie(SESSION_COOKIE)));
  useEffect(() => {
    let known = cookieAtStart();
    const timer = setInterval(() => {
      // A check would be skipped now, and the change would go unnoticed for good.
      if (sessionTransitions.isTransitionInProgress()) return;
      const cookie = getCookie(SESSION_COOKIE);
      look(cookie, cookie !== known);
      known = cookie;
    }, COOKIE_WATCH_MS);
    const backOnline = () => confirm();
    const backInSight = () => void lookAgain();
    const stopWatching = watchSecondFactor(() => confirm());
    window.addEventListener("online", backOnline);
    document.addEventListener("visibilitychange", backInSight);
    return () => {
      clearInterval(timer);
      stopWatching();
      window.removeEventListener("online", backOnline);
      document.removeEventListener("visibilitychange", backInSight);
    };
  }, []);

  useExpiryNotice(!!user);
  return checked && !isBehind;
}

/** Tells a user who didn't sign out why the sign-in page appears. */
function useExpiryNotice(isSignedIn: boolean): void {
  const { i18n } = useTranslation();
  const store = useStore<RootState>();
  useEffect(() => {
    if (!isSignedIn) return undefined;
    const since = Date.now();
    return () => {
      const { checked, user, pendingTwoFactor, hasLeft } = store.getState().auth;
      if (checked && !user && !pendingTwoFactor && !hasLeft && !hasSignedOutSince(since))
        showToast(i18n.t("session.expired"), "info", { id: "sessionExpired" });
    };
  }, [isSignedIn, store, i18n]);
}
