// Readers for a failure of any transport: `jsonApiRequest`, `apiFetch` and `apiClient`.
import { getI18n } from "react-i18next";
import { isCode } from "@/kit/values/word-of";
import { isLinkPage } from "../link-pages";
import { getCookie, SESSION_COOKIE } from "./cookies";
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

const say = (key: string): string => getI18n()?.t(`common:${key}`) ?? key;

/** The first request sets out beside the texts, and can fail before there are words for that. */
export async function wordsForFailures(): Promise<void> {
  const texts = getI18n();
  if (texts?.isInitializing) await new Promise((loaded) => texts.on("initialized", loaded));
}

/** Read late, in the language of that moment. */
export const transportErrorDetails = {
  get request_failed() {
    return say("failures.unreachable");
  },
  get unexpected() {
    return say("failures.unexpected");
  },
  get unclear() {
    // What a link's page sends again counts once, and whoever has no account can't look elsewhere.
    return say(isLinkPage(globalThis.location?.pathname ?? "") ? "linkPages.unclear" : "failures.mayBeSaved");
  },
};

/** A failure whose message is written for the user. A form shows it beside the field that it names. */
export class ShownFailure extends Error {
  readonly field?: string;
  /** Where several fields are refused, each with its own message. */
  readonly fields?: FieldErrors;

  constructor(message: string, options?: ErrorOptions & { field?: string; fields?: FieldErrors }) {
    super(message, options);
    this.field = options?.field;
    this.fields = options?.fields;
  }
}

const textOf = (value: unknown): string | undefined => (typeof value === "string" && value.trim() ? value : undefined);

const codeOf = (value: unknown) => [textOf(value)].find((text) => text && isCode(text));

/** The names of HTTP statuses tell a user nothing. */
const STATUS_NAME =
  /^(Unauthorized|Forbidden|Bad Request|Not Found|Conflict|Too Many Requests|Unprocessable (Entity|Content))$/i;
const wordsOf = (value: unknown) => [textOf(value)].find((text) => text && !isCode(text) && !STATUS_NAME.test(text));

/** What the server wrote: the HTTP client keeps it under `response`, the others on the failure itself. */
const bodyOf = (failure: unknown) => readRecord(readRecord(readRecord(failure).response).data);

export function errorItemsOf(failure: unknown): ApiErrorItem[] {
  const places = [readRecord(failure), bodyOf(failure)];
  // A single one may be the body itself.
  const items = places.map(({ errors }) => errors).find(Boolean) ?? places.filter(({ meta }) => isObject(meta));
  return Array.isArray(items) ? items.filter(isObject) : [];
}

