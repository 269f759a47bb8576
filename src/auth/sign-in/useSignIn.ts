import { useTranslation } from "react-i18next";
import { FETCH_SESSION, LOGIN, type LoginValues } from "@/kernel/session/session-actions";
import type { SessionUser } from "@/kernel/session/session-user";
import { useAppDispatch } from "@/kernel/store/store";
import { ShownFailure } from "@/kernel/api/failures";
import { serverMessageOf } from "../page/failure";
import { claimPendingGuestDraft } from "../guest-draft-service";
import { markPromptAfterLogin } from "../passkeys/enrollment-state";
import { invitationTokenOf } from "../post-auth-next";
import { clearCodeCountdown } from "./code-countdown";

/** Signs in with a password or an e-mailed code. The page's guard then moves on, to `next` or the second factor. */
export function useSignIn(): (values: LoginValues) => Promise<void> {
  const dispatch = useAppDispatch();
  return async (values) => {
    try {
      await dispatch(LOGIN({ attributes: { ...values, ...invitationTokenOf(location.search) } }));
    } catch (failure) {
      if (serverMessageOf(failure)?.toLowerCase().includes("expired")) clearCodeCountdown();
      throw failure;
    }
    clearCodeCountdown();
    markPromptAfterLogin();
    void claimPendingGuestDraft();
  };
}

/** Takes up the session that a provider, a passkey or a second factor has just opened. */
export function useCompleteSignIn(): () => Promise<SessionUser | undefined> {
  const { t } = useTranslation("auth");
  const dispatch = useAppDispatch();
  return async () => {
    const user =
      (await dispatch(FETCH_SESSION({ hideError: true, credentialChanged: true }))) ??
      // The watch on the session's cookie may have put a check of its own in the place of that one.
      (await dispatch(FETCH_SESSION({ hideError: true })));
    const { pendingTwoFactor } = dispatch((_, getState) => getState().auth);
    if (!user && !pendingTwoFactor) throw new ShownFailure(t("newSignin.sessionLoadFailed"));
    if (user) void claimPendingGuestDraft();
    return user;
  };
}
