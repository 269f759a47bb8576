/*
 * Finds the words to show for a failure, whatever was thrown.
 */
import { ClientError } from "@/kernel/api/api-client";
import { failureMessage, ShownFailure } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";

export { ShownFailure };

/**
 * A blank message or one that isn't text counts as none; any other comes back untrimmed.
 */
export function serverMessageOf(failure: unknown): string | undefined {
  const body = failure instanceof ClientError ? failure.response?.data : undefined;
  const message = isObject(body) ? body.message : undefined;
  return typeof message === "string" && message.trim() ? message : undefined;
}

/**
 * A `ShownFailure` speaks for itself, so the fallback is not used for it.
 */
export const describeFailure = (failure: unknown, fallback?: string): string =>
  failure instanceof ShownFailure ? failure.message : failureMessage(failure, fallback);
