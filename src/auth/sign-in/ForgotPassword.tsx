/*
 * Requests a password reset and shows the platform's answer in place of the form.
 * `useResetRequest` holds the request and its answer apart from the looks, so the partner's
 * sign-in can use it under its own frame. A set answer is what switches the screen, and
 * `startOver` clears it to bring the form back. The address belongs to the parent and so outlives
 * both switches.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { AuthLayout } from "../AuthLayout";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthButton, AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField } from "../fields";
import { emailProblem } from "../rules";
import { RESTORE_PASSWORD } from "../reset/reset-actions";
import { resetSteps } from "../reset/reset-steps";

/** Asks for a reset link; `answer` is what the platform said of it. */
export function useResetRequest() {
  const { t } = useTranslation("auth");
  const [answer, setAnswer] = useState<string>();
  async function request({ username }: { username: string }): Promise<void> {
    const { success, message } = await RESTORE_PASSWORD(username.trim());
    // A refusal can arrive as an ordinary result, so `success` is checked besides whatever the
    // call may throw.
    if (!success) throw new ShownFailure(message || t("loginForm.resetFailed"));
    // The fallback matters for more than the wording: an empty answer would count as none, and the
    // form would stay as if nothing had been sent.
    setAnswer(message || t("emailSent"));
  }
  return { answer, request, startOver: () => setAnswer(undefined) };
}

interface ForgotPasswordProps {
  email: string;
  /**
   * Hears of changes in the form's field, so that the subtitle after sending and the form after
   * `startOver` show the address last typed.
   */
  onEmailChange: (email: string) => void;
  onBack: () => void;
}

export function ForgotPassword({ email, onEmailChange, onBack }: ForgotPasswordProps) {
  const { t } = useTranslation("auth");
  const { answer, request, startOver } = useResetRequest();
  const steps = resetSteps(t);

  if (answer)
    return (
      <AuthLayout title={t("loginForm.checkEmailTitle")} subtitle={email} steps={steps} activeStep="check-email">
        <AuthNotice>{answer}</AuthNotice>
        <AuthButton variant="tertiary" onClick={onBack}>
          {t("loginForm.backToLogIn")}
        </AuthButton>
        <p className="tw:text-center tw:text-sm tw:text-ink-soft">
          {t("loginForm.nothingArrived")} <AuthLinkButton onClick={startOver}>{t("common:tryAgain")}</AuthLinkButton>
        </p>
      </AuthLayout>
    );

  return (
    <AuthLayout
      title={t("resetPasswordForm.title")}
      subtitle={t("passwordResetDesc")}
      steps={steps}
      activeStep="reset-password"
    >
      <AuthForm
        initialValues={{ username: email }}
        validate={({ username }) => ({
          username: emailProblem(username, t("common:required"), t("common:invalidEmail")),
        })}
        onSubmit={request}
      >
        <EmailField isFirst name="username" label={t("email")} onChange={onEmailChange} />
        <AuthSubmit>{t("loginForm.sendResetLink")}</AuthSubmit>
      </AuthForm>
      <AuthLinkButton className="tw:self-center tw:text-sm" onClick={onBack}>
        {t("loginForm.backToLogIn")}
      </AuthLinkButton>
    </AuthLayout>
  );
}
