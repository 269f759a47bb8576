/*
 * Turns a failed request into a code that screens can branch on and a text that they can show.
 * `readFailure` does the reading that both areas share, each parser then adds its own rules, and
 * `textFor` picks the wording from the resulting code.
 */
import { getI18n } from "react-i18next";
import { failureCode, failureDetails, failureMessage, failureStatus } from "@/kernel/api/failures";
import { readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { camelCase } from "@/kit/values/camel-case";

const COMMISSION_CODES = ["version_conflict", "not_available", "structure_is_default", "structure_archived"];

/**
 * A code is recognised only if it is listed, and its text is looked up under its camel-case name.
 * One without a text falls back to the generic message.
 */
const PAYOUT_CODES = [
  "version_conflict",
  "statement_not_found",
  "statement_not_open",
  "recipient_not_found",
  "not_available",
  "not_allowed",
  "event_on_open_statement",
  "event_on_approved_statement",
  "statement_has_other_events",
  "sign_off_warning",
  "reason_required",
  "cooling_down",
  "own_details",
  "owner_only",
];

/**
 * Consulted only when the server's code isn't in the caller's list. So a 422 with
 * `structure_is_default` keeps that code for commission but reads as "invalid" for payouts.
 */
const CODES_BY_STATUS: Partial<Record<number, string>> = { 400: "invalid", 403: "forbidden", 422: "invalid" };

/**
 * A failure without a status counts as 0, which no status rule matches. `error` may hold a code or
 * a sentence: only a text with whitespace becomes `message`.
 */
function readFailure(failure: unknown, known: string[]) {
  const status = failureStatus(failure) ?? 0;
  const { field, error } = failureDetails(failure);
  return {
    status,
    code: known.find((code) => code === failureCode(failure)) ?? CODES_BY_STATUS[status] ?? null,
    field: readText(field) ?? null,
    message: typeof error === "string" && /\s/.test(error) ? error : null,
  };
}

/** Here every 409 is a conflict, whatever its body says. */
export function parsePromoterCommissionError(failure: unknown) {
  const read = readFailure(failure, COMMISSION_CODES);
  return read.status === 409 ? { ...read, code: "version_conflict" } : read;
}

/** There is no commission here, or not for this user. */
export const isCommissionRefused = (failure: unknown): boolean =>
  ["not_available", "forbidden"].includes(parsePromoterCommissionError(failure).code ?? "");

/**
 * Unlike commission, a 409 isn't forced into a conflict here: an unlisted code leaves null. A 429
 * becomes "rate_limited" only if no listed code, such as "cooling_down", came with it.
 */
export function parsePayoutFailure(failure: unknown) {
  const read = readFailure(failure, PAYOUT_CODES);
  const { data = null, ready_at, count } = failureDetails(failure);
  return {
    ...read,
    code: read.code ?? (read.status === 429 ? "rate_limited" : null),
    readyAt: readText(ready_at ?? readRecord(data).ready_at) ?? null,
    data,
    count: toFiniteNumber(count),
  };
}
export type PayoutFailure = ReturnType<typeof parsePayoutFailure>;

function textFor(failure: unknown, code: string | null): string {
  const { t } = getI18n();
  // The server's own words say more than "some details aren't right".
  if (!code || code === "invalid") return failureMessage(failure, t(`promoterCommission:errors.${code ?? "generic"}`));
  const name = code === "structure_is_default" ? "structureIsDefaultGeneric" : camelCase(code);
  return t([`promoterCommission:errors.${name}`, "promoterCommission:errors.generic"]);
}

/** For a write's `failure`. */
export const commissionErrorText = (failure: unknown): string =>
  textFor(failure, parsePromoterCommissionError(failure).code);

export const payoutErrorText = (failure: unknown): string => textFor(failure, parsePayoutFailure(failure).code);
