import { useEffect } from "react";
import { refreshUser } from "../session/session-actions";
import { useAppDispatch } from "../store/store";

/** The account page's part in which users show who they are. */
export const VERIFICATION_SECTION = "verify-identity";
export const VERIFICATION_PATH = `/account#${VERIFICATION_SECTION}`;

/** The check may have ended since the user was read: its result comes from outside, minutes or hours later. */
export function useLatestIdentity(isUnverified: boolean): void {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (isUnverified) void dispatch(refreshUser());
  }, [isUnverified, dispatch]);
}
