import { readRecord } from "@/kernel/api/loose-values";
import { field, id, list, moment, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { wordOf } from "@/kit/values/word-of";
import { moneyList, readMoney } from "../money/amounts";

export const PAYOUT_PURPOSES = ["performer", "supplier", "venue", "staff", "refund", "other"] as const;
export type PayoutPurpose = (typeof PAYOUT_PURPOSES)[number];

const Person = record({ id: optional(id), name: text });

const ItemFields = record({
  beneficiaryId: text,
  recipient: record({ name: text, bankHint: text }),
  payFromCurrency: text,
  reference: text,
  purpose: text,
  description: text,
  status: text,
  transferId: optional(id),
  failure: record({ message: text }),
});

/** One payment of a batch; `money` is what the recipient gets. */
export const PayoutItem = field((value) => {
  const { amount, currency } = readRecord(value);
  return { ...parse(ItemFields, readRecord(value)), money: readMoney(amount, currency) };
});
export type PayoutItem = Infer<typeof PayoutItem>;

/** Payments that are prepared together and sent later. A list's answer has no `items` and no `history`. */
export const PayoutBatch = record({
  batchId: id,
  name: text,
  status: text,
  version: number,
  totals: moneyList,
  itemCount: optional(number),
  event: record({ eventId: optional(id), name: text }),
  /** "2027-03-01"; empty where the bank pays as soon as the batch is sent. */
  payOn: text,
  preparedBy: Person,
  createdAt: moment,
  items: list(PayoutItem),
  history: list(record({ action: text, by: Person, at: moment })),
});
export type PayoutBatch = Infer<typeof PayoutBatch>;

export const BATCH_STATUSES = [
  "ready",
  "awaiting_approval",
  "scheduled",
  "sending",
  "paid",
  "partly_paid",
  "failed",
  "cancelled",
] as const;

const isBeingSent = (status: string) => /^(sending|processing|in_progress)$/.test(wordOf(status));

const OUTCOMES =
  `paid sent delivered done complete completed finished executed processed settled success successful succeeded
  failed error rejected refused declined returned refunded approval_rejected`.split(/\s+/);

/** Whether this word says that money has gone, or that it couldn't. What is approved or overdue is still to be paid. */
const isOutcome = (status: string) => OUTCOMES.includes(wordOf(status).replace(/^part(ial)?ly_/, ""));

const isCalledOff = (status: string) => /^(cancel|expire|stop)/.test(wordOf(status));

/** Whether a payment may still go to the account that its recipient has by now. */
export const isStillToBePaid = (status: string): boolean =>
  ![isBeingSent, isOutcome, isCalledOff].some((isSo) => isSo(status));

/** The bank has words of its own: with one that tells no more, a batch is "prepared" and may be sent, or is "over". */
export function batchStanding({ status, items }: Pick<PayoutBatch, "status" | "items">) {
  const known = BATCH_STATUSES.find((each) => each === wordOf(status));
  if (known) return known;
  const states = [status, ...items.map((item) => item.status)];
  if (states.some(isBeingSent)) return "sending";
  return isCalledOff(status) || states.some(isOutcome) ? "over" : "prepared";
}

export const batchAddress = (brandId: string, batchId: string): string =>
  `/brand/${brandId}/banking/payment-batches/${encodeURIComponent(batchId)}`;

/** The builder, filled with these of the people that an event still owes. */
export const payPayeesAddress = (brandId: string, eventId: string, payeeIds: readonly string[]): string =>
  `/brand/${brandId}/banking/payment-batches/new?${new URLSearchParams({ event: eventId, payees: payeeIds.join(",") })}`;
