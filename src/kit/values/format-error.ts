import { getI18n } from "react-i18next";
import { showToast } from "../popups/toast";

/**
 * What to tell the user about a failure. That of a request has the server's reason as its message, or where there is
 * none for the user, a text that says less than the fallback.
 */
export function formatError(failure: unknown, fallback: string): string {
  const { message = failure, status, response }: Record<string, unknown> = Object(failure);
  // "Failed to fetch" is not written for users.
  const isTechnical = failure instanceof TypeError || failure instanceof SyntaxError;
  if (isTechnical || Number(Object(response).status ?? status) >= 500) return fallback;
  const isSaid = typeof message === "string" && message.trim() && message !== getI18n().t("common:failures.unexpected");
  return isSaid ? message : fallback;
}

export const formatLoadError = (failure: unknown): string =>
  formatError(failure, getI18n().t("common:somethingWentWrong"));

export function toastRequestError(failure: unknown, fallback = getI18n().t("common:somethingWentWrong")): void {
  showToast(formatError(failure, fallback), "error");
}
