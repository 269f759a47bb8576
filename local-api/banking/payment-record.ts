import { SECOND } from "../clock.ts";
import { bankHintOf, beneficiaryName, toAccount, type BeneficiaryRow } from "./beneficiaries.ts";
import type { Entry } from "./ledger.ts";
import type { Money } from "./money.ts";
import { exchange } from "./rates.ts";

export const PAYMENT_TAKES = 4 * SECOND;
const SWIFT_FEE = { amount: 1500, currency: "USD" };

/** `amount` and `currency` are what the recipient gets. */
export interface PaymentOrder extends Money {
  brandId: string;
  beneficiaryId: string;
  reference: string;
  /** A user's id. */
  createdBy: string;
  /** The balance that pays, where it isn't that of `currency`. */
  payFrom?: string;
  /** The recipient's first, where none is given. */
  method?: "LOCAL" | "SWIFT";
  /** "2027-03-01"; today where none is given. */
  payOn?: string;
  reason?: string;
  remarks?: string;
  purpose?: string;
  eventId?: string;
  /** The batch or the recurring payment that it belongs to. */
  sourceId?: string;
  /** The event's payees that it pays, where no batch says so. */
  payeeIds?: string[];
}

export interface PaymentPrice {
  method: "LOCAL" | "SWIFT";
  /** What leaves the balance, with the fee. */
  cost: Money;
  fee: Money;
  /** Null where nothing is converted. */
  rate: number | null;
}

export interface PaymentRow extends PaymentOrder, PaymentPrice {
  id: string;
  method: PaymentPrice["method"];
  status: "SCHEDULED" | "PROCESSING" | "PAID" | "FAILED" | "CANCELLED";
  recipientName: string;
  /** The recipient's bank details when it was drafted. It pays no others. */
  account: string;
  bankHint: string;
  createdAt: number;
  paidAt?: number;
  failure?: { code: string; message: string };
}

export function priceOf(order: PaymentOrder, recipient: BeneficiaryRow): PaymentPrice {
  const { amount, currency } = order;
  const from = order.payFrom || currency;
  const method = order.method ?? recipient.transfer_methods[0] ?? "LOCAL";
  const { sell, rate } = exchange(from, currency, "buy", amount);
  const fee = method === "SWIFT" ? exchange(from, SWIFT_FEE.currency, "buy", SWIFT_FEE.amount).sell.amount : 0;
  return {
    method,
    cost: { amount: sell.amount + fee, currency: from },
    fee: { amount: fee, currency: from },
    rate: from === currency ? null : rate,
  };
}

/** A payment that nothing has been done about yet. */
export const draftPayment = (order: PaymentOrder, recipient: BeneficiaryRow, createdAt: number) => ({
  ...order,
  ...priceOf(order, recipient),
  recipientName: beneficiaryName(recipient),
  account: toAccount(recipient),
  bankHint: bankHintOf(recipient),
  createdAt,
});

export const entryOf = ({ id, cost, fee, recipientName, eventId }: PaymentRow): Entry => ({
  type: "payment",
  amount: -cost.amount,
  currency: cost.currency,
  fee: fee.amount,
  description: recipientName,
  sourceId: id,
  eventId,
});
