/*
 * Draws the details step of sign-up and checks the values before the caller's onSubmit gets them.
 * The surrounding AuthForm holds the values; its render function reads them back to choose the
 * phone field's starting country and to hand the typed e-mail to the sign-in link. A component
 * that draws nothing sits inside the form and passes the values on to the saved progress whenever
 * they change.
 */
import { useEffect, type ReactNode } from "react";
import { Trans, useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { findCountry } from "@/kernel/places/countries";
import { useForm } from "@/kit/form/useForm";
import { PhoneField } from "@/kit/form/fields";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField } from "../fields";
import { emailProblem } from "../rules";
import { AlreadySetUp } from "./AlreadySetUp";
import { validateNewAccount, type NewAccount } from "./new-account";
import { NewAccountFields } from "./NewAccountFields";
import { saveAccountProgress } from "./signup-progress";

export interface AccountValues extends NewAccount {
  email: string;
  phone: string;
}

interface AccountFormProps {
  initialValues: AccountValues;
  onSubmit: (values: AccountValues) => Promise<void>;
}

/** Opens beside the form, so that nothing typed is lost. */
const LegalLink = ({ href, children }: { href: string; children?: ReactNode }) => (
  <a href={href} target="_blank" rel="noreferrer" className="tw:link">
    {children}
  </a>
);

export function AccountForm({ initialValues, onSubmit }: AccountFormProps) {
  const { t } = useTranslation("auth");
  // The e-mail rule is spread in last, so it wins over an email entry from the shared account
  // rules.
  const validate = (values: AccountValues) => ({
    ...validateNewAccount(values, t, true),
    email: emailProblem(values.email, t("newSignup.validation.required"), t("newSignup.validation.invalidEmail")),
  });
  return (
    <AuthForm
      initialValues={initialValues}
      validate={validate}
      onSubmit={onSubmit}
      failureText={t("createAccountPage.failed")}
    >
      {({ values }) => (
        <>
          <SaveProgress />
          <EmailField name="email" label={t("email")} autoComplete="username" />
          <NewAccountFields isSignUp />
          <PhoneField
            name="phone"
            label={t("createAccountPage.phoneOptional")}
            startCountry={findCountry(values.country)?.cca2}
          />
          <AuthSubmit>{t("createAccountPage.submit")}</AuthSubmit>
          <p className="tw:text-center tw:text-xs tw:text-ink-faint">
            <Trans
              t={t}
              i18nKey="createAccountPage.terms"
              components={{
                terms: <LegalLink href={appConfig.TERMS_URL} />,
                privacy: <LegalLink href={appConfig.PRIVACY_URL} />,
              }}
            />
          </p>
          <p className="tw:text-center tw:text-ink-soft">
            <AlreadySetUp email={values.email} />
          </p>
        </>
      )}
    </AuthForm>
  );
}

/**
 * Has to be rendered inside AuthForm, because useForm reads the form around it.
 */
function SaveProgress() {
  const { values } = useForm<AccountValues>();
  // Runs after the first render as well, so the initial values are saved before anything is typed.
  // React takes what the arrow returns as the clean-up, so saveAccountProgress must return nothing
  // or a function.
  useEffect(() => saveAccountProgress(values), [values]);
  return null;
}
