import { useTranslation } from "react-i18next";
import { sentences } from "@/kit/values/sentences";
import type { PolicyDraft } from "./cancellation-policy";

/** A property's own terms in words: until when, and how much, a guest who cancels gets back. */
export function usePolicyWords() {
  const { t } = useTranslation("accommodation", { keyPrefix: "propertyForm.policy" });
  return ({ freeCancelDays, partialRefundPct, partialRefundDays }: Omit<PolicyDraft, "policy">): string =>
    sentences(
      freeCancelDays !== null && !Number.isNaN(freeCancelDays) && t("previewFree", { count: freeCancelDays }),
      !!partialRefundPct &&
        partialRefundDays !== null &&
        t("previewPartial", { pct: partialRefundPct, count: partialRefundDays }),
      t("previewNoRefund"),
    );
}
