import { parseBankingAmount, toWireAmount, type Money } from "../../money/amounts";
import type { PrepareBatchRequest } from "../batches/batch-service";
import type { EventPayee } from "../../event-payees";
import type { WhenToPay } from "../batches/WhenToPayField";
import { paymentProblems, type PaymentDraft } from "../payment-rules";

export const MAX_PAYMENTS = 100;
export const NAME_LIMIT = 120;
export const NOTE_LIMIT = 500;

export interface BatchRow extends PaymentDraft {
  key: string;
  recipient: { name: string; bankHint: string };
  /** Empty for the balance in the payment's own currency. */
  payFromCurrency: string;
  description: string;
  /** The event's payee for whom it was filled in, as they were when they were chosen. */
  owed?: EventPayee;
}

export interface BatchDraft extends WhenToPay {
  name: string;
  eventId: string;
  rows: BatchRow[];
}

let rowsMade = 0;

export const newRow = (values: Partial<BatchRow> = {}): BatchRow => ({
  key: `row-${++rowsMade}`,
  beneficiaryId: "",
  recipient: { name: "", bankHint: "" },
  amount: "",
  currency: "",
  payFromCurrency: "",
  reference: "",
  purpose: "",
  description: "",
  ...values,
});

export const isUntouched = (row: BatchRow): boolean =>
  !(row.beneficiaryId || row.amount || row.reference || row.description);

export const isComplete = (row: BatchRow): boolean => !Object.values(paymentProblems(row)).some(Boolean);

export function moneyOf({ amount: typed, currency }: BatchRow): Money | null {
  const amount = currency ? parseBankingAmount(typed, currency) : null;
  return amount ? { amount, currency } : null;
}

/** The event's payee whom this pays, also by their agency's account. Another sum to another account pays somebody else. */
export function payeeOf(row: BatchRow): EventPayee | undefined {
  const { owed, beneficiaryId } = row;
  const paid = moneyOf(row);
  const isOtherSum = owed?.money?.currency === paid?.currency && owed?.money?.amount !== paid?.amount;
  return owed?.beneficiaryId !== beneficiaryId && isOtherSum ? undefined : owed;
}

export function totalsOf(rows: readonly BatchRow[]): Money[] {
  const totals = new Map<string, number>();
  for (const { amount, currency } of rows.flatMap((row) => moneyOf(row) ?? []))
    totals.set(currency, (totals.get(currency) ?? 0) + amount);
  return [...totals].map(([currency, amount]) => ({ amount, currency }));
}

export const referenceOf = (row: BatchRow, { name }: BatchDraft): string => row.reference.trim() || name.trim();

/** `owingEventId` is the event whose payees the draft started with: under another event the rows pay no payees. */
export const prepareRequestOf = (draft: BatchDraft, owingEventId: string): PrepareBatchRequest => ({
  name: draft.name.trim(),
  items: draft.rows.map((row) => ({
    beneficiary_id: row.beneficiaryId,
    amount: toWireAmount(row.amount, row.currency) ?? row.amount,
    currency: row.currency,
    reference: referenceOf(row, draft),
    purpose: row.purpose,
    description: row.description.trim() || undefined,
    pay_from_currency: (row.payFromCurrency !== row.currency && row.payFromCurrency) || undefined,
    payee_id: (draft.eventId === owingEventId && payeeOf(row)?.payeeId) || undefined,
  })),
  pay_on: draft.payOn || undefined,
  event_id: draft.eventId || undefined,
});
