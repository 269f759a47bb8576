import { getI18n } from "react-i18next";
import { failureCode, failureMessage, failureStatus, isNetworkFailure, ShownFailure } from "@/kernel/api/failures";
import { isConflictError, isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";

/** What to tell of a refused change, or of a list that didn't load. */
export function describeEventManagementFailure(failure: unknown, mode: "save" | "load" = "save"): string {
  const say = (key: string, values?: object) => getI18n().t(`eventManagement:failures.${key}`, { ...values });
  const status = failureStatus(failure);
  if (!status) return say("network");

  const code = failureCode(failure)?.replaceAll(/_(\w)/g, (_, letter: string) => letter.toUpperCase());
  const reason = code && getI18n().exists(`eventManagement:failures.reason.${code}`) ? `reason.${code}` : undefined;
  if (status === 401 || status === 403) return say(reason === "reason.staffOnly" ? reason : "forbidden");
  if (status === 404) return say("notFound");
  if (status !== 400 && status !== 422) return say(mode === "save" ? "saveFailed" : "loadFailed");
  if (!reason) return say("saveRejectedGeneric");
  return mode === "save" ? say("saveRejected", { reason: say(reason) }) : say(reason);
}

/**
 * The same in a section's own words: the `errors` of its catalogue, or of a part of one such as
 * "eventManagement:logistics", where it has any for this failure.
 */
export function describeSectionFailure(catalogue: string, failure: unknown): string {
  if (failure instanceof ShownFailure) return failure.message;
  const code = failureCode(failure);
  const refused = [
    code,
    isConflictError(failure) && ["conflict", "version_conflict"],
    isForbiddenError(failure) && ["forbidden", "not_allowed"],
    isNotFoundError(failure) && ["notFound", "not_found"],
    failureStatus(failure) === 429 && ["rateLimited", "rate_limited"],
    "generic",
  ];
  const errors = `${catalogue}${catalogue.includes(":") ? "." : ":"}errors`;
  const keys = isNetworkFailure(failure) ? ["offline", "network"] : refused.flat();
  const paths = keys.flatMap((key) => (key ? [`${errors}.${key}`, `${errors}.codes.${key}`] : []));
  if (isNotFoundError(failure)) paths.splice(-2, 0, "eventManagement:failures.notFound");
  const known = paths.find((path) => getI18n().exists(path));
  return known ? getI18n().t(known) : failureMessage(failure);
}

/** For whatever moves or houses people, books rooms, or sends lists of them. */
export const describeLogisticsFailure = (failure: unknown): string =>
  describeSectionFailure("eventManagement:logistics", failure);
