import { useEffect, type ComponentType, type ReactNode } from "react";
import { useLocation, useNavigate } from "react-router";
import { getCookie, SESSION_COOKIE } from "../api/cookies";
import { PreLoader } from "../frame/PreLoader";
import { useAppDispatch, useAppSelector } from "../store/store";
import { buildAuthQuery, sanitizeNext } from "./next-path";
import { FETCH_SESSION } from "./session-actions";
import { useSessionCookieWatch } from "./useSessionWatch";

/** A page for signed-out visitors, such as sign-in; a signed-in one goes on to where the address says. */
export function withGuestOnly<Props extends { children?: ReactNode }>(
  Page: ComponentType<Props> | null,
  { redirectUrl = "/" } = {},
) {
  return function GuestsPage(props: Props) {
    const { user, checked, pendingTwoFactor } = useAppSelector((state) => state.auth);
    const dispatch = useAppDispatch();
    const navigate = useNavigate();
    const { pathname, search } = useLocation();

    const fetchSession = () => void dispatch(FETCH_SESSION({ hideError: true, credentialChanged: true }));
    useEffect(() => {
      if (!checked) void dispatch(FETCH_SESSION({ hideError: true }));
    }, [checked, dispatch]);
    useSessionCookieWatch((exists) => {
      // While the second factor is missing, a cookie that is there says nothing new.
      if (!(exists && pendingTwoFactor)) fetchSession();
    });

    const awaitsCode = !user && pendingTwoFactor && !!getCookie(SESSION_COOKIE) && pathname !== "/two-factor";
    useEffect(() => {
      if (!checked) return;
      const next = new URLSearchParams(search).get("next");
      if (user) void navigate(sanitizeNext(next) ?? redirectUrl, { replace: true });
      else if (awaitsCode)
        void navigate(`/two-factor?${buildAuthQuery(search, { fallbackNext: next || redirectUrl })}`, {
          replace: true,
        });
    }, [checked, user, awaitsCode, search, navigate]);

    if (!checked || awaitsCode) return <PreLoader />;
    if (user) return null;
    return Page ? <Page {...props} /> : props.children;
  };
}
