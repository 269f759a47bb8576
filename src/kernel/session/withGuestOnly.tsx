import { useEffect, type ComponentType, type ReactNode } from "react";
import { useLocation, useNavigate } from "react-router";
import { getCookie, SESSION_COOKIE } from "../api/cookies";
import { useAppSelector } from "../store/store";
import { buildAuthQuery, sanitizeNext } from "./next-path";
import { SessionPending } from "./SessionPending";
import { useSessionCheck } from "./useSessionCheck";

/** A page for signed-out visitors, such as sign-in; a signed-in one goes on to where the address says. */
export function withGuestOnly<Props extends { children?: ReactNode }>(
  Page: ComponentType<Props> | null,
  { redirectUrl = "/" } = {},
) {
  return function GuestsPage(props: Props) {
    const checked = useSessionCheck();
    const { user, pendingTwoFactor } = useAppSelector((state) => state.auth);
    const navigate = useNavigate();
    const { pathname, search } = useLocation();

    const awaitsCode = !user && pendingTwoFactor && !!getCookie(SESSION_COOKIE) && pathname !== "/two-factor";
    useEffect(() => {
      if (!checked) return;
      const next = new URLSearchParams(search).get("next");
      if (user) void navigate(sanitizeNext(next) || redirectUrl, { replace: true });
      else if (awaitsCode)
        void navigate(`/two-factor?${buildAuthQuery(search, { fallbackNext: next || redirectUrl })}`, {
          replace: true,
        });
    }, [checked, user, awaitsCode, search, navigate]);

    // Where a signed-in visitor goes on to may still be on its way.
    if (!checked || awaitsCode || user) return <SessionPending />;
    return Page ? <Page {...props} /> : props.children;
  };
}
