/*
 * Asks for the second factor of a sign-in that has begun, and decides where the visitor goes
 * before and after it. The session check, the store's user and pendingTwoFactor, and a few local
 * flags settle whether the form or a redirect is rendered. While a code is being verified,
 * isVerifying holds back both redirects, so that the sign-in and a possible invitation can be
 * finished first. Refusals of a code and of a text message go through the same handler, which has
 * the session read again when it seems to be over.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation } from "react-router";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { failureStatus } from "@/kernel/api/failures";
import { buildAuthQuery } from "@/kernel/session/next-path";
import { FETCH_SESSION } from "@/kernel/session/session-actions";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthButton, AuthForm, AuthSubmit } from "../AuthForm";
import { CODE_LENGTH, CodeField } from "../fields";
import { useAttempt } from "../useAttempt";
import { ACCEPT_TEAM_INVITATION, CHECK_TEAM_INVITATION_HASH } from "../invitations/invitation-actions";
import { readJoinedTeam } from "../invitations/useAcceptInvitation";
import { invitationTokenOf, readPostAuthNext } from "../post-auth-next";
import { useCompleteSignIn } from "../sign-in/useSignIn";
import { usePageTitle } from "../page/usePageTitle";
import { useSignOut } from "../useSignOut";
import { sendTwoFactorSms, verifyTwoFactorCode } from "../two-factor-api";

export function TwoFactorRoutePage() {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  const dispatch = useAppDispatch();
  const isKnown = useSessionCheck();
  const { user, pendingTwoFactor } = useAppSelector((state) => state.auth);
  const completeSignIn = useCompleteSignIn();
  const signOut = useSignOut();
  const sms = useAttempt(t("twoFactor.smsFailed"));
  const [isTexted, setIsTexted] = useState(false);
  const [isVerifying, setIsVerifying] = useState(false);
  const [hasJoined, setHasJoined] = useState(false);
  const [hasEnded, setHasEnded] = useState(false);
  usePageTitle(t("twoFactor.pageTitle"));

  /** A refusal may mean that the sign-in has waited too long; the session check then removes its cookie. */
  async function noticeEndedSession(failure: unknown): Promise<never> {
    // The cookie counts as well as the status: with no session cookie left the sign-in is over,
    // whatever kind of failure this was.
    if (failureStatus(failure) === 401 || !getCookie(SESSION_COOKIE)) {
      // Set before the session is read again, because the redirect to /signin takes its notice
      // from this flag as soon as pendingTwoFactor is gone.
      setHasEnded(true);
      await dispatch(FETCH_SESSION({ hideError: true }));
    }
    // Passed on so that the form or the SMS button can still report it, and so that verify and
    // textCode stop here.
    throw failure;
  }

  /** Accepts an invitation that was sent to this user. Otherwise its own page comes next, and asks or says what's wrong. */
  async function acceptInvitation(token: string): Promise<void> {
    const { invitation } = (await CHECK_TEAM_INVITATION_HASH({ token })).data;
    // Returning early leaves hasJoined false, and the page then goes where readPostAuthNext says.
    // An invitation without a status counts as open.
    if (!invitation || invitation.isEmailMismatch || /accepted|disabled/.test(invitation.status ?? "")) return;
    const { eventId } = await ACCEPT_TEAM_INVITATION({ attributes: { token } });
    // Set before the team is read: if that reading fails, verify swallows the failure and the page
    // still goes to /events.
    setHasJoined(true);
    await readJoinedTeam(eventId);
  }

  async function verify({ code }: { code: string }): Promise<void> {
    const { invitationToken } = invitationTokenOf(search);
    // The plain token parameter is used only when invitationTokenOf finds nothing. It serves for
    // accepting the invitation, but isn't sent along with the code.
    const token = invitationToken ?? new URLSearchParams(search).get("token");
    // Without this flag the page would redirect as soon as the store has a user, before hasJoined
    // is settled.
    setIsVerifying(true);
    try {
      await verifyTwoFactorCode(code, invitationToken).catch(noticeEndedSession);
      await completeSignIn();
      // The code was right and the sign-in is complete by now, so a failing invitation mustn't
      // appear as a failed code.
      if (token) await acceptInvitation(token).catch(() => {});
    } finally {
      setIsVerifying(false);
    }
  }

  async function textCode(): Promise<void> {
    // Takes away the notice about an earlier message, which would otherwise stand there while this
    // one is being sent or has failed.
    setIsTexted(false);
    await sendTwoFactorSms().catch(noticeEndedSession);
    setIsTexted(true);
  }

  function switchAccount(): void {
    // Whoever leaves on purpose shouldn't read on /signin that the session has ended.
    setHasEnded(false);
    void signOut();
  }

  if (!isKnown) return <SessionPending />;
  // Comes before the check of pendingTwoFactor, so that a signed-in user goes on to the
  // destination and not back to /signin.
  if (user && !isVerifying) return <Navigate replace to={hasJoined ? "/events" : readPostAuthNext(search)} />;
  if (!pendingTwoFactor && !isVerifying) {
    const notice = hasEnded ? t("twoFactor.sessionEnded") : undefined;
    return <Navigate replace to={`/signin?${buildAuthQuery(search)}`} state={{ notice }} />;
  }

  // Called only for a code of the wrong length: an empty one is asked for, a partly typed one is
  // called invalid.
  const codeProblem = (code: string) => t(code ? "twoFactor.validation.codeInvalid" : "twoFactor.validation.required");
  return (
    <AuthLayout title={t("twoFactor.title")} subtitle={t("twoFactor.explanation")}>
      <AuthForm
        initialValues={{ code: "" }}
        validate={({ code }) => ({ code: code.length === CODE_LENGTH ? undefined : codeProblem(code) })}
        onSubmit={verify}
        failureText={t("twoFactor.failed")}
      >
        <CodeField name="code" label={t("twoFactor.codeLabel")} placeholder={t("newSignin.enter6DigitCode")} />
        <AuthSubmit>{t("twoFactor.submit")}</AuthSubmit>
      </AuthForm>
      <AuthButton
        variant="tertiary"
        className="tw:-mt-2"
        isLoading={sms.isRunning}
        onClick={() => void sms.run(textCode)}
      >
        {t("twoFactor.sendSms")}
      </AuthButton>
      {isTexted && <AuthNotice>{t("twoFactor.smsSent")}</AuthNotice>}
      {sms.failure && <AuthLayoutWarning>{sms.failure}</AuthLayoutWarning>}
      <AuthLinkButton className="tw:self-center tw:text-sm" onClick={switchAccount}>
        {t("twoFactor.useAnotherAccount")}
      </AuthLinkButton>
    </AuthLayout>
  );
}
