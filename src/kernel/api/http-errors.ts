import { failureStatus } from "./failures";
import { isObject } from "./loose-values";

// Failures of the HTTP client carry the server's answer under `response`.
const answerOf = (failure: unknown): Record<string, unknown> | undefined =>
  isObject(failure) && isObject(failure.response) ? failure.response : undefined;

const hasStatus =
  (status: number) =>
  (failure: unknown): boolean =>
    failureStatus(failure) === status;

export const isForbiddenError = hasStatus(403);
export const isNotFoundError = hasStatus(404);
export const isConflictError = hasStatus(409);
export const isUnprocessableError = hasStatus(422);

/** The server's message where it is written for users (never that of a fault of its own), else the fallback. */
export function getSafeServerMessage(failure: unknown, fallback: string): string {
  const answer = answerOf(failure);
  const message = isObject(answer?.data) ? answer.data.message : undefined;
  const isOurs = typeof answer?.status === "number" && answer.status < 500;
  return isOurs && typeof message === "string" && message.trim() ? message : fallback;
}
