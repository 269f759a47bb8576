import * as v from "valibot";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  list,
  moment,
  number,
  oneOf,
  optional,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { getFormat, type Format } from "@/kernel/format/useFormat";
import { formatBankingMoney, readMoney } from "../money/amounts";

export const positiveId = v.pipe(v.number(), v.integer(), v.minValue(1));
/** Capital's ids are numbers, also in the requests that carry them. */
export const capitalId = v.pipe(field(Number), positiveId);

export const REFERENCE = /^[A-Z\d][A-Z\d._-]{2,63}$/;
export const BENEFICIARY_ID = /^[\w-]{1,128}$/;
/** The least characters of the reason for a change of account, and for any other step. */
export const LONG_REASON = 20;
export const SHORT_REASON = 10;

export const CapitalProvider = record({ id: capitalId, displayName: text, providerReference: text, legalName: text });
export type CapitalProvider = Infer<typeof CapitalProvider>;

export const CapitalProviderDestination = record({
  id: capitalId,
  displayName: text,
  destinationReference: text,
  bankCountryCode: text,
  accountCurrency: text,
});
export type CapitalProviderDestination = Infer<typeof CapitalProviderDestination>;

export const TemplateReview = record({
  currentTemplateId: optional(capitalId),
  affectedAgreements: number,
  accountEnding: text,
  /** Of the write that made the current template. */
  requestId: text,
  /** Null where all brands have been moved; not every server says. */
  ...whereSent({ openRolloutId: optional(capitalId) }),
});
export type TemplateReview = Infer<typeof TemplateReview>;

export const TemplateAnswer = record({ rollout: optional(record({ id: capitalId })) });
export type TemplateAnswer = Infer<typeof TemplateAnswer>;

const RolloutItem = record({
  id: capitalId,
  brandId: capitalId,
  brandName: text,
  /** Null where the server doesn't say. */
  state: optional(oneOf("pending", "awaiting_reconciliation", "completed")),
});
export type RolloutItem = Infer<typeof RolloutItem>;
export const Rollout = record({ id: capitalId, items: list(RolloutItem) });

/** Decimal texts in `currency`. */
export const CapitalTotals = record({
  currency: text,
  advanced: text,
  maximumRepayment: text,
  repaid: text,
  inProgress: text,
  remaining: text,
});
export type CapitalTotals = Infer<typeof CapitalTotals>;

export const CapitalRepaymentAgreement = record({
  ...CapitalTotals.fields,
  id: capitalId,
  beneficiaryId: text,
  state: text,
  brandName: text,
  providerName: text,
  eventScope: oneOf("specific_event", "all_events"),
  eventId: text,
  eventName: text,
  contractReference: text,
  splitType: oneOf("percentage", "fixed"),
  splitValue: text,
  repaymentSource: oneOf("airwallex_payments", "vault_deposits"),
  catchUpFrom: moment,
  catchUp: optional(record({ state: text, retryAt: moment })),
  reason: text,
  createdAt: moment,
  canRecordAdvances: optional(flag),
});
export type CapitalRepaymentAgreement = Infer<typeof CapitalRepaymentAgreement>;

export const CapitalAdvance = record({
  id: capitalId,
  amount: text,
  paidOn: moment,
  providerReference: text,
  reversed: flag,
});
export type CapitalAdvance = Infer<typeof CapitalAdvance>;

/** The bare figure where the server names no currency, as it may for one event's agreement. */
export function formatDecimal(decimal: string, currency: string): string {
  if (currency) return formatBankingMoney(readMoney(decimal, currency));
  return getFormat().number(toFiniteNumber(decimal), { minimumFractionDigits: decimal.split(".")[1]?.length });
}

export const formatSplit = ({ splitType, splitValue, currency }: CapitalRepaymentAgreement, format: Format): string =>
  splitType === "fixed"
    ? formatDecimal(splitValue, currency)
    : format.percent(Number(splitValue), { maximumFractionDigits: 2 });
