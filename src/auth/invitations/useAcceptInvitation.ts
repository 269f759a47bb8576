import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import {
  errorItemsOf,
  failureMessage,
  failureStatus,
  isFormValidationError,
  isPassingFailure,
} from "@/kernel/api/failures";
import { FETCH_BRANDS } from "@/kernel/brands/brand-actions";
import { ADD_EVENT, FETCH_EVENT } from "@/kernel/events/event-actions";
import { LOGIN } from "@/kernel/session/session-actions";
import { useAppDispatch } from "@/kernel/store/store";
import type { InvitationType } from "./invitation";
import { ACCEPT_TEAM_INVITATION } from "./invitation-actions";

type Answers = { email?: string; password?: string } & Record<string, unknown>;

/** The lists of the dashboard may have been read before. */
export const readJoinedTeam = (eventId: string | undefined) =>
  Promise.allSettled([eventId && FETCH_EVENT(eventId).then(ADD_EVENT), FETCH_BRANDS()]);

/** Accepts, signs a new account in, and leaves for the dashboard. `refusal` says why this invitation is no good. */
export function useAcceptInvitation(token: string) {
  const { t } = useTranslation("auth");
  const dispatch = useAppDispatch();
  const navigate = useNavigate();
  const [refusal, setRefusal] = useState<string>();
  const [isLeaving, setIsLeaving] = useState(false);

  async function refused(failure: unknown): Promise<undefined> {
    // These the person can mend, so the form stays with what they typed.
    if (isPassingFailure(failure) || isFormValidationError(failure) || failureStatus(failure) === 401) throw failure;
    setRefusal(failureMessage(failure));
    if (errorItemsOf(failure).some(({ details }) => details === "Invitation already accepted"))
      await navigate("/signin", { state: { notice: failureMessage(failure) } });
  }

  async function accept(type: InvitationType, answers: Answers): Promise<void> {
    const accepted = await ACCEPT_TEAM_INVITATION({ attributes: { ...answers, token } }).catch(refused);
    if (!accepted) return;
    setIsLeaving(true);
    const { eventId, email: username = answers.email } = accepted;
    const { password } = answers;
    // The invitation is accepted whatever fails from here on, and the dashboard loads its own lists.
    if (username && password)
      await dispatch(LOGIN({ attributes: { username, password, newSignupFlow: true } })).catch(() => {});
    if (password && !getCookie(SESSION_COOKIE))
      return void navigate("/signin", {
        replace: true,
        state: { notice: t("confirmInvitationPage.joined"), email: username },
      });
    await readJoinedTeam(eventId);
    await navigate(type === "direct" ? "/events" : "/", { replace: true });
  }

  return { accept, refusal, isLeaving };
}
