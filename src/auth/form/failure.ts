import { ClientError } from "@/kernel/api/api-client";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { ApiError, transportErrorDetails, type FieldErrors } from "@/kernel/api/json-api";
import { isObject } from "@/kernel/api/query-keys";

/** A failure whose message is written for the person in front of the page. */
export class ShownFailure extends Error {}

export const isUnreachable = (failure: unknown): boolean => failure instanceof ClientError && !failure.response;

export const statusOf = (failure: unknown): number | undefined =>
  failure instanceof ClientError ? failure.response?.status : undefined;

function bodyOf(failure: unknown): Record<string, unknown> {
  const body = failure instanceof ClientError ? failure.response?.data : undefined;
  return isObject(body) ? body : {};
}

export function serverCodeOf(failure: unknown): string | undefined {
  const { code } = bodyOf(failure);
  return typeof code === "string" ? code : undefined;
}

export function serverMessageOf(failure: unknown): string | undefined {
  const { message } = bodyOf(failure);
  return typeof message === "string" && message.trim() ? message : undefined;
}

/** The server's error items of a refused request. */
export function apiErrorOf(failure: unknown): ApiError {
  const { errors } = bodyOf(failure);
  return new ApiError(Array.isArray(errors) ? errors : []);
}

export const fieldErrorsOf = (failure: unknown): FieldErrors => apiErrorOf(failure).toFieldErrors ?? {};

export function describeFailure(failure: unknown, fallback: string = transportErrorDetails.unexpected): string {
  if (failure instanceof ShownFailure) return failure.message;
  return isUnreachable(failure) ? transportErrorDetails.request_failed : getSafeServerMessage(failure, fallback);
}
