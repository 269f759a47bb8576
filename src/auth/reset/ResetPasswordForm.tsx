/*
 * Offers two forms for choosing a new password, which share their starting values and the shape of
 * what they submit. The general form has newPasswordProblems judge the pair and supplies the
 * translated texts. The partner's form only looks whether each field is filled. Each validate
 * returns its texts under the names of the fields.
 */
import { useTranslation } from "react-i18next";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { PasswordField } from "../fields";
import { newPasswordProblems } from "../rules";
import type { NewPassword } from "./reset-actions";

interface ResetFormProps {
  onSubmit: (values: NewPassword) => Promise<void>;
}

/**
 * The keys have to match the names of the password fields in both forms.
 */
const empty: NewPassword = { password: "", repeatPassword: "" };

export function ResetPasswordForm({ onSubmit }: ResetFormProps) {
  const { t } = useTranslation("auth");

  function validate(values: NewPassword) {
    const { password, repeated } = newPasswordProblems(values.password, values.repeatPassword, {
      required: t("resetPasswordForm.validation.required"),
      tooShort: t("resetPasswordForm.validation.passwordMinLength"),
      mismatch: t("resetPasswordForm.validation.passwordMismatch"),
    });
    // The rules call the second problem repeated, but the field is named repeatPassword; without
    // this renaming its text would belong to no field.
    return { password, repeatPassword: repeated };
  }

  return (
    <AuthForm initialValues={empty} validate={validate} onSubmit={onSubmit}>
      <PasswordField
        isFirst
        name="password"
        label={t("passwordLabel")}
        placeholder={t("resetPasswordForm.newPasswordPlaceholder")}
        autoComplete="new-password"
      />
      <PasswordField
        name="repeatPassword"
        label={t("resetPasswordForm.repeatPasswordLabel")}
        placeholder={t("resetPasswordForm.repeatPasswordPlaceholder")}
        autoComplete="new-password"
      />
      <AuthSubmit>{t("common:save")}</AuthSubmit>
    </AuthForm>
  );
}

/** The partner's form leaves every rule but "required" to the server. */
export function PartnerResetForm({ onSubmit }: ResetFormProps) {
  const { t } = useTranslation("auth");
  // Only an empty text is refused: a single space passes here and is left to the server.
  const required = (text: string) => (text ? undefined : t("common:required"));
  // Typing name as a key of NewPassword lets the compiler catch a field that the submitted values
  // lack.
  const field = (name: keyof NewPassword, label: string) => (
    <PasswordField
      isFirst={name === "password"}
      name={name}
      label={label}
      placeholder={label}
      autoComplete="new-password"
    />
  );
  return (
    <AuthForm
      initialValues={empty}
      validate={(values) => ({ password: required(values.password), repeatPassword: required(values.repeatPassword) })}
      onSubmit={onSubmit}
    >
      {field("password", t("passwordLabel"))}
      {field("repeatPassword", t("signup.confirmPasswordLabel"))}
      <AuthSubmit>{t("vl.resetPasswordUppercase")}</AuthSubmit>
    </AuthForm>
  );
}
