/*
 * Defines the payout records that the server sends, and derives their types from the same
 * definitions so that the two can't drift apart. Fields that several records have in common sit in
 * plain objects that are spread into each. CommissionStatement does more than parse: it puts the
 * payments in order, which the summary relies on to find the latest.
 */
import { listOrNone, textOr } from "@/kernel/api/fallback-fields";
import { amount, field, flag, id, moment, number, oneOf, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { exponent } from "../commission/commission-terms";

/**
 * The amount is in minor units and can't be read alone: formatting it takes the currency and the
 * exponent as well.
 */
export const ReadyAmount = record({ amountMinor: amount, currency: text, exponent });
export type ReadyAmount = Infer<typeof ReadyAmount>;

export const PayoutActor = record({ kind: oneOf("person", "orin", "support", "system"), name: text });
export type PayoutActor = Infer<typeof PayoutActor>;

/**
 * Not a record itself, so that it can be spread beside toStatus here and beside toState in the
 * sign-offs.
 */
export const historyFields = { createdAt: moment, reason: text, actor: PayoutActor };

export const StatementHistoryEntry = record({ toStatus: text, ...historyFields });
export type StatementHistoryEntry = Infer<typeof StatementHistoryEntry>;

/** One payment made against a statement. */
const PayoutAttempt = record({
  id,
  attempt: optional(number),
  method: text,
  state: text,
  amountMinor: optional(number),
  display: text,
  paidOn: moment,
  reference: text,
  failure: optional(record({ code: text, text })),
  createdAt: moment,
});
export type PayoutAttempt = Infer<typeof PayoutAttempt>;

const StatementTax = record({ rate: text, amountMinor: amount });

/**
 * A change here affects both the rows of the list and the full statement.
 */
const statementFields = {
  id,
  brandId: text,
  brandName: text,
  status: textOr("open"),
  currency: text,
  exponent,
  person: optional(record({ customerId: id, name: text, email: text })),
  /** Unknown until the statement is approved. */
  totalMinor: optional(number),
  approvedAt: moment,
};

/**
 * Unlike in the full statement, the commission is optional here, so the list has to cope with a
 * row that has neither a total nor a commission.
 */
export const CommissionStatementRow = record({
  ...statementFields,
  commissionMinor: optional(number),
  paidAt: moment,
  invoiceNumber: text,
  payoutState: text,
});
export type CommissionStatementRow = Infer<typeof CommissionStatementRow>;

/**
 * The shape as sent, with payouts in whatever order they come. Only CommissionStatement uses it;
 * views get the reworked form.
 */
const SentStatement = record({
  ...statementFields,
  kind: text,
  version: number,
  commissionMinor: amount,
  tax: optional(StatementTax),
  taxPreview: optional(StatementTax),
  period: record({ from: moment, to: moment }),
  lineCount: number,
  eventCount: number,
  payouts: listOrNone(PayoutAttempt),
  invoice: optional(record({ number: text, issuedOn: moment, status: text })),
  source: text,
  approvedBy: optional(PayoutActor),
  history: listOrNone(StatementHistoryEntry),
  canApprove: flag,
  canCancel: flag,
});

/** One person's commission in one currency, from events that are signed off. */
export const CommissionStatement = field((value) => {
  // Takes payouts out of the rest, so that the result holds the list once, under the name
  // payments.
  const { payouts, ...statement } = parse(SentStatement, value);
  // A missing attempt number counts as 0 and goes first: attempts 2, none, 1 end up as none, 1, 2.
  // Equal numbers keep the order in which they were sent, as the sort is stable.
  const inOrder = (one: PayoutAttempt, other: PayoutAttempt) => (one.attempt ?? 0) - (other.attempt ?? 0);
  return { ...statement, payments: payouts.toSorted(inOrder) };
});
export type CommissionStatement = Infer<typeof CommissionStatement>;

/** One event's share of a statement. */
export const StatementEventLine = record({
  eventId: id,
  eventName: text,
  eventStart: moment,
  tickets: number,
  earnedMinor: amount,
  reversedMinor: amount,
  adjustedMinor: amount,
  netMinor: amount,
  hasReversalsOfEarlierStatements: flag,
});
export type StatementEventLine = Infer<typeof StatementEventLine>;

/**
 * An event without a name goes by its id, so 101 becomes "#101".
 */
export const eventNameOf = ({ eventId, eventName }: { eventId: string; eventName: string }): string =>
  eventName || `#${eventId}`;
