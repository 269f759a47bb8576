// Readers for a failure of any transport: `jsonApiRequest`, `apiFetch` and `apiClient`.
import { isObject, readRecord, toFiniteNumber } from "./loose-values";

export interface ApiErrorItem {
  code?: string;
  details?: string;
  message?: string;
  status?: number | string;
  meta?: Record<string, unknown>;
}

/** Messages by the names of the fields that the server refused. */
export type FieldErrors = Record<string, string>;

export const transportErrorDetails = {
  request_failed: "We couldn't reach the server. Please check your connection and try again.",
  unexpected: "Something isn't quite right. Please try again.",
} as const;

const textOf = (value: unknown): string | undefined => (typeof value === "string" && value.trim() ? value : undefined);

/** What the server wrote: the HTTP client keeps it under `response`, the others on the failure itself. */
const bodyOf = (failure: unknown) => readRecord(readRecord(readRecord(failure).response).data);

export function errorItemsOf(failure: unknown): ApiErrorItem[] {
  const items = readRecord(failure).errors ?? bodyOf(failure).errors;
  return Array.isArray(items) ? items.filter(isObject) : [];
}

/** The items of a refusal's body. One without any gets an item all the same, or the user would be shown nothing. */
export function refusalItems(body: unknown, status?: number): ApiErrorItem[] {
  const items = errorItemsOf(body);
  if (items.length) return items;
  const { code, message } = readRecord(body);
  const details = textOf(message);
  return [
    details
      ? { status, code: textOf(code), details }
      : { status, code: "unexpected", details: transportErrorDetails.unexpected },
  ];
}

/** The HTTP status of a refused request; nothing when no answer came. */
export function failureStatus(failure: unknown): number | undefined {
  const { response, status } = readRecord(failure);
  const [first] = errorItemsOf(failure);
  return toFiniteNumber(readRecord(response).status ?? status ?? first?.status ?? first?.meta?.status) ?? undefined;
}

/** The server's word for what went wrong, such as "version_conflict". */
export function failureCode(failure: unknown): string | undefined {
  const [first] = errorItemsOf(failure);
  return [bodyOf(failure).code, first?.meta?.code, first?.meta?.error, first?.code].map(textOf).find(Boolean);
}

/** The request was cancelled by its own signal. */
export const isAbortError = (failure: unknown): boolean => readRecord(failure).name === "AbortError";

/** The request got no answer. */
export const isNetworkFailure = (failure: unknown): boolean =>
  readRecord(failure).code === "request_failed" || errorItemsOf(failure)[0]?.code === "request_failed";

/** A failure that may be gone on the next try: no answer, too many requests, a fault of the server. */
export function isPassingFailure(failure: unknown): boolean {
  const status = failureStatus(failure);
  return status === undefined || status === 429 || status >= 500;
}

export const saysSessionExpired = ([first]: ApiErrorItem[]): boolean =>
  first?.meta?.message === "Unauthorized" && first.meta.status === 401;

export const isAccessDeniedError = (failure: unknown): boolean => [401, 403].includes(failureStatus(failure) ?? 0);

/** What to tell the user: the server's words where they are written for users, never those of a fault. */
export function failureMessage(failure: unknown, fallback: string = transportErrorDetails.unexpected): string {
  if (isNetworkFailure(failure)) return transportErrorDetails.request_failed;
  if ((failureStatus(failure) ?? 0) >= 500) return fallback;
  const { message, details } = bodyOf(failure);
  const first = errorItemsOf(failure).find((item) => item.code !== "unexpected");
  return (
    [first?.details, message, details, first?.message, readRecord(failure).details].map(textOf).find(Boolean) ??
    fallback
  );
}

/** The messages that a form shows beside its fields; nothing when no field was refused. */
export function fieldErrorsOf(failure: unknown): FieldErrors | undefined {
  const { errors } = bodyOf(failure);
  const found =
    isObject(errors) && !Array.isArray(errors)
      ? Object.entries(errors).map(([field, texts]) => [field, [texts].flat()[0]])
      : errorItemsOf(failure).map((item) => [item.meta?.field, item.details ?? item.message]);
  const named = found.filter((pair) => pair.every(textOf));
  // Of several messages for one field, the first.
  return named.length ? Object.fromEntries(named.toReversed()) : undefined;
}

export const isFormValidationError = (failure: unknown): boolean => fieldErrorsOf(failure) !== undefined;
