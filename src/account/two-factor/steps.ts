import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { accountKeys } from "../settings/account";

/** The digits of a mobile number with its country code; nothing when they can't be one. */
export function normalisePhone(typed: string): string | undefined {
  const digits = typed.replaceAll(/\D/g, "");
  return digits.length >= 7 && digits.length <= 15 ? digits : undefined;
}

/** What the forms of sign-in protection share: their texts, their checks, and how they report an outcome. */
export function useProtectionStep() {
  const { t } = useTranslation("auth", { keyPrefix: "accountTwoFactor" });
  const queryClient = useQueryClient();
  return {
    t,
    passwordProblem: (password: string) => (password ? undefined : t("passwordRequired")),
    codeProblem: (code: string, textKey: string) => (/^\d{6}$/.test(code) ? undefined : t(textKey)),
    /** Whether the work succeeded; the status has been read again by then. */
    async attempt(work: () => Promise<unknown>, textKeys: { failure: string; success?: string }): Promise<boolean> {
      try {
        await work();
      } catch (failure) {
        notifyError(failureMessage(failure instanceof Error ? failure.cause : failure, t(textKeys.failure)));
        return false;
      }
      await queryClient.invalidateQueries({ queryKey: accountKeys.twoFactor });
      if (textKeys.success) notifySuccess(t(textKeys.success));
      return true;
    },
  };
}
