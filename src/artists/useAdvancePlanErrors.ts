import { useTranslation } from "react-i18next";
import { failureCode, failureDetails, failureStatus, isVersionConflict } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";
import type { FailureTexts } from "@/kernel/api/failures";

/** Says why a change to an advance failed. The server's own code goes before the status: not each 409 is a conflict. */
export function useAdvancePlanErrors() {
  const { t, i18n } = useTranslation("eventAdvancePlan");
  const isKnown = (code: string | undefined): code is string =>
    !!code && i18n.exists(`eventAdvancePlan:errors.codes.${code}`);

  function errorText(failure: unknown): string {
    const [code, status] = [failureCode(failure), failureStatus(failure)];
    const { data } = failureDetails(failure);
    if (status === 410 || code === "link_expired" || code === "link_revoked") return t("errors.codes.link_expired");
    if (isVersionConflict(failure) || (status === 409 && !code)) return t("errors.codes.version_conflict");
    if (code === "allowance_full" && isObject(data)) {
      const { allowance = 0, used = 0, kind = "guests" } = data;
      return t("errors.allowanceFull", { allowance, used, kind: t(`kinds.${String(kind)}.plural`) });
    }
    if (isKnown(code)) return t(`errors.codes.${code}`);
    if (status === 403) return t("errors.forbidden");
    return status === 404 ? t("errors.codes.not_found") : t("errors.generic");
  }

  return Object.assign(errorText, {
    /** For `useWrite`, which has words of its own where nobody knows whether a change went through. */
    forWrite(failure: unknown): string | FailureTexts {
      const code = failureCode(failure);
      return isKnown(code) ? { [code]: errorText(failure) } : errorText(failure);
    },
  });
}
