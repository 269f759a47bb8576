/*
 * Holds both the sign-in and the password reset of a partner's domain, switched by `isResetting`.
 * The wording comes from one of two tables of text keys, picked by the same flag as the frame's
 * brand. The typed address is kept here rather than in either form, so it goes along when the
 * visitor changes from one to the other. Signing in runs through `useSignIn`, the reset through
 * `useResetRequest`.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useAppSelector } from "@/kernel/store/store";
import { sentences } from "@/kit/values/sentences";
import { arrivalEmail, routerText } from "../page/arrival";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField, PasswordField } from "../fields";
import { emailProblem } from "../rules";
import { usePageTitle } from "../page/usePageTitle";
import { useResetRequest } from "./ForgotPassword";
import { PartnerLayout } from "./PartnerLayout";
import { useSignIn } from "./useSignIn";

const velmora = {
  title: "vl.login",
  submit: "vl.loginUppercase",
  forgot: ["vl.forgotPassword", "vl.letUsHelp"],
  resetTitle: "vl.passwordReset",
  resetSubmit: "vl.submitUppercase",
};
/**
 * Typed after the first table, so a key missing here fails the type check. `forgot` is a list
 * because one brand words the link in two sentences and the other in one.
 */
const quillhaven: typeof velmora = {
  title: "qhLogin.logInHeading",
  submit: "qhLogin.loginButton",
  forgot: ["qhLogin.forgottenPassword"],
  resetTitle: "qhLogin.resetPasswordHeading",
  resetSubmit: "qhLogin.sendRequest",
};

/** Sign-in and the forgotten password on a white-label partner's domain. */
export function PartnerSignIn() {
  const { t } = useTranslation("auth");
  const { search, state: handedOver } = useLocation();
  const notice = routerText(handedOver, "notice");
  // Both tables are constants of the module, so the selector gives back the same object until the
  // flag changes.
  const texts = useAppSelector((state) => (state.shared.isVlDomain ? velmora : quillhaven));
  const signIn = useSignIn();
  const { answer, request } = useResetRequest();
  const [email, setEmail] = useState(() => arrivalEmail(search, handedOver));
  // Read once, at the first render: a previous page can open the reset directly, and the link back
  // can still close it.
  const [isResetting, setIsResetting] = useState(() => !!routerText(handedOver, "forgotPassword"));

  usePageTitle(t(isResetting ? texts.resetTitle : texts.title));
  const checkEmail = (text: string) => emailProblem(text, t("common:required"), t("common:invalidEmail"));
  // One element for both forms. Its name has to stay `username`, since the forms hand their values
  // straight to `signIn` and `request`, which read that name.
  const emailField = (
    <EmailField
      isFirst
      name="username"
      label={t("email")}
      placeholder={t("email")}
      autoComplete="username"
      onChange={setEmail}
    />
  );

  // The key has React mount a new frame for the reset instead of updating the sign-in's. Once
  // there is an answer it takes the form's place, while the link back remains.
  if (isResetting)
    return (
      <PartnerLayout key="reset" title={t(texts.resetTitle)}>
        {answer ? (
          <AuthNotice>{answer}</AuthNotice>
        ) : (
          <AuthForm
            initialValues={{ username: email }}
            validate={({ username }) => ({ username: checkEmail(username) })}
            onSubmit={request}
          >
            {emailField}
            <AuthSubmit>{t(texts.resetSubmit)}</AuthSubmit>
          </AuthForm>
        )}
        <AuthLinkButton className="tw:self-center tw:text-sm" onClick={() => setIsResetting(false)}>
          {t("loginForm.backToLogIn")}
        </AuthLinkButton>
      </PartnerLayout>
    );

  return (
    <PartnerLayout title={t(texts.title)}>
      {notice && <AuthNotice iconName="info">{notice}</AuthNotice>}
      <AuthForm
        initialValues={{ username: email, password: "" }}
        validate={({ username, password }) => ({
          username: checkEmail(username),
          password: password ? undefined : t("common:required"),
        })}
        onSubmit={signIn}
      >
        {emailField}
        <PasswordField
          name="password"
          label={t("passwordLabel")}
          placeholder={t("passwordLabel")}
          autoComplete="current-password"
        />
        <AuthSubmit>{t(texts.submit)}</AuthSubmit>
      </AuthForm>
      <AuthLinkButton className="tw:self-center tw:text-sm" onClick={() => setIsResetting(true)}>
        {sentences(...texts.forgot.map((key) => t(key)))}
      </AuthLinkButton>
    </PartnerLayout>
  );
}
