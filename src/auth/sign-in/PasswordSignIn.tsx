/*
 * Signs in with address and password, and offers the other providers, the reset and the way to
 * sign-up. Location and navigation come in as props, which lets it work without a router around
 * it. The address is held above the forms, so it follows the visitor into the reset and on to the
 * registration. The reset screen is loaded only when it is first shown.
 */
import { startTransition, useState, type MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { lazyPart } from "@/kit/lazy-part";
import { sentenceGap } from "@/kit/values/sentences";
import { arrivalEmail, routerText } from "../page/arrival";
import { AuthLayout } from "../AuthLayout";
import { authLinkLook } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField } from "../fields";
import { emailProblem } from "../rules";
import { SharedComputerChoice } from "../passkeys/SharedComputerChoice";
import { withPostAuthNext } from "../post-auth-next";
import { OtherWaysIn } from "../providers/OtherWaysIn";
import { usePageTitle } from "../page/usePageTitle";
import { SignInPassword } from "./SignInPassword";
import { useSignIn } from "./useSignIn";

// Asked for in a transition, so that the sign-in stays until it has come.
const ForgotPassword = lazyPart(async () => (await import("./ForgotPassword")).ForgotPassword);

interface PasswordSignInProps {
  search: string;
  /** What the previous page handed over. */
  state?: unknown;
  /**
   * Shaped so that the router's own `navigate` fits, as the sign-in page passes it.
   */
  navigate: (to: string, options: { state: object }) => unknown;
}

/** Stands at the front door too, before the router has loaded: nothing in it may import that. */
export function PasswordSignIn({ search, state, navigate }: PasswordSignInProps) {
  const { t } = useTranslation("auth");
  const signIn = useSignIn();
  // Keeps the address as it arrived, while `email` follows the typing. The first field is chosen
  // by this one, so it stays the same while somebody types.
  const [initialEmail] = useState(() => arrivalEmail(search, state));
  const [email, setEmail] = useState(initialEmail);
  // Only the starting value: a later change of `state` neither opens nor closes the reset.
  const [isResetting, setIsResetting] = useState(() => !!routerText(state, "forgotPassword"));
  const notice = routerText(state, "notice");
  usePageTitle(t("newSignin.pageTitle"));

  const signUpPath = withPostAuthNext("/registration", search);
  // With a modifier key held, the browser follows the real `href` itself, for instance into a new
  // tab. A plain click goes through `navigate` instead, because only that can hand over the typed
  // address in the state.
  function signUp(click: MouseEvent): void {
    if (click.metaKey || click.ctrlKey || click.shiftKey) return;
    click.preventDefault();
    navigate(signUpPath, { state: { email } });
  }

  // Replaces the whole sign-in, whose form is mounted again on the way back and then starts with
  // `email` but an empty password.
  if (isResetting)
    return <ForgotPassword email={email} onEmailChange={setEmail} onBack={() => setIsResetting(false)} />;

  return (
    <AuthLayout title={t("welcomeBack")} subtitle={t("newSignin.subtitle")}>
      {notice && <AuthNotice iconName="info">{notice}</AuthNotice>}
      <AuthForm
        initialValues={{ username: email, password: "" }}
        validate={({ username, password }) => ({
          username: emailProblem(username, t("common:required"), t("common:invalidEmail")),
          password: password ? undefined : t("common:required"),
        })}
        onSubmit={signIn}
        failureText={t("newSignin.sessionLoadFailed")}
      >
        <EmailField
          isFirst={!initialEmail}
          name="username"
          label={t("email")}
          placeholder={t("newSignin.emailPlaceholder")}
          autoComplete="username webauthn"
          onChange={setEmail}
        />
        <SignInPassword isFirst={!!initialEmail} onForgot={() => startTransition(() => setIsResetting(true))} />
        <SharedComputerChoice />
        <AuthSubmit>{t("signIn")}</AuthSubmit>
      </AuthForm>
      <OtherWaysIn ways={["google", "apple", "passkey"]} />
      <p className="tw:mt-1 tw:text-center tw:text-ink-soft">
        {t("dontHaveAccount")}
        {sentenceGap()}
        <a href={signUpPath} className={authLinkLook} onClick={signUp}>
          {t("signUp")}
        </a>
      </p>
    </AuthLayout>
  );
}
