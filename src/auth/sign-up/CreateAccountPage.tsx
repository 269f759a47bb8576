/*
 * Creates a customer account and signs it in, in one step or two. The details form hands its
 * values to submitDetails, which either creates the account at once or requests a code and
 * switches to the code form; that form calls create with the stored details plus the code. Signing
 * in puts a user in the store, and the next render redirects. The details are kept in this page's
 * state, so going back from the code form brings them up again.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation } from "react-router";
import { getSignupAttribution } from "@/kernel/acquisition/attribution";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { LOGIN } from "@/kernel/session/session-actions";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { countryCodeOf } from "@/kit/values/country-table";
import { routerText, routerValue } from "../page/arrival";
import { AuthLayout } from "../AuthLayout";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { CodeField } from "../fields";
import { organiserSetupDestination } from "../organiser-setup/setup-destination";
import { readPostAuthNext, withPostAuthNext } from "../post-auth-next";
import { clearCodeCountdown, startCodeCountdown } from "../sign-in/code-countdown";
import { ResendCode } from "../sign-in/ResendCode";
import { usePageTitle } from "../page/usePageTitle";
import { AccountForm, type AccountValues } from "./AccountForm";
import { emptyNewAccount } from "./new-account";
import { createSignupCustomer, requestSignupCode, useIsActivationOn, type SignupDocument } from "./signup";
import { readAccountProgress } from "./signup-progress";
import { buildSignupSteps } from "./signup-steps";

export function CreateAccountPage() {
  const { t } = useTranslation("auth");
  const { search, state } = useLocation();
  const dispatch = useAppDispatch();
  const isKnown = useSessionCheck();
  const user = useAppSelector(({ auth }) => auth.user);
  const isActivationOn = useIsActivationOn();
  // Later spreads win: saved progress replaces the e-mail from router state, which in turn
  // replaces the blank one. This runs only on mount, so later changes to either source don't touch
  // the form.
  const [account, setAccount] = useState<AccountValues>(() => ({
    ...emptyNewAccount(),
    email: routerText(state, "email") ?? "",
    phone: "",
    ...readAccountProgress(),
  }));
  const [awaitsCode, setAwaitsCode] = useState(false);
  // Tells a user created on this page from one who was signed in already, since both show up as
  // the same user in the store.
  const [isNew, setIsNew] = useState(false);
  // The e-mail of the account last created here. A ref is enough, as nothing drawn depends on it.
  const createdFor = useRef<string>(undefined);
  const setupPath = organiserSetupDestination(search);
  usePageTitle(t("createAccountPage.pageTitle"));

  // The entries of more come last, so they can add the code or blank out the passwords. The form
  // holds a country name, which becomes a code here, or null where none is found.
  function toDocument(values: AccountValues, more?: object): SignupDocument {
    const attributes = {
      ...values,
      email: values.email.trim(),
      country: countryCodeOf(values.country) ?? null,
      best_describe: routerText(state, "best_describe"),
      ...getSignupAttribution({ state }),
      ...more,
    };
    return { data: { type: "customer", attributes } };
  }

  async function create(values: AccountValues, code?: { verification_code: string }): Promise<void> {
    // Where only signing in failed the last time, the account is there already.
    if (createdFor.current !== values.email) await createSignupCustomer(toDocument(values, code));
    // Set only once creation has succeeded, and before signing in. A failed creation is therefore
    // tried again in full, while a changed e-mail no longer matches and creates another account.
    createdFor.current = values.email;
    clearCodeCountdown();
    // Has to come before LOGIN: otherwise the arriving user would be redirected like one who was
    // signed in before, past the brand step.
    setIsNew(true);
    await dispatch(
      LOGIN({ attributes: { username: values.email.trim(), password: values.password, newSignupFlow: true } }),
    );
  }

  // Serves both the first request and the resend button; only the button is given the result,
  // which tells whether a code was sent.
  async function sendCode(values: AccountValues): Promise<boolean> {
    // Asking for a code needs no password.
    const { codeSent, resendAfter } = await requestSignupCode(
      toDocument(values, { password: undefined, confirmPassword: undefined }),
    );
    startCodeCountdown(resendAfter);
    return codeSent;
  }

  // Stores the details first, because the code form and the resend button read them from account.
  async function submitDetails(values: AccountValues): Promise<void> {
    setAccount(values);
    try {
      // The await matters: a bare return would let a rejected create slip past the catch below. A
      // failure that names verification_code goes on to request a code, and others are thrown on
      // to the form.
      if (!isActivationOn) return await create(values);
    } catch (failure) {
      // The configuration could not be read, and the platform wants a code after all.
      if (!fieldErrorsOf(failure)?.verification_code) throw failure;
    }
    await sendCode(values);
    // Not reached when the request fails, so the details form stays open in that case.
    setAwaitsCode(true);
  }

  if (user && !isNew) return <Navigate replace to={readPostAuthNext(search)} />;
  if (user) {
    // The brand step reads referral and user_id from this router state after the redirect.
    const handedOn = {
      referral: routerText(state, "referral"),
      user_id: user.id,
      signupAttribution: routerValue(state, "signupAttribution"),
    };
    return <Navigate replace to={setupPath ?? withPostAuthNext("/welcome/create-brand", search)} state={handedOn} />;
  }
  // Undefined means that the activation setting isn't known yet, while false is an answer, so a
  // plain falsy test would wait for ever with activation off.
  if (!isKnown || isActivationOn === undefined) return <SessionPending />;

  // A set-up link brings its own brand.
  const frame = { className: "sign-up-layout", steps: buildSignupSteps(t, isActivationOn || awaitsCode, !!setupPath) };
  if (!awaitsCode)
    return (
      <AuthLayout
        {...frame}
        title={t("createAccountPage.title")}
        subtitle={t("createAccountPage.subtitle")}
        activeStep="create-your-account"
      >
        <AccountForm initialValues={account} onSubmit={submitDetails} />
      </AuthLayout>
    );

  return (
    <AuthLayout
      {...frame}
      title={t("verificationForm.title")}
      subtitle={t("verificationForm.description", { email: account.email })}
      activeStep="activation"
    >
      <AuthForm
        initialValues={{ verification_code: "" }}
        validate={({ verification_code }) => ({
          verification_code: verification_code ? undefined : t("verificationForm.validation.required"),
        })}
        onSubmit={(code) => create(account, code)}
        failureText={t("createAccountPage.failed")}
      >
        <CodeField
          name="verification_code"
          label={t("verificationForm.codeLabel")}
          placeholder={t("verificationForm.codePlaceholder")}
        />
        <AuthSubmit>{t("verificationForm.submit")}</AuthSubmit>
      </AuthForm>
      <ResendCode send={() => sendCode(account)} />
      <AuthLinkButton className="tw:-mt-2 tw:self-center tw:text-sm" onClick={() => setAwaitsCode(false)}>
        {t("verificationForm.changeDetails")}
      </AuthLinkButton>
    </AuthLayout>
  );
}
