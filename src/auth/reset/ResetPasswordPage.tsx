/*
 * Takes a person from a reset link to a changed password. The link's query is checked with the
 * server, and the state of that check decides what body shows: progress, a form, a retry or the
 * way to a new link. Submitting posts the passwords with the link's token, then forgets the link
 * and goes to the sign-in with the server's message. Partner domains have their own layout and
 * form around the same steps.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { failureMessage, isPassingFailure, ShownFailure } from "@/kernel/api/failures";
import { useDocumentTitle } from "@/kernel/document-title";
import { FETCH_SESSION } from "@/kernel/session/session-actions";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthProgress } from "../AuthProgress";
import { AuthButton } from "../AuthForm";
import { resetLinkQuery } from "../handoff/link-tokens";
import { PartnerLayout } from "../sign-in/PartnerLayout";
import { CHECK_RESET_PASSWORD_HASH, RESET_PASSWORD, type NewPassword } from "./reset-actions";
import { resetSteps } from "./reset-steps";
import { PartnerResetForm, ResetPasswordForm } from "./ResetPasswordForm";

/**
 * The failure is kept whole, not as a text, because body must tell a passing one from a final one.
 */
type LinkState = "checking" | "valid" | { failure: unknown };

export function ResetPasswordPage() {
  const { t } = useTranslation("auth");
  const dispatch = useAppDispatch();
  const navigate = useNavigate();
  const isVlDomain = useAppSelector((state) => state.shared.isVlDomain);
  const isSignedIn = useAppSelector((state) => !!state.auth.user);
  // Parsed once, so the token lasts until the form is sent: ?token=abc becomes an object whose
  // token is abc.
  const [query] = useState(() => Object.fromEntries(new URLSearchParams(resetLinkQuery.read())));
  const [link, setLink] = useState<LinkState>("checking");
  useDocumentTitle(t("resetPasswordForm.title"));

  const check = useEffectEvent(() =>
    CHECK_RESET_PASSWORD_HASH(query).then(
      () => setLink("valid"),
      (failure: unknown) => setLink({ failure }),
    ),
  );
  useEffect(() => {
    // Runs at first and again when the retry button sets the state back to checking. Settled
    // states start no request.
    if (link === "checking") void check();
  }, [link]);

  useEffect(() => {
    // This class sits on the root element, outside what React renders, so the cleanup has to take
    // it off.
    document.documentElement.classList.add("authentication");
    return () => document.documentElement.classList.remove("authentication");
  }, []);

  async function reset(values: NewPassword): Promise<void> {
    const { success, message } = await RESET_PASSWORD({ attributes: { ...values, token: query.token } });
    // A refusal may arrive in an answer that did not fail as a request. Throwing here keeps the
    // stored link, so the person can correct the passwords and send again.
    if (!success) throw new ShownFailure(message);
    resetLinkQuery.keep("");
    // A reset ends the account's sessions, and the sign-in would send on somebody who still counts as signed in.
    if (isSignedIn) await dispatch(FETCH_SESSION({ hideError: true }));
    // Replacing keeps the used reset page out of the history; the sign-in page gets the message
    // through the navigation state.
    await navigate("/signin", { replace: true, state: { notice: message } });
  }

  function body() {
    if (link === "checking") return <AuthProgress>{t("vl.checkingHash")}</AuthProgress>;
    if (link === "valid")
      return isVlDomain ? <PartnerResetForm onSubmit={reset} /> : <ResetPasswordForm onSubmit={reset} />;
    // A link that could not be checked may still be good.
    if (isPassingFailure(link.failure))
      return (
        <>
          <AuthLayoutWarning>{failureMessage(link.failure)}</AuthLayoutWarning>
          <AuthButton onClick={() => setLink("checking")}>{t("common:tryAgain")}</AuthButton>
        </>
      );
    // Other failures count as final. The state sent along opens the request for a new link at the
    // sign-in.
    return (
      <>
        <AuthLayoutWarning>{t("vl.tokenInvalid")}</AuthLayoutWarning>
        <AuthButton as={Link} to="/signin" state={{ forgotPassword: true }}>
          {t("resetPasswordForm.askAgain")}
        </AuthButton>
      </>
    );
  }

  if (isVlDomain) return <PartnerLayout title={t("vl.resetYourPassword")}>{body()}</PartnerLayout>;
  return (
    <AuthLayout
      title={t("resetPasswordForm.title")}
      subtitle={t("resetPasswordForm.subtitle")}
      steps={resetSteps(t)}
      activeStep="new-password"
    >
      {body()}
    </AuthLayout>
  );
}
