import { use, useCallback } from "react";
import {
  UNSAFE_DataRouterContext as RouterContext,
  useLocation,
  useNavigate,
  type NavigateOptions,
  type To,
} from "react-router";

/** Tells later whether the user is still on this page: a slow answer doesn't take them away from another. */
export function useIsHere(): () => boolean {
  const router = use(RouterContext)?.router;
  const { pathname } = useLocation();
  return useCallback(() => {
    if (!router) return true;
    const { location, navigation } = router.state;
    return (navigation.location ?? location).pathname === pathname;
  }, [router, pathname]);
}

/** Leads on to where a write has led, such as to the new record, unless its user has gone elsewhere meanwhile. */
export function useGoOn() {
  const navigate = useNavigate();
  const isHere = useIsHere();
  return (to: To, options?: NavigateOptions) => (isHere() ? navigate(to, options) : undefined);
}
