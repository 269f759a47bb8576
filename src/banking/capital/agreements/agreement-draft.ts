// A new agreement as it is typed, and what each choice does to the rest of it.
import { format } from "date-fns";
import { parseBankingAmount, readMoney, toTypedAmount, toWireAmount } from "../../money/amounts";
import type { CapitalConfig } from "../agreement-service";
import type { Named } from "../capital-fields";
import type { AgreementRecoveryRecord, CapitalAgreementRequest } from "../capital-recovery";

type Scope = "specific_event" | "all_events";
type Source = CapitalAgreementRequest["repayment_source"];

export interface AgreementDraft {
  provider: Named | null;
  /**
   * Stays null for an existing recipient, and is reset whenever the provider, scope or recipient
   * type changes.
   */
  destination: Named | null;
  /** "provider": the recipient is made from the provider's destination. */
  recipientType: "provider" | "existing";
  eventScope: Scope;
  /**
   * Text as the select delivers it, empty while no event is chosen; toRequest turns it into a
   * number.
   */
  eventId: string;
  /**
   * Empty until an event, a destination or the dialog's default supplies it.
   */
  currency: string;
  contractReference: string;
  splitType: CapitalAgreementRequest["split_type"];
  /** A percentage is a number; a fixed value is typed like the maximum. */
  percentage: number | null;
  fixedValue: string;
  maximumRepayment: string;
  repaymentSource: Source;
  catchUpEnabled: boolean;
  /**
   * Wall-clock time without a zone. toRequest reads it in the browser's time zone.
   */
  catchUpFromLocal: string;
  reason: string;
  acknowledged: boolean;
}

export const offersDeposits = (config: CapitalConfig): boolean =>
  config.capitalVaultDepositFundingEnabled && config.capitalAllEventsEnabled;

/** Amounts were meant in the currency before, and the consent for the terms before. */
const AMOUNTS_CLEARED = { fixedValue: "", maximumRepayment: "", acknowledged: false };

/**
 * Builds a draft for payments of one event and, if deposits are offered, passes it through
 * withSource, so the default obeys the same rules as a later switch. With "existing" and "EUR" as
 * usual, that gives deposits, all events and "EUR"; with "provider" the currency stays empty until
 * a destination is picked.
 */
export function newDraft(config: CapitalConfig, recipientType: AgreementDraft["recipientType"], usual: string) {
  const draft: AgreementDraft = {
    ...AMOUNTS_CLEARED,
    provider: null,
    destination: null,
    recipientType,
    eventScope: "specific_event",
    eventId: "",
    currency: "",
    contractReference: "",
    splitType: "percentage",
    percentage: null,
    repaymentSource: "airwallex_payments",
    catchUpEnabled: false,
    catchUpFromLocal: "",
    reason: "",
  };
  return offersDeposits(config) ? withSource(draft, "vault_deposits", usual) : draft;
}

/** `usual`, here and below, is the dialog's default currency. */
export function withRecipientType(draft: AgreementDraft, type: AgreementDraft["recipientType"], usual: string) {
  // Returning the same draft keeps amounts and consent when the type has not changed.
  if (type === draft.recipientType) return draft;
  // An existing recipient has no destination to bring a currency, so for all events the default
  // steps in: a draft in "USD" with "EUR" as usual becomes "EUR". For a specific event the event's
  // currency remains.
  const currency = type === "existing" && draft.eventScope === "all_events" ? usual : draft.currency;
  return { ...draft, ...AMOUNTS_CLEARED, recipientType: type, destination: null, currency };
}

export function withScope(draft: AgreementDraft, eventScope: Scope, usual: string): AgreementDraft {
  // Deposits go with all events only, so the scope cannot be changed while they are the source.
  if (eventScope === draft.eventScope || draft.repaymentSource === "vault_deposits") return draft;
  // Empty means that the currency is still to come, from the event or from the provider's
  // destination.
  const currency = eventScope === "all_events" && draft.recipientType === "existing" ? usual : "";
  return { ...draft, ...AMOUNTS_CLEARED, eventScope, eventId: "", destination: null, currency };
}

