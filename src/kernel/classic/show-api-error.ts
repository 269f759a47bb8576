import { notifyError, reportApiError } from "../store/notices";
import { ApiErrorList } from "../api/api-fetch";

/** Tells the user why a request failed: in the server's words when it sent some. */
export function showApiError(failure: unknown, fallback?: string): void {
  const details = failure instanceof ApiErrorList && failure.errors[0]?.details;
  if (details) notifyError(details, 5);
  else reportApiError(failure, fallback);
}
