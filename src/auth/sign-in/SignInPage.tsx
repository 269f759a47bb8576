import { lazy, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useAppSelector } from "@/kernel/store/store";
import { routerText } from "../arrival";
import { AuthLayout } from "../AuthLayout";
import { AuthLink } from "../AuthLink";
import { AuthNotice } from "../AuthNotice";
import { AuthForm, AuthSubmit } from "../form/AuthForm";
import { EmailField } from "../form/fields";
import { emailProblem } from "../form/rules";
import { SharedComputerChoice } from "../passkeys/SharedComputerChoice";
import { withPostAuthNext } from "../post-auth-next";
import { LazyOtherWaysIn } from "../providers/LazyOtherWaysIn";
import { usePageTitle } from "../usePageTitle";
import { ForgotPassword } from "./ForgotPassword";
import { SignInPassword } from "./SignInPassword";
import { useSignIn } from "./useSignIn";

const PartnerSignIn = lazy(() => import("./PartnerSignIn"));

export function SignInPage() {
  const { t } = useTranslation("auth");
  const { search, state } = useLocation();
  const isPartner = useAppSelector(({ shared }) => shared.isVlDomain || shared.isQhDomain);
  const signIn = useSignIn();
  const [initialEmail] = useState(() => routerText(state, "email") ?? new URLSearchParams(search).get("email") ?? "");
  const [email, setEmail] = useState(initialEmail);
  const [isResetting, setIsResetting] = useState(() => !!routerText(state, "forgotPassword"));
  const notice = routerText(state, "notice");
  usePageTitle(t("newSignin.pageTitle"));

  if (isPartner) return <PartnerSignIn initialEmail={initialEmail} />;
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
          onChange={(event) => setEmail(event.target.value)}
        />
        <SignInPassword isFirst={!!initialEmail} onForgot={() => setIsResetting(true)} />
        <SharedComputerChoice />
        <AuthSubmit>{t("signIn")}</AuthSubmit>
      </AuthForm>
      <LazyOtherWaysIn ways={["google", "apple", "passkey"]} />
      <p className="tw:mt-1 tw:text-center tw:text-ink-soft">
        {t("dontHaveAccount")}{" "}
        <AuthLink to={withPostAuthNext("/registration", search)} state={{ email }}>
          {t("signUp")}
        </AuthLink>
      </p>
    </AuthLayout>
  );
}
