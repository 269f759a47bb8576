/*
 * Reads, prepares, prices, sends and cancels payout batches, and turns refusals into text for the
 * user. Quote, send and cancel share `actOn`, which also writes newer copies of the batch into the
 * cache entry that `usePaymentBatch` reads. Sending and cancelling pass on the version the user
 * saw, so that a batch changed in the meantime can be refused.
 */
import { useQuery } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureDetails } from "@/kernel/api/failures";
import { readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import { list, moment, number, optional, parse, readAnswer, record, type Infer } from "@/kernel/api/record";
import { keepHigherVersion } from "@/kernel/cache/patch";
import { looksAgainAfter, queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { timeOf } from "@/kernel/format/dates";
import { money, moneyList } from "../../money/amounts";
import { errorItem } from "../../banking-errors";
import { vaultPaymentsKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingGet, bankingPath } from "../../requests/banking-reads";
import { batchStanding, PayoutBatch } from "../payout-batch";
import type { BankingAttempt } from "../../useBankingWrite";

const PATH = "payout-batches";
const POLL_MS = 5000;

const Answer = record({ item: PayoutBatch });
/**
 * Encoding keeps an id with a slash or a question mark within its own path segment.
 */
const pathOf = (batchId: string) => `${PATH}/${encodeURIComponent(batchId)}`;

/**
 * Gives 5000 or false, the two forms that `refetchInterval` takes for polling and not polling.
 * Undefined entries are skipped, as a single batch has no data before its first answer.
 */
export const pollWhileSending = (batches: readonly (PayoutBatch | undefined)[]) =>
  batches.some((batch) => batch && batchStanding(batch) === "sending") && POLL_MS;

export const batchesQuery = (brandId: string) =>
  bankingPagedQuery({ key: vaultPaymentsKeys.batchList(brandId), path: PATH, of: PayoutBatch });

export function usePaymentBatch(brandId: string, batchId: string) {
  const queryKey = vaultPaymentsKeys.batch(brandId, batchId);
  return useQuery({
    queryKey,
    queryFn: async ({ signal }) =>
      readAnswer(Answer, await bankingGet(brandId, pathOf(batchId), { signal, queryKey })).item,
    // A poll begun before a write may answer after it; comparing versions keeps that older answer
    // from replacing the newer batch.
    structuralSharing: (cached, incoming) =>
      keepHigherVersion(cached as PayoutBatch | undefined, incoming as PayoutBatch),
    // Polling while sending is asked for just when `looksAgainAfter` gives nothing.
    refetchInterval: (query) => looksAgainAfter(query) || pollWhileSending([query.state.data]),
    refetchOnWindowFocus: true,
    retry: false,
  });
}

export interface PrepareBatchRequest {
  name: string;
  items: Record<string, string | undefined>[];
  pay_on?: string;
  event_id?: string;
}

export async function prepareBatch(brandId: string, request: PrepareBatchRequest, attempt: BankingAttempt) {
  // The id comes from the attempt, so a repeat with the same attempt carries the same
  // `request_id`.
  const body = { ...request, request_id: attempt.requestId };
  return readAnswer(Answer, await apiClient.post(bankingPath(brandId, PATH), body, attempt)).item;
}

/** Whether it succeeds or not, `usePaymentBatch` then shows where the batch stands. */
async function actOn(brandId: string, { batchId }: PayoutBatch, action: string, body: object, attempt: BankingAttempt) {
  const queryKey = vaultPaymentsKeys.batch(brandId, batchId);
  function store(copy: unknown) {
    const batch = parse(optional(PayoutBatch), copy);
    // A copy of another batch, or one without payments, is ignored, so neither can replace the
    // full batch on screen.
    if (batch?.batchId === batchId && batch.items.length) queryClient.setQueryData(queryKey, batch);
  }
  try {
    const answer = await apiClient.post(bankingPath(brandId, `${pathOf(batchId)}/${action}`), body, attempt);
    // The `item` in a quote's answer is a price and not a batch.
    if (action !== "quote") store(readRecord(answer.data).item);
    return answer;
  } catch (failure) {
    store(errorItem(failure));
    // The failure may have carried no batch to store, so the entry is also read again. This is not
    // awaited, and the caller gets the failure without delay.
    void refresh({ queryKey });
    throw failure;
  }
}

/** A batch as the user saw it, and the day to pay where one is chosen. */
export interface Sending {
  batch: PayoutBatch;
  payOn?: string;
}

export const sendBatch = (brandId: string, { batch, payOn }: Sending, attempt: BankingAttempt) =>
  actOn(brandId, batch, "send", { expected_version: batch.version, pay_on: payOn }, attempt);

export const cancelBatch = (brandId: string, batch: PayoutBatch, attempt: BankingAttempt) =>
  actOn(brandId, batch, "cancel", { expected_version: batch.version }, attempt);

const PayoutBatchQuote = record({
  /** In the order of the batch's payments. */
  items: list(record({ source: money, fee: money, rate: optional(number) })),
  totals: moneyList,
  fees: moneyList,
  createdAt: moment,
  expiresAt: moment,
});

export async function quoteBatch(brandId: string, { batch, payOn }: Sending, attempt: BankingAttempt) {
  const answer = await actOn(brandId, batch, "quote", { pay_on: payOn }, attempt);
  const { item } = readAnswer(record({ item: PayoutBatchQuote }), answer);
  // A price created at 10:00:00 that expires at 10:01:00 holds for 60,000 ms, counted below from
  // the moment the answer arrives here. If either time is NaN the sum is falsy, so `expiresAt` is
  // tried on its own, and then null, meaning no known end.
  const holdsFor = timeOf(item.expiresAt) - timeOf(item.createdAt);
  // The bank's clock may differ from this machine's.
  return { ...item, payOn, heldUntil: Date.now() + holdsFor || timeOf(item.expiresAt) || null };
}
/**
 * `payOn` records the day that was priced, for the send dialog to compare with its form.
 */
export type PayoutBatchQuote = Infer<typeof PayoutBatchQuote> & { payOn?: string; heldUntil: number | null };

/**
 * The prefix of a key matters: texts under `send.` are about the batch as a whole, and
 * `batchFailureText` never gives them a payment number. A code that is not listed yields
 * undefined, which leaves the wording to the caller.
 */
const FAILURE_TEXTS = new Map<string | undefined, string>([
  ["BENEFICIARY_NOT_FOUND", "builder.errors.recipientGone"],
  ["EVENT_NOT_FOUND", "builder.errors.eventGone"],
  ["NOT_OWNER_OR_ADMIN", "builder.errors.notOwnerOrAdmin"],
  ["VALIDATION_FAILED", "builder.errors.checkPayment"],
  ["RECIPIENT_REVIEW_REQUIRED", "builder.errors.recipientReview"],
  ["RECIPIENT_CANNOT_RECEIVE", "builder.errors.recipientCannotReceive"],
  ["RECIPIENT_CURRENCY_MISMATCH", "builder.errors.recipientCurrency"],
  ["RECIPIENT_CHECK_UNAVAILABLE", "builder.errors.recipientCheckUnavailable"],
  ["PAYEES_CHANGED", "builder.errors.payeesChanged"],
  ["RECIPIENT_CHANGED", "builder.errors.recipientChanged"],
  ["BATCH_NOT_QUOTABLE", "send.errors.notQuotable"],
  ["PAY_ON_LOCKED", "send.errors.payOnLocked"],
  ["PAY_ON_INVALID", "send.errors.payOnInvalid"],
  ["VERSION_CONFLICT", "detail.conflict"],
  ["SECOND_PERSON_REQUIRED", "detail.youPrepared"],
  ["TRANSFERS_PAUSED", "recurring.errors.transfersPaused"],
]);

/**
 * Our words for a refusal that we know, with the number of the payment that it is about. `prepared` is the batch, once
 * there is one: nobody in it can be chosen again until it is cancelled.
 */
export function batchFailureText(failure: unknown, prepared?: object): string | undefined {
  const { t } = getI18n();
  const code = failureCode(failure);
  const key = prepared && code === "PAYEES_CHANGED" ? "detail.payeesChanged" : FAILURE_TEXTS.get(code);
  const message = key && t(`vaultPayments:${key}`);
  const index = toFiniteNumber(failureDetails(failure).item_index);
  // `item_index` counts from 0, so RECIPIENT_CHANGED with index 2 is told as payment 3. Without an
  // index the message stands alone.
  if (!message || index === null || key?.startsWith("send.")) return message;
  return t("vaultPayments:builder.errors.onPayment", { number: index + 1, message });
}
