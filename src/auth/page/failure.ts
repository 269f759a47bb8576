/*
 * Digs a message fit for display out of a failed request's response body, and gives undefined for
 * anything else.
 */
import { ClientError } from "@/kernel/api/api-client";
import { isObject } from "@/kernel/api/loose-values";

export function serverMessageOf(failure: unknown): string | undefined {
  const body = failure instanceof ClientError ? failure.response?.data : undefined;
  const message = isObject(body) ? body.message : undefined;
  // A blank message counts as none.
  return typeof message === "string" && message.trim() ? message : undefined;
}
