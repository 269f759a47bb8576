import { getI18n } from "react-i18next";
import { showToast } from "../popups/toast";
import { isCode } from "./word-of";

const memberOf = (record: unknown, key: string | number): unknown =>
  typeof record === "object" && record !== null ? Reflect.get(record, key) : undefined;

function messagesOf(failure: unknown): unknown[] {
  const body = memberOf(memberOf(failure, "response"), "data");
  const errors = Array.isArray(failure) ? failure : (memberOf(failure, "errors") ?? memberOf(body, "errors"));
  const first = memberOf(errors, 0);
  const own = memberOf(failure, "message");
  // The mere name of a status tells a user less than the failure's own words.
  const fromServer = [memberOf(first, "details"), memberOf(first, "message"), memberOf(body, "message")]
    .map((text) => (/^(unauthorized|forbidden)$/i.test(String(text)) ? own : text))
    .filter((text) => !isCode(String(text)));
  // "The request failed (500)" and "Failed to fetch" are not written for users.
  const isTechnical =
    errors !== undefined || body !== undefined || failure instanceof TypeError || failure instanceof SyntaxError;
  return isTechnical ? fromServer : [failure, own];
}

/**
 * What to tell the user about a failure: the server's first error, else the failure's message, else the fallback. What
 * a faulty server says of itself is no help.
 */
export function formatError(failure: unknown, fallback: string): string {
  const status = memberOf(memberOf(failure, "response"), "status") ?? memberOf(failure, "status");
  if (Number(status) >= 500) return fallback;
  return messagesOf(failure).find((text): text is string => typeof text === "string" && text.trim() !== "") ?? fallback;
}

export const formatLoadError = (failure: unknown): string =>
  formatError(failure, getI18n().t("common:somethingWentWrong"));

export function toastRequestError(failure: unknown, fallback = getI18n().t("common:somethingWentWrong")): void {
  showToast(formatError(failure, fallback), "error");
}
