import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { LOGOUT } from "@/kernel/session/session-actions";
import { useAppDispatch } from "@/kernel/store/store";

/** Signs out to switch accounts, and says whether that worked: it hasn't while the session's cookie is there. */
export function useSignOut(): () => Promise<boolean> {
  const dispatch = useAppDispatch();
  return () =>
    dispatch(LOGOUT({ isSwitch: true })).then(
      () => !getCookie(SESSION_COOKIE),
      () => false,
    );
}
