import { useCallback, useEffect, useReducer, type ComponentType } from "react";
import { useLocation, useNavigate } from "react-router";
import { getCookie, removeCookie, SESSION_COOKIE } from "../api/cookies";
import { PreLoader } from "../frame/PreLoader";
import { useAppDispatch, useAppSelector } from "../store/store";
import { isLeaderTab } from "./leader-tab";
import { buildAuthQuery, sanitizeNext } from "./next-path";
import { FETCH_SESSION } from "./session-actions";
import type { SessionUser } from "./session-user";
import { subscribeStaffView } from "./staff-view";
import { useSessionCookieWatch } from "./useSessionWatch";

const FOLLOWING_TAB_WAIT_MS = 300;

export interface SessionOptions<Props> {
  /** Where signed-out users go. */
  signInPath?: string;
  /** Where signed-in users go whom the page does not admit. */
  redirectUrl?: string | ((props: Props) => string | undefined);
  admits?: (user: SessionUser) => boolean;
}

/** A page for signed-in users; everybody else is sent to sign in and comes back afterwards. */
export function withSession<Props extends object>(
  Page: ComponentType<Props>,
  { signInPath = "/signin", redirectUrl = "/", admits = () => true }: SessionOptions<Props> = {},
) {
  return function MembersPage(props: Props) {
    const { user, checked, pendingTwoFactor } = useAppSelector((state) => state.auth);
    const dispatch = useAppDispatch();
    const navigate = useNavigate();
    const { pathname, search } = useLocation();
    const [, staffViewChanged] = useReducer((count: number) => count + 1, 0);
    useEffect(() => subscribeStaffView(staffViewChanged), []);

    const isUnknown = !user && !checked;
    const check = useCallback(() => void dispatch(FETCH_SESSION({ hideError: true })), [dispatch]);
    useEffect(() => {
      if (!isUnknown) return undefined;
      let waiting: ReturnType<typeof setTimeout> | undefined;
      let isGone = false;
      void isLeaderTab().then((leads) => {
        if (isGone) return;
        if (leads) check();
        else waiting = setTimeout(check, FOLLOWING_TAB_WAIT_MS);
      });
      return () => {
        isGone = true;
        clearTimeout(waiting);
      };
    }, [isUnknown, check]);
    useSessionCookieWatch(() => void dispatch(FETCH_SESSION({ hideError: true, credentialChanged: true })));

    const isRefused = !!user && !admits(user);
    useEffect(() => {
      if (isRefused) {
        void navigate((typeof redirectUrl === "function" ? redirectUrl(props) : redirectUrl) || "/", { replace: true });
      } else if (!user && checked) {
        const query = buildAuthQuery({ next: sanitizeNext(pathname + search) ?? pathname });
        const awaitsCode = pendingTwoFactor && !!getCookie(SESSION_COOKIE);
        if (!awaitsCode) removeCookie(SESSION_COOKIE);
        void navigate(`${awaitsCode ? "/two-factor" : signInPath}?${query}`, { replace: true });
      }
    });

    return user && !isRefused ? <Page {...props} /> : <PreLoader />;
  };
}