/** The items of a refusal's body. One without any gets an item all the same, or the user would be shown nothing. */
export function refusalItems(body: unknown, status?: number): ApiErrorItem[] {
  const items = errorItemsOf(body);
  if (items.length) return items;
  const meta = readRecord(body);
  const details = textOf(meta.message) ?? wordsOf(meta.error);
  return [
    details
      ? { status, code: textOf(meta.code), details, meta }
      : { status, code: "unexpected", details: transportErrorDetails.unexpected, meta },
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
  const { code, error, message, reason } = bodyOf(failure);
  const { meta } = first ?? {};
  const items = [meta?.code, codeOf(meta?.error), first?.code, codeOf(message), codeOf(reason), codeOf(meta?.reason)];
  // A reason in words tells a refusal from those without any.
  const candidates = [code, codeOf(error), ...items, meta?.error];
  return candidates.map(textOf).find(Boolean);
}

/** Words by the server's code or, for refusals without a known one, by status: `{ version_conflict: …, 403: … }`. */
export type FailureTexts = Partial<Record<string, string>>;

/** What a screen itself has to say of a failure. */
export function failureText(failure: unknown, texts: FailureTexts): string | undefined {
  const names = [failureCode(failure), isVersionConflict(failure) && "version_conflict", failureStatus(failure)];
  const known = names.find((name) => name && Object.hasOwn(texts, name));
  return known ? texts[known] : undefined;
}

/** Whatever else the server said with a refusal, such as the bookings that clash. */
export const failureDetails = (failure: unknown): Record<string, unknown> => ({
  ...bodyOf(failure),
  ...errorItemsOf(failure)[0]?.meta,
});

/** The server's current copy of the record that a write was refused for, as it came. */
export function conflictCopyOf(failure: unknown): unknown {
  const { data, item, current } = failureDetails(failure);
  return [data, item, current].find((copy) => Object.keys(readRecord(copy)).length > 0);
}

/** Somebody else has changed the record since it was read. A 409 with a code of its own is another matter. */
export function isVersionConflict(failure: unknown): boolean {
  const code = failureCode(failure)?.toLowerCase();
  if (code === "version_conflict" || failureStatus(failure) !== 409) return code === "version_conflict";
  return readRecord(failure).namesVersion ? !code || code === "conflict" : !code && !!conflictCopyOf(failure);
}

/** The same failure, where the server keeps no version and the page itself finds that somebody else was first. */
export const versionConflict = (copy: object): Error =>
  Object.assign(new Error("Somebody else has changed this."), {
    isUnsent: true,
    response: { status: 409, data: { code: "version_conflict", item: copy } },
  });

/** The request was cancelled by its own signal. */
export const isAbortError = (failure: unknown): boolean => readRecord(failure).name === "AbortError";

/** The request got no answer. */
export const isNetworkFailure = (failure: unknown): boolean =>
  readRecord(failure).code === "request_failed" || errorItemsOf(failure)[0]?.code === "request_failed";

/** A write may have been carried out although it failed: no answer came, or only a gateway's. */
export const isOutcomeUnknown = (failure: unknown): boolean =>
  isNetworkFailure(failure) || [502, 504].includes(failureStatus(failure) ?? 0);

/** Known by its name, since its class would bring all that reads records to the first page. */
const isUnreadable = (failure: unknown): boolean => readRecord(failure).name === "UnreadableAnswer";

/** What to tell the user of such a write, or of one that was answered with something else than its record. */
export const unclearOutcome = (failure: unknown): string | undefined =>
  (isOutcomeUnknown(failure) && !readRecord(failure).isHarmless) || isUnreadable(failure)
    ? transportErrorDetails.unclear
    : undefined;

/** A failure that may be gone on the next try: no answer, too many requests, a fault of the server. */
export function isPassingFailure(failure: unknown): boolean {
  const status = failureStatus(failure);
  return status === undefined || [408, 429].includes(status) || status >= 500;
}

/**
 * The server may still be carrying out an earlier try of the same write, and refuses this one for that alone. Whatever
 * else stands in the way has a code of its own.
 */
export const isStillAtWork = (failure: unknown): boolean =>
  [409, 425].includes(failureStatus(failure) ?? 0) &&
  !isVersionConflict(failure) &&
  /^(conflict)?$|progress|process|pending|in_use/i.test(failureCode(failure) ?? "");

/** The write itself found what stands in its way, before it sent anything. */
const isUnsent = (failure: unknown): boolean => failure instanceof ShownFailure || !!readRecord(failure).isUnsent;

/** A write that was sent may have been carried out although it failed. */
export const mayBeDone = (failure: unknown): boolean => !isUnsent(failure) && isPassingFailure(failure);

/**
 * Whether a failed try leaves nothing open, so that the next one is a new write. An earlier try without an answer stays
 * open while the server is at work on it or hasn't looked at this one: under a new key, it would all be done again.
 */
export function settlesEarlierTry(failure: unknown, hadEarlier: boolean): boolean {
  if (mayBeDone(failure)) return false;
  return !hadEarlier || !(isUnsent(failure) || isStillAtWork(failure) || failureStatus(failure) === 401);
}

export const saysSessionExpired = ([first]: ApiErrorItem[]): boolean =>
  first?.meta?.message === "Unauthorized" && first.meta.status === 401;

export const isAccessDeniedError = (failure: unknown): boolean => [401, 403].includes(failureStatus(failure) ?? 0);

/** What to tell the user: the server's words where they are written for users, never those of a fault. */
export function failureMessage(failure: unknown, fallback?: string): string {
  if (failure instanceof ShownFailure) return failure.message;
  if (isNetworkFailure(failure)) return transportErrorDetails.request_failed;
  const status = failureStatus(failure) ?? 0;
  if (status >= 500) return fallback ?? transportErrorDetails.unexpected;
  const { message, details, error } = bodyOf(failure);
  const first = errorItemsOf(failure).find((item) => item.code !== "unexpected");
  const { meta } = first ?? {};
  const said = [first?.details, message, details, first?.message, readRecord(failure).details, error];
  const words = [...said, meta?.error, meta?.message].map(wordsOf).filter(Boolean);
  const reason = words.find((text) => text !== "Validation failed");
  if (reason) return reason;
  if (words.length) return say("failures.validation");
  if (isVersionConflict(failure)) return say("failures.conflict");
  if (fallback !== undefined) return fallback;
  // A session that has ended is dropped before anybody reads of it.
  if (status === 401 && !getCookie(SESSION_COOKIE)) return say("session.expired");
  return say([401, 403].includes(status) ? "failures.forbidden" : "failures.unexpected");
}

/** Each refused field with what is said of it: listed by name, or in items, which may hold a list themselves. */
const refusedIn = (errors: unknown): unknown[][] =>
  Array.isArray(errors)
    ? errors.filter(isObject).flatMap(({ meta, field, details, message }) => {
        const more = readRecord(meta);
        return [...refusedIn(more.errors), [more.field ?? field, details ?? message]];
      })
    : Object.entries(readRecord(errors)).map(([field, texts]) => [field, [texts].flat()[0]]);

/** The messages that a form shows beside its fields; nothing when no field was refused. */
export function fieldErrorsOf(failure: unknown): FieldErrors | undefined {
  if (failure instanceof ShownFailure) return failure.field ? { [failure.field]: failure.message } : failure.fields;
  const named = refusedIn(bodyOf(failure).errors ?? errorItemsOf(failure)).filter((pair) => pair.every(textOf));
  // Of several messages for one field, the first.
  return named.length ? Object.fromEntries(named.toReversed()) : undefined;
}

export const isFormValidationError = (failure: unknown): boolean => fieldErrorsOf(failure) !== undefined;
