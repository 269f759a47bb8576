import { getI18n } from "react-i18next";
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import type { Loadable } from "@/kit/status/LoadState";
import { commissionErrorText } from "../commission/commission-failures";
import { inWords } from "../commission/load-failure";

export function parsePromoterApplicationError(failure: unknown) {
  const status = failureStatus(failure);
  const code = failureCode(failure);
  if (code === "list_changed") return code;
  if (status === 409) return "version_conflict";
  if (status === 403) return code === "not_available" || code === "brand_scope_not_allowed" ? code : "forbidden";
  if (code === "audit_unavailable") return code;
  if (status === 404) return "not_found";
  if (code === "message_required") return code;
  if (status === 400 && failureDetails(failure).field === "questions") return "questions_invalid";
  if (status === 400 && code === "too_many") return code;
  return status === 400 || status === 422 ? "invalid" : undefined;
}

const TEXTS: Partial<Record<string, string>> = {
  forbidden: "errors.forbidden",
  brand_scope_not_allowed: "errors.brandScope",
  not_found: "errors.notFound",
  audit_unavailable: "errors.auditUnavailable",
  too_many: "errors.tooMany",
  list_changed: "errors.listChanged",
  not_available: "errors.notAvailableBody",
  message_required: "ask.noteMissing",
  questions_invalid: "ask.questionsInvalid",
};

const textKeyOf = (failure: unknown) => TEXTS[parsePromoterApplicationError(failure) ?? ""];

export function applicationFailureText(failure: unknown): string {
  // Of the commission that an approval was to come with.
  if (failureCode(failure) === "structure_archived") return commissionErrorText(failure);
  return getI18n().t(`promoterApplications:${textKeyOf(failure) ?? "errors.generic"}`);
}

/** For `LoadState`: a refusal with a text of its own is told by it. */
export const inApplicationWords = <Data>(query: Loadable<Data>): Loadable<Data> =>
  inWords(query, textKeyOf(query.error) && applicationFailureText(query.error));
