import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

/** One amount that the event owes, or has paid. */
const PaymentDue = record({
  key: id,
  /** What is paid: "booking", "cost" or "purchase_order", with that record's id. */
  payableKind: text,
  payableId: text,
  payee: text,
  /** "deposit", "balance", "fee", "per_diem", "backline", "other" or "purchase_order". */
  what: text,
  /** "overdue", "due_soon", "upcoming", "no_date" or "paid". */
  state: text,
  outstandingCents: number,
  currency: text,
  dueDate: optional(text),
});
export type PaymentDue = Infer<typeof PaymentDue>;

export const PaymentsDue = record({ items: list(PaymentDue) });

export const paymentsDueQuery = (eventId: string) => ({
  ...recordQuery({ path: `event/${eventId}/payments-due`, of: PaymentsDue }),
  meta: { follows: ["talent_booking"] },
});
