import { useTranslation } from "react-i18next";
import { failureCode, failureMessage, isNetworkFailure } from "@/kernel/api/failures";
import { isConflictError, isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";
import { useFormat } from "@/kernel/format/useFormat";

/** A section's texts, with those of its catalogue's `errors` for what the server refuses. */
export function useSectionLabels(namespace: string) {
  const { t, i18n } = useTranslation(namespace);
  const format = useFormat();

  function errorMessage(failure: unknown): string {
    if (isNetworkFailure(failure)) return failureMessage(failure);
    const code = failureCode(failure);
    const keys = [
      code && `codes.${code}`,
      code,
      isConflictError(failure) && ["conflict", "version_conflict"],
      isForbiddenError(failure) && "forbidden",
      isNotFoundError(failure) && ["notFound", "not_found"],
      "generic",
    ];
    const known = keys.flat().find((key) => key && i18n.exists(`errors.${key}`, { ns: namespace }));
    return known ? t(`errors.${known}`) : failureMessage(failure);
  }

  return { t, format, errorMessage };
}