export function withSource(draft: AgreementDraft, repaymentSource: Source, usual: string): AgreementDraft {
  if (repaymentSource === draft.repaymentSource) return draft;
  // Leaving deposits drops the catch-up, which is offered for deposits only, and the consent.
  // Scope, currency, destination and amounts remain valid.
  if (repaymentSource === "airwallex_payments")
    return { ...draft, repaymentSource, catchUpEnabled: false, catchUpFromLocal: "", acknowledged: false };
  // The destination is cleared below, yet a provider draft keeps its currency until the next
  // destination is picked.
  const currency = draft.recipientType === "provider" ? draft.currency : usual;
  const scope = { eventScope: "all_events", eventId: "" } as const;
  return { ...draft, ...AMOUNTS_CLEARED, ...scope, repaymentSource, destination: null, currency };
}

/** For a currency that comes with an event or a destination. */
export const withCurrency = (draft: AgreementDraft, currency: string): AgreementDraft =>
  currency === draft.currency || !draft.currency
    ? { ...draft, currency, acknowledged: false }
    : { ...draft, ...AMOUNTS_CLEARED, currency, destination: null };

/**
 * Missing or unreadable amounts never count as too high: the fixed value falls back to 0 and the
 * maximum to Infinity. Equal amounts pass, so 400 against 400 gives false and 500 against 400
 * gives true.
 */
export const isFixedTooHigh = ({ fixedValue, maximumRepayment, currency }: AgreementDraft): boolean =>
  (parseBankingAmount(fixedValue, currency) ?? 0) > (parseBankingAmount(maximumRepayment, currency) ?? Infinity);

/**
 * Expects a draft that the form has validated; the fallbacks 0 and "" mainly satisfy the types.
 * The request carries either a currency or an event id, never both, depending on the scope.
 * split_value is a string in both cases, so a percentage of 12.5 goes out as "12.5". An unreadable
 * catch-up time would make toISOString throw.
 */
export function toRequest(draft: AgreementDraft, requestId: string): CapitalAgreementRequest {
  const { currency, splitType } = draft;
  return {
    request_id: requestId,
    capital_provider_id: draft.provider?.id ?? 0,
    capital_provider_destination_id: draft.destination?.id,
    event_scope: draft.eventScope,
    ...(draft.eventScope === "all_events" ? { currency } : { event_id: Number(draft.eventId) }),
    contract_reference: draft.contractReference.trim(),
    split_type: splitType,
    split_value: splitType === "fixed" ? (toWireAmount(draft.fixedValue, currency) ?? "") : String(draft.percentage),
    maximum_repayment: toWireAmount(draft.maximumRepayment, currency) ?? "",
    repayment_source: draft.repaymentSource,
    catch_up_from: draft.catchUpEnabled ? new Date(draft.catchUpFromLocal).toISOString() : undefined,
    reason: draft.reason.trim(),
    acknowledge_non_reversible: true,
  };
}

/** A stored request for one event, begun again for all deposits. Its terms are new, so they are to be accepted anew. */
export function restartedDraft({ request, providerName, restartWith }: AgreementRecoveryRecord): AgreementDraft {
  const currency = restartWith?.accountCurrency ?? "";
  // Turns a stored decimal back into the text an amount field holds, using the currency of the new
  // destination.
  const typed = (decimal: string) => toTypedAmount(readMoney(decimal, currency));
  const isFixed = request.split_type === "fixed";
  // The catch-up time is the reverse of toRequest: the stored instant is written as local time, so
  // noon UTC appears as 13:00 in a browser one hour ahead and is sent as noon UTC again. Only the
  // split value that matches the type is filled in.
  return {
    provider: { id: request.capital_provider_id, displayName: providerName },
    destination: restartWith ?? null,
    recipientType: "provider",
    eventScope: "all_events",
    eventId: "",
    currency,
    contractReference: request.contract_reference,
    splitType: request.split_type,
    percentage: isFixed ? null : Number(request.split_value),
    fixedValue: isFixed ? typed(request.split_value) : "",
    maximumRepayment: typed(request.maximum_repayment),
    repaymentSource: "vault_deposits",
    catchUpEnabled: !!request.catch_up_from,
    catchUpFromLocal: request.catch_up_from ? format(request.catch_up_from, "yyyy-MM-dd'T'HH:mm:ss") : "",
    reason: request.reason,
    acknowledged: false,
  };
}
