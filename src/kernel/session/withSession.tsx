import { useEffect, useReducer, type ComponentType } from "react";
import { useLocation, useNavigate } from "react-router";
import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { getCookie, removeCookie, SESSION_COOKIE } from "../api/cookies";
import { readRecord } from "../api/loose-values";
import { isDesktop } from "../desktop";
import { useAppSelector } from "../store/store";
import { buildAuthQuery, sanitizeNext } from "./next-path";
import type { SessionUser } from "./session-user";
import { SessionPending } from "./SessionPending";
import { isSharedComputer } from "./shared-computer";
import { hasSignedOutSince } from "./sign-out-steps";
import { subscribeStaffView } from "./staff-view";
import { useSessionCheck } from "./useSessionCheck";

interface SessionOptions<Props> {
  /** Where signed-out users go. */
  signInPath?: string;
  /** Where signed-in users go whom the page does not admit. */
  redirectUrl?: string | ((props: Props) => string | undefined);
  admits?: (user: SessionUser) => boolean;
}

const A_MINUTE = 60_000;

/** Whose pages this tab has shown. */
let lastUserId: string | undefined;

/** Whose pages the desktop application has shown. It opens them again at its next start, each in a tab. */
const LAST_USER = "ksr_last_user";
const openedAgain = isDesktop() ? location.pathname + location.search : undefined;

/** The page that sent its user to sign in. Somebody else who then does starts at home. */
const LEFT_PAGE = "ksr_left_page";

function isLeftByAnother(userId: string, path: string): boolean {
  const left = readRecord(tabStorage.readJson(LEFT_PAGE));
  return !!left.userId && left.userId !== userId && left.path === path && path !== "/";
}

/**
 * A page for signed-in users; everybody else is sent to sign in and comes back afterwards. Who has signed out by choice
 * doesn't: the next person would find the page that the last one had open, and what they searched for in its address.
 */
export function withSession<Props extends object>(
  Page: ComponentType<Props>,
  { signInPath = "/signin", redirectUrl = "/", admits = () => true }: SessionOptions<Props> = {},
) {
  return function MembersPage(props: Props) {
    const isKnown = useSessionCheck();
    const { user, pendingTwoFactor, hasLeft } = useAppSelector((state) => state.auth);
    const navigate = useNavigate();
    const { pathname, search } = useLocation();
    const [, staffViewChanged] = useReducer((count: number) => count + 1, 0);
    useEffect(() => subscribeStaffView(staffViewChanged), []);

    const path = pathname + search;
    const refusedTo =
      user &&
      (admits(user)
        ? isLeftByAnother(user.id, path) && "/"
        : (typeof redirectUrl === "function" ? redirectUrl(props) : redirectUrl) || "/");
    useEffect(() => {
      if (refusedTo) void navigate(refusedTo, { replace: true });
    }, [refusedTo, navigate]);

    const userId = user?.id;
    useEffect(() => {
      if (!userId) return;
      lastUserId = userId;
      if (isDesktop()) browserStorage.write(LAST_USER, userId);
      // Not on the way home: the page would be drawn in between, and leaving it gives up this user's own input there.
      if (!refusedTo) tabStorage.remove(LEFT_PAGE);
    }, [userId, refusedTo]);

    const isSignedOut = isKnown && !user;
    useEffect(() => {
      if (!isSignedOut) return;
      const isForgotten = hasLeft || (isSharedComputer() && hasSignedOutSince(Date.now() - A_MINUTE));
      const query = buildAuthQuery({ next: isForgotten ? "/" : (sanitizeNext(path) ?? pathname) });
      const leaverId = lastUserId ?? (path === openedAgain && browserStorage.read(LAST_USER));
      if (leaverId) tabStorage.write(LEFT_PAGE, JSON.stringify({ userId: leaverId, path }));
      const awaitsCode = pendingTwoFactor && !!getCookie(SESSION_COOKIE);
      if (!awaitsCode) removeCookie(SESSION_COOKIE);
      void navigate(`${awaitsCode ? "/two-factor" : signInPath}?${query}`, { replace: true });
    }, [isSignedOut, pendingTwoFactor, hasLeft, pathname, path, navigate]);

    // Another tab may sign in as somebody else, who must not find this user's input on the page.
    return user && !refusedTo ? <Page key={user.id} {...props} /> : <SessionPending />;
  };
}
