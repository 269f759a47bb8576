import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { required } from "@/kernel/api/fallback-fields";
import {
  flag,
  id,
  moment,
  number,
  optional,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { readPages } from "@/kernel/cache/queries";
import { timeOf } from "@/kernel/format/dates";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { periodDays } from "@/kit/date-picker/period";
import { money } from "../../money/amounts";
import { bankRecord } from "../../money/bank-record";
import { bankingKey } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath, bankingQuery } from "../../requests/banking-reads";
import { announceRequest, settleListed } from "../../requests/request-ids";
import type { BankingAttempt } from "../../useBankingWrite";
import { batchesQuery } from "../batches/batch-service";
import type { TransferRequest } from "./transfer-draft";

const POLL_MS = 3000;

/** `amount` is what the recipient gets; `source` is what leaves the balance, with the fee. */
const PRICE = { amount: money, source: money, fee: money, rate: optional(number) };

const Transfer = bankRecord(
  {
    id,
    status: text,
    beneficiaryId: text,
    recipient: record({ name: text, bankHint: text }),
    ...PRICE,
    transferMethod: text,
    transferDate: text,
    reference: text,
    reason: text,
    remarks: text,
    batchId: optional(id),
    failure: record({ message: text }),
    createdBy: record({ name: text }),
    createdAt: moment,
    paidAt: moment,
  },
  { otherNames: { id: "transferId", amount: "transferAmount" } },
);
export type Transfer = Infer<typeof Transfer>;

const pathOf = (transferId: string) => `transfers/${encodeURIComponent(transferId)}`;

export const pollWhileOnTheirWay = (transfers: readonly (Transfer | undefined)[]) =>
  transfers.some((transfer) => transfer?.status === "PROCESSING") && POLL_MS;

export const transfersQuery = (brandId: string, params?: { status: string }) =>
  bankingPagedQuery({
    key: bankingKey("transfers", params ? "waiting" : "list")(brandId),
    path: "transfers",
    of: Transfer,
    params,
    toParams: ({ period, ...rest }) => ({ ...rest, ...periodDays(period ?? "") }),
  });

const DAY_MS = 24 * 3600_000;

const isRecent = ({ createdAt }: Pick<Transfer, "createdAt">) => Date.now() - timeOf(createdAt) < 28 * DAY_MS;

/** An invoice is paid once, while what has no number, such as rent, comes again next month. */
const isPaidOnce = (transfer: Transfer) => /\d/.test(transfer.reference) || isRecent(transfer);

/** Its event is empty where it names none, and unknown where its batch is long past. */
export type SettledTransfer = Transfer & { eventId?: string; isInvoice?: boolean };

/** The latest payments, in pages of which the last one ends before the recent ones do. */
function recentTransfersQuery(brandId: string): ReturnType<typeof transfersQuery> {
  const all = transfersQuery(brandId);
  return {
    ...all,
    async fetchPage(request, signal) {
      const page = await all.fetchPage(request, signal);
      const last = page.rows.at(-1);
      const mayGoOn = !!last && isRecent({ createdAt: last.transferDate || last.createdAt });
      return { ...page, hasMore: page.hasMore && mayGoOn };
    },
  };
}

/** The latest payments that nobody means to make again. It never asks for the security check. */
export function settledTransfersQuery(brandId: string) {
  const latest = recentTransfersQuery(brandId);
  return queryOptions({
    queryKey: [...latest.key, "settled"],
    async queryFn({ signal }): Promise<SettledTransfer[]> {
      const [transfers, batches] = await Promise.all([
        readPages(latest, signal),
        batchesQuery(brandId)
          .fetchPage({ page: 1, pageSize: 100 }, signal)
          .then(
            (page) => page.rows,
            () => [],
          ),
      ]);
      const batchOf = new Map(batches.map((batch) => [batch.batchId, batch]));
      return transfers
        .filter((transfer) => !/^(CANCELLED|FAILED|APPROVAL_REJECTED)$/i.test(transfer.status) && isPaidOnce(transfer))
        .map((transfer) => {
          const batch = batchOf.get(transfer.batchId ?? "");
          const eventId = batch || !transfer.batchId ? (batch?.event.eventId ?? "") : undefined;
          // A reference that nobody typed holds the batch's name, such as "80s Night".
          const isInvoice = /\d/.test(transfer.reference) && !(batch?.name && transfer.reference.includes(batch.name));
          return { ...transfer, eventId, isInvoice };
        });
    },
    initialData: [],
    initialDataUpdatedAt: 0,
  });
}

type Payment = Pick<Transfer, "beneficiaryId" | "reference">;

/** "INV-2044" and "inv 2044" are one invoice. */
const spelledAlike = (reference: string) => reference.toLowerCase().replace(/[^\p{L}\p{N}]/gu, "");

