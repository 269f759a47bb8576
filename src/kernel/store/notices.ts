import { createAction, type Middleware } from "@reduxjs/toolkit";
import type { ToastKind } from "@/kit/toast";
import { removeCookie, SESSION_COOKIE } from "../api/cookies";
import { isObject } from "../api/query-keys";
import type { ApiErrorItem } from "../api/json-api";

const GENERIC_FAILURE = "Something isn't quite right. Please try again.";

/** What a notice may carry: an item of the server's, or a list that starts with a failure of the HTTP client. */
export type NoticeItem = ApiErrorItem | readonly unknown[];

export const notifyErrors = createAction("notices/errors", (...items: NoticeItem[]) => ({
  payload: { kind: "errors", items },
}));

const toastKinds: Record<string, ToastKind> = { errors: "error", warnings: "warning" };

// The toasts are no part of the first page.
const show = async (text: string, kind: ToastKind): Promise<void> =>
  void (await import("@/kit/toast")).showToast(text, kind);

export async function toastErrors(kindKey: string, ...items: NoticeItem[]): Promise<void> {
  const [first] = items;
  if (Array.isArray(first)) return show(clientMessage(first[0]) ?? GENERIC_FAILURE, "error");
  const errors = items as ApiErrorItem[];
  const meta = errors[0]?.meta;
  if (meta?.message === "Unauthorized" && meta.status === 401) removeCookie(SESSION_COOKIE);
  const refused = errors.filter((item) => item.code === "validation_failed");
  const toasts = errors.filter((item) => item.code !== "validation_failed");
  if (refused.length)
    toasts.push({ details: "Validation failed", code: "validation_failed", meta: { errors: refused } });
  for (const item of toasts)
    await show(item.details || item.message || JSON.stringify(item), toastKinds[kindKey] ?? "success");
}

function clientMessage(failure: unknown): string | undefined {
  const answer = isObject(failure) && isObject(failure.response) ? failure.response.data : undefined;
  const message = isObject(answer) ? answer.message : undefined;
  return typeof message === "string" && message ? message : undefined;
}

/** Hands the items of every error notice to the toaster. */
export const noticeMiddleware: Middleware = () => (next) => (action) => {
  if (notifyErrors.match(action)) void toastErrors(action.payload.kind, ...action.payload.items);
  return next(action);
};
