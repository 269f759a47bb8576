import { createAction, type Middleware } from "@reduxjs/toolkit";
import { getI18n } from "react-i18next";
import { closeToast, shownToasts, showToast, type ToastKind } from "@/kit/popups/toast";
import { removeCookie, SESSION_COOKIE } from "../api/cookies";
import { failureMessage, isAbortError, saysSessionExpired, unclearOutcome } from "../api/failures";
import type { ApiErrorItem } from "../api/failures";
import { forgetLetters } from "../api/letters";
import { onSignOut, onUserChange } from "../session/sign-out-steps";

/** What a notice may carry: an item of the server's, or a list that starts with a failure of the HTTP client. */
type NoticeItem = ApiErrorItem | unknown[];

export const notifyErrors = createAction("notices/errors", (...items: NoticeItem[]) => ({
  payload: { kind: "errors", items },
}));

const toastKinds: Record<string, ToastKind> = { errors: "error", warnings: "warning" };

const shownFor = (seconds?: number) => (seconds ? { autoClose: seconds * 1000 } : {});

export const notifySuccess = (text: string, seconds?: number): void =>
  void showToast(text, "success", shownFor(seconds));

export const notifyError = (text: string, seconds?: number): void => void showToast(text, "error", shownFor(seconds));

/** What may have gone through without an answer, by the words that tell of it. */
const inDoubt = new Map<string, Set<string>>();

/** Tells that `write` failed. Where it may have gone through, the words stay until it has, or the user closes them. */
export function notifyFailedWrite(failure: unknown, text: string, write: string): void {
  if (!unclearOutcome(failure)) return notifyError(text);
  const isShown = shownToasts().some(({ id }) => id === text);
  inDoubt.set(text, new Set(isShown ? inDoubt.get(text) : []).add(write));
  showToast(text, "error", { id: text, autoClose: false });
}

/** Once `write` is through in another try, or was refused. */
export function endDoubt(write: string): void {
  for (const [text, writes] of inDoubt) if (writes.delete(write) && !writes.size) closeToast(text);
}

/** Once `write` is through in any try. */
export function wentThrough(write: string): void {
  endDoubt(write);
  forgetLetters();
}

/** That the pages have a newer version is nobody's own, and said only once. */
export const UPDATE_NOTICE = "appUpdateAvailable";

/** Closes what would wait for whoever signs in next: it is the last user's to read, and so are its buttons. */
export function closeLastingNotices(): void {
  for (const { id, autoClose, action } of shownToasts())
    if ((autoClose === false || action) && id !== UPDATE_NOTICE) closeToast(id);
}
// Nobody has signed in on a page that a link opened: its notices outlive a sign-out in another tab.
onSignOut((userId) => {
  if (userId) closeLastingNotices();
});
// After an expired session they wait for their own user.
onUserChange((hasAnotherCome) => hasAnotherCome && closeLastingNotices());

/** Shows the user why a request of any transport failed; one that was cancelled is no failure. */
export function reportApiError(failure: unknown, fallback?: string): void {
  if (!isAbortError(failure)) notifyError(failureMessage(failure, fallback));
}

/** The same for a change on the server that goes without `useWrite`. All tries of it have the same `write`. */
export async function reportFailedWrite<Answer>(write: string, outcome: Promise<Answer>): Promise<Answer> {
  try {
    const answer = await outcome;
    wentThrough(write);
    return answer;
  } catch (failure) {
    const doubt = unclearOutcome(failure);
    if (doubt) notifyFailedWrite(failure, doubt, write);
    else reportApiError(failure);
    throw failure;
  }
}

function toastErrors(kindKey: string, ...items: NoticeItem[]): void {
  const [first] = items;
  if (Array.isArray(first)) return reportApiError(first[0]);
  const errors = items.filter((item): item is ApiErrorItem => !Array.isArray(item));
  if (saysSessionExpired(errors)) removeCookie(SESSION_COOKIE);
  const others = errors.filter((item) => item.code !== "validation_failed");
  const texts = others.map((item) => item.details || item.message || JSON.stringify(item));
  if (others.length < errors.length) texts.push(getI18n().t("common:failures.validation"));
  for (const text of texts) showToast(text, toastKinds[kindKey] ?? "success", { id: text });
}

/** Hands the items of every error notice to the toaster. */
export const noticeMiddleware: Middleware = () => (next) => (action) => {
  if (notifyErrors.match(action)) toastErrors(action.payload.kind, ...action.payload.items);
  return next(action);
};
