import { getI18n } from "react-i18next";
import { failureText as textFor, type FailureTexts } from "@/kernel/api/failures";

/** A screen's words for a refusal, and those that every screen about money has. Undefined leaves it to its fallback. */
export const failureText = (failure: unknown, texts: FailureTexts): string | undefined =>
  textFor(failure, {
    BANKING_NOT_ENABLED: getI18n().t("vaultMoney:common.notEnabled"),
    429: getI18n().t("vaultMoney:common.tooManyRequests"),
    ...texts,
  });
