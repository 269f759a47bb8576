import { getI18n } from "react-i18next";
import { failureCode, failureStatus } from "@/kernel/api/failures";

/** A screen's words for a refusal: by its code, else by its status. Undefined leaves it to the screen's fallback. */
export function failureText(failure: unknown, texts: Record<string, string>): string | undefined {
  const known = new Map(
    Object.entries({
      BANKING_NOT_ENABLED: getI18n().t("vaultMoney:common.notEnabled"),
      429: getI18n().t("vaultMoney:common.tooManyRequests"),
      ...texts,
    }),
  );
  return known.get(failureCode(failure) ?? "") ?? known.get(String(failureStatus(failure)));
}