/** The same for payments that say the same. */
export const paymentKey = ({ beneficiaryId, reference }: Payment, amount?: Transfer["amount"]): string =>
  JSON.stringify([beneficiaryId, spelledAlike(reference), amount?.amount, amount?.currency]);

/** What two people who pay one invoice both write, as in "RE 4711" and "Invoice 4711". A year alone isn't enough. */
function invoiceNumberIn(reference: string): string {
  const numbers = reference.match(/\d+/g) ?? [];
  return numbers.some((digits) => /^(?!20[23]\d$)\d{3}/.test(digits)) ? numbers.join(" ") : "";
}

type Wanted = Payment & { eventId?: string | null };

/**
 * The number may also be a customer's, which comes again next month. An event goes on owing what was paid without naming
 * it, as where somebody pays for all of a month's shows together. A resident gets the same fee for each of them.
 */
function seemsToBe(transfer: SettledTransfer, payment: Wanted, amount?: Transfer["amount"]): boolean {
  const { eventId, isInvoice } = transfer;
  const number = invoiceNumberIn(transfer.reference);
  const isSameInvoice = number && number === invoiceNumberIn(payment.reference);
  const isOneForEvent = eventId !== undefined && !eventId !== !payment.eventId;
  const isOtherShow = eventId && payment.eventId && eventId !== payment.eventId;
  if (isOtherShow && !isInvoice && !isSameInvoice) return false;
  const isSame = isRecent(transfer) && (isSameInvoice || isOneForEvent);
  const sent = isSame ? { ...transfer, reference: payment.reference } : transfer;
  return paymentKey(sent, transfer.amount) === paymentKey(payment, amount);
}

/** Whether it seems to be made already. Wages that have come every week come again. */
export function isAmong(transfers: readonly SettledTransfer[], payment: Wanted, amount?: Transfer["amount"]): boolean {
  const alike = transfers.filter((transfer) => seemsToBe(transfer, payment, amount));
  const times = alike.map(({ createdAt }) => timeOf(createdAt));
  const last = Math.max(...times);
  const areWeekly = Date.now() - last > 5 * DAY_MS && times.some((time) => last - time > 5 * DAY_MS);
  return alike.some(({ isInvoice }) => isInvoice || !areWeekly);
}

export const transferQuery = (brandId: string, transferId: string) =>
  bankingQuery({ key: bankingKey("transfers", "detail")(brandId, transferId), path: pathOf(transferId), of: Transfer });

const TransferCheck = bankRecord(
  { valid: required(flag), message: text, ...PRICE },
  { otherNames: { amount: "transferAmount" } },
);
export type TransferCheck = Infer<typeof TransferCheck>;

/** Asks the bank whether it would make the payment that goes out under the same id. Nothing moves. */
export async function checkTransfer(
  brandId: string,
  request: TransferRequest,
  attempt: BankingAttempt,
  fallback: string,
) {
  const { creates, identity } = TRANSFER_CREATE;
  const body = { ...request, request_id: announceRequest(creates, brandId, identity(request)) };
  const check = readAnswer(
    TransferCheck,
    await apiClient.post(bankingPath(brandId, "transfers/validate"), body, attempt),
  );
  if (!check.valid) throw new ShownFailure(check.message || fallback);
  return check;
}

export async function createTransfer(brandId: string, request: TransferRequest, attempt: BankingAttempt) {
  const body = { ...request, request_id: attempt.requestId };
  return readAnswer(Transfer, await apiClient.post(bankingPath(brandId, "transfers"), body, attempt));
}

/** Entered again after a lost answer, it is the same payment even where its words differ. */
export const TRANSFER_CREATE = {
  creates: "transfer",
  identity: (request: TransferRequest) => [request.beneficiary_id, request.transfer_amount, request.transfer_currency],
  madeAt: ({ createdAt }: Transfer) => createdAt,
};

/** With a payment in the list before them, a user who enters one like it wants another. */
export const settleListedTransfers = (brandId: string, listed: readonly Transfer[]) =>
  settleListed(TRANSFER_CREATE.creates, brandId, listed, ({ beneficiaryId, amount }) =>
    amount ? [beneficiaryId, minorToDecimal(amount.amount, amount.currency), amount.currency] : [],
  );

/** Answers how it stands: the bank may take a while, and may be too late. */
export async function cancelTransfer(brandId: string, transferId: string, attempt: BankingAttempt): Promise<string> {
  const answer = await apiClient.post(bankingPath(brandId, `${pathOf(transferId)}/cancel`), {}, attempt);
  return readSaved(Transfer, answer, { status: "CANCELLED" }).status;
}

export const fetchConfirmation = (brandId: string, transferId: string, { headers }: BankingAttempt) =>
  apiClient.post<Blob>(
    bankingPath(brandId, `${pathOf(transferId)}/confirmation`),
    {},
    { headers, responseType: "blob" },
  );
