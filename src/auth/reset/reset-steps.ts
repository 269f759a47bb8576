/*
 * Names the three steps of a reset in their order; ResetPasswordPage marks new-password as the
 * active one.
 */
import type { TFunction } from "i18next";
import type { AuthStep } from "../page/AuthStepStrip";

export const resetSteps = (t: TFunction): AuthStep[] => [
  { value: "reset-password", label: t("resetPasswordForm.title") },
  { value: "check-email", label: t("loginForm.checkEmailTitle") },
  { value: "new-password", label: t("resetPasswordForm.createNewPasswordStep") },
];
