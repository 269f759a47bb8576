/*
 * Shows one of three screens around an address that may have come with the visitor: the password
 * form, the code form or the forgotten password. A local flag opens the reset, while `awaitsCode`
 * in the router's state opens the code form. Both sign-in forms end in `signInWith`, which joins
 * the address and the sign-up attribution to the proof given. `sendCode` asks for a code and
 * starts the countdown that `ResendCode` shows; the page turns to the code form only after it has
 * succeeded.
 */
import "@fontsource-variable/inter/wght.css";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { getSignupAttribution } from "@/kernel/acquisition/attribution";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, ShownFailure } from "@/kernel/api/failures";
import { arrivalEmail, routerText, withRouterValues } from "../page/arrival";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthButton, AuthForm, AuthSubmit } from "../AuthForm";
import { CodeField, EmailField } from "../fields";
import { useAttempt } from "../useAttempt";
import { SharedComputerChoice } from "../passkeys/SharedComputerChoice";
import { OtherWaysIn } from "../providers/OtherWaysIn";
import { SIGNUP_CODE_RESEND_DEFAULT, useIsActivationOn } from "../sign-up/signup";
import { usePageTitle } from "../page/usePageTitle";
import { startCodeCountdown } from "./code-countdown";
import { ForgotPassword } from "./ForgotPassword";
import { ResendCode } from "./ResendCode";
import { SignInPassword } from "./SignInPassword";
import { useSignIn } from "./useSignIn";

/** Sign-in for somebody whose address is known already: with the password, or with a code sent to that address. */
export function EmailSignInPage() {
  const { t } = useTranslation("auth");
  const { pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const signIn = useSignIn();
  const offersCode = useIsActivationOn();
  // Covers the first sending from the password form; `ResendCode` keeps an attempt of its own for
  // later ones.
  const sending = useAttempt();
  const [email, setEmail] = useState(() => arrivalEmail(search, state));
  // Fixed at the first render, unlike `email`: it decides which field gets `isFirst`, and that
  // must not jump to the password once somebody begins to type an address.
  const [hasAddress] = useState(!!email);
  const [isResettingPassword, setIsResettingPassword] = useState(false);
  usePageTitle(t("newSignin.pageTitle"));

  // Kept in the history: a phone may reload this tab while its owner reads the e-mail.
  const authCodeEnabled = !!routerText(state, "awaitsCode");
  // Replaces the entry, so Back does not step between the two forms. The address goes into the
  // state as well, because after a reload `arrivalEmail` has to find it there again.
  const setAwaitsCode = (awaitsCode: boolean) =>
    navigate(pathname + search, { replace: true, state: withRouterValues(state, { email, awaitsCode }) });

  // Resolves to true or throws. The countdown starts after the request, so one that throws does
  // not make the visitor wait before trying again.
  async function sendCode(): Promise<boolean> {
    // The button for a code stands outside the form, and the form's `validate` looks at the
    // password alone, so an empty address has to be caught here.
    if (!email.trim()) throw new ShownFailure(t("newSignin.emailNotSpecified"));
    await apiClient.get("/verification/code", { params: { email: email.trim() }, skipUnauthorizedRedirect: true });
    startCodeCountdown(SIGNUP_CODE_RESEND_DEFAULT);
    return true;
  }

  // The address and the proof come after the attribution, so a value of the same name in it cannot
  // replace them. An expired code gets its own text; other failures pass on unchanged.
  const signInWith = (proof: { password: string } | { verification_code: string }) =>
    signIn({ ...getSignupAttribution({ state }), username: email.trim(), ...proof }).catch((failure: unknown) => {
      throw failureCode(failure) === "code_expired" ? new ShownFailure(t("newSignin.timeExpired")) : failure;
    });

  const required = (text: string) => (text ? undefined : t("newSignin.validation.required"));

  // Checked before the code form, so an open reset wins over `awaitsCode`. It shares `email`, and
  // an address corrected there is still corrected on the way back.
  if (isResettingPassword)
    return <ForgotPassword email={email} onEmailChange={setEmail} onBack={() => setIsResettingPassword(false)} />;

  // Does not depend on `offersCode`, which hides only the button. The key makes React mount this
  // form anew; without it the `AuthForm` at the same place would keep the password form's state.
  if (authCodeEnabled)
    return (
      <AuthLayout
        key="code"
        title={t("newSignin.verifyEmailTitle")}
        subtitle={t("newSignin.authCodeSentTo", { email })}
      >
        <AuthForm
          initialValues={{ verification_code: "" }}
          validate={(values) => ({ verification_code: required(values.verification_code) })}
          onSubmit={signInWith}
          failureText={t("newSignin.sessionLoadFailed")}
        >
          <CodeField
            name="verification_code"
            label={t("verificationForm.codeLabel")}
            placeholder={t("newSignin.enter6DigitCode")}
          />
          <SharedComputerChoice />
          <AuthSubmit>{t("newSignin.continue")}</AuthSubmit>
        </AuthForm>
        <ResendCode send={sendCode} />
        <AuthLinkButton className="tw:-mt-2 tw:self-center tw:text-sm" onClick={() => void setAwaitsCode(false)}>
          {t("newSignin.usePassword")}
        </AuthLinkButton>
      </AuthLayout>
    );

  return (
    <AuthLayout title={t("welcomeBack")} subtitle={t("newSignin.subtitle")}>
      <AuthForm
        initialValues={{ email, password: "" }}
        validate={({ password }) => ({ password: required(password) })}
        onSubmit={({ password }) => signInWith({ password })}
        failureText={t("newSignin.sessionLoadFailed")}
      >
        <EmailField
          isFirst={!hasAddress}
          name="email"
          label={t("email")}
          placeholder={t("newSignin.emailPlaceholder")}
          autoComplete="username webauthn"
          onChange={setEmail}
        />
        <SignInPassword isFirst={hasAddress} onForgot={() => setIsResettingPassword(true)} />
        <SharedComputerChoice />
        <AuthSubmit>{t("newSignin.continue")}</AuthSubmit>
      </AuthForm>
      {offersCode && (
        <AuthButton
          variant="tertiary"
          className="tw:-mt-2"
          isLoading={sending.isRunning}
          onClick={() => void sending.run(() => sendCode().then(() => setAwaitsCode(true)))}
        >
          {t("newSignin.emailMeACode")}
        </AuthButton>
      )}
      {sending.failure && <AuthLayoutWarning>{sending.failure}</AuthLayoutWarning>}
      <OtherWaysIn ways={["google", "apple", "passkey"]} />
    </AuthLayout>
  );
}
