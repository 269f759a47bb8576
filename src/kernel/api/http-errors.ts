import { failureMessage, failureStatus, isNetworkFailure } from "./failures";

const hasStatus =
  (status: number) =>
  (failure: unknown): boolean =>
    failureStatus(failure) === status;

export const isForbiddenError = hasStatus(403);
export const isNotFoundError = hasStatus(404);
export const isConflictError = hasStatus(409);
export const isUnprocessableError = hasStatus(422);

/** The server's words where they are written for users, else the fallback, also where no answer came. */
export const getSafeServerMessage = (failure: unknown, fallback: string): string =>
  isNetworkFailure(failure) ? fallback : failureMessage(failure, fallback);
