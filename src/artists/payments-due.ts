import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

const Payment = record({
  id,
  amountCents: number,
  currency: text,
  paidOn: text,
  method: text,
  reference: text,
  /** Why it was reversed, if it was. */
  reversedReason: optional(text),
  /** What the bank itself has paid can't be taken back by a note. */
  reversible: trueUnlessDenied,
});
export type Payment = Infer<typeof Payment>;

/** One amount that the event owes, or has paid. */
const PaymentDue = record({
  key: id,
  /** What is paid; a recorded payment names it by these two. */
  payableKind: text,
  payableId: text,
  payee: text,
  /** The act that it is for, where somebody else is paid. */
  performerName: text,
  /** "deposit", "balance", "fee", "per_diem", "backline", "other" or "purchase_order". */
  what: text,
  /** "overdue", "due_soon", "upcoming", "no_date", "in_payment" or "paid". */
  state: text,
  outstandingCents: number,
  totalCents: optional(number),
  currency: text,
  dueDate: optional(text),
  /** The cost that can be removed, so that this is owed no more. */
  costId: optional(id),
  /** What the agent has sent for it, and what was agreed where that differs. */
  invoice: optional(record({ number: text, agreedCents: optional(number), agreedCurrency: text })),
  payments: list(Payment),
});
export type PaymentDue = Infer<typeof PaymentDue>;

/** Those that weren't reversed: none while all of it is still owed, whatever the payments themselves say. */
export const paymentsOf = ({ payments, outstandingCents: owed, totalCents }: PaymentDue): Payment[] =>
  owed > 0 && owed === totalCents ? [] : payments.filter(({ reversedReason }) => !reversedReason);

/** Where it was agreed in another currency when it was paid, what is left of it says how much that was. */
export function paidOf(owed: PaymentDue): number {
  const made = paymentsOf(owed);
  return made.some(({ currency }) => currency && currency !== owed.currency)
    ? Math.max((owed.totalCents ?? 0) - owed.outstandingCents, 0)
    : made.reduce((sum, { amountCents }) => sum + amountCents, 0);
}

const PaymentTotals = record({ currency: text, outstandingCents: number, overdueCents: number, paidCents: number });

const PaymentsDue = record({ items: list(PaymentDue), totals: list(PaymentTotals) });

const meta = { follows: ["talent_booking", "offer", "booking_cost", "purchase_order", "vendor_thread", "payment"] };

const PAYING_READ_MS = 5000;

export const paymentsDueQuery = (eventId: string) => ({
  ...recordQuery({ path: `event/${eventId}/payments-due`, of: PaymentsDue }),
  meta,
  // The bank doesn't tell the event what it has paid.
  staleTime: 0,
  refetchInterval: ({ state: { data } }: { state: { data?: Infer<typeof PaymentsDue> } }) =>
    !!data?.items.some(({ state }) => state === "in_payment") && PAYING_READ_MS,
});

const CommitmentTotals = record({
  totals: list(
    record({ currency: text, totalCents: number, ordersCents: number, costsCents: number, hireCents: number }),
  ),
});

/** What the event has agreed to pay, paid or not. */
export const commitmentsQuery = (eventId: string) => ({
  ...recordQuery({ path: `event/${eventId}/purchase-orders/commitments`, of: CommitmentTotals }),
  meta,
});
