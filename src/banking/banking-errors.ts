import { getI18n } from "react-i18next";
import { failureCode, failureDetails, failureMessage, failureStatus, isVersionConflict } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";

/** The user closed the security check, or the screen went away. Writes and forms end quietly on an AbortError. */
export class RequestCancelledError extends Error {
  override name = "AbortError";
  readonly code = "request_cancelled";
  constructor() {
    // A list whose first read was cancelled shows the message above its "Try again".
    super(getI18n()?.t("vaultSca:cancelled", "request_cancelled") ?? "request_cancelled");
  }
}

/** The check ended without a token, as a first-time enrolment does: the request is to be run again without one. */
export class ScaRetryError extends Error {
  override name = "ScaRetryError";
}

/** What to tell the user of a failed banking call. */
export const bankingErrorText = (failure: unknown, fallback: string): string => failureMessage(failure, fallback);

/** No answer, a time-out or a fault of the server: the request may have been carried out, and keeps its id. */
export function isRetryableFailure(failure: unknown): boolean {
  const status = failureStatus(failure);
  return status === undefined || status === 408 || status >= 500;
}

export const isRequestIdReused = (failure: unknown): boolean => failureCode(failure) === "REQUEST_ID_REUSED";

/** The server's current record, which comes with some refusals. */
export const errorItem = (failure: unknown) => [failureDetails(failure).item].find(isObject) ?? null;

export const versionConflictItem = (failure: unknown) => (isVersionConflict(failure) ? errorItem(failure) : null);
