import { useQuery } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { isVersionConflict, ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { fingerprint } from "@/kernel/form/useWrite";
import { noted } from "@/kit/values/sentences";
import { cutText } from "@/kit/values/cut-text";
import { toTypedAmount } from "../../money/amounts";
import { bankingKeys } from "../../banking-keys";
import { bankingListQuery, checkUnchangedAtBank } from "../../requests/banking-reads";
import { EventPayee, payeesPath } from "../../event-payees";
import { readPurpose, REFERENCE_LIMIT } from "../payment-rules";
import { moneyOf, newRow, payeeOf, type BatchRow } from "./batch-draft";

const rowOf = (payee: EventPayee) =>
  newRow({
    owed: payee,
    beneficiaryId: payee.beneficiaryId,
    recipient: payee.beneficiaryId ? payee.recipient : { name: payee.name, bankHint: "" },
    amount: toTypedAmount(payee.money),
    currency: payee.money?.currency ?? "",
    purpose: readPurpose(payee.role) ?? "other",
  });

/**
 * Whoever gets several payments reads them apart, as an agency does for its acts, or an act its fee and its per diem. What
 * tells them apart stands first, since a bank statement may show but 18 letters. What somebody may have listed twice keeps
 * one reference, which the review points out.
 */
export const withReferences = (rows: BatchRow[], eventName: string): BatchRow[] =>
  rows.map((row) => {
    const all = rows.filter(({ beneficiaryId }) => beneficiaryId && beneficiaryId === row.beneficiaryId);
    const own = all.filter(({ owed }) => owed?.name === row.owed?.name);
    const amounts = [...new Set(own.map(({ amount }) => amount))];
    const marks = [amounts.length > 1 && amounts.indexOf(row.amount) + 1, own.length < all.length && row.owed?.name];
    const mark = marks.filter(Boolean).join(" ");
    return mark && eventName ? { ...row, reference: cutText(noted(mark, eventName), REFERENCE_LIMIT) } : row;
  });

const payeesQuery = (brandId: string, eventId: string) =>
  bankingListQuery({
    key: bankingKeys.eventPayees(brandId, eventId, "to-pay"),
    path: payeesPath(eventId),
    of: EventPayee,
  });

/** A row for each of these payees whom the event still owes, as of now. */
export const usePayeeRows = (brandId: string, eventId: string, payeeIds: readonly string[]) =>
  useQuery({
    ...payeesQuery(brandId, eventId),
    select: (payees) =>
      payees.filter(({ payeeId, status }) => payeeIds.includes(payeeId) && status === "open").map(rowOf),
    enabled: payeeIds.length > 0,
    gcTime: 0,
  });

/** Whether it pays what is owed by now, or else what nobody has changed since the payee was chosen. */
function isStillOwed(row: BatchRow, payees: readonly EventPayee[]): boolean {
  const owed = payeeOf(row);
  const now = payees.find(({ payeeId }) => payeeId === owed?.payeeId);
  if (!owed || !now) return !owed;
  return (
    now.status === "open" &&
    now.beneficiaryId === owed.beneficiaryId &&
    [owed.money, moneyOf(row)].map(fingerprint).includes(fingerprint(now.money))
  );
}

/** Nobody is paid by what an event owed them before a colleague changed or settled it. */
export async function checkOwed(brandId: string, eventId: string, rows: readonly BatchRow[]): Promise<void> {
  const query = payeesQuery(brandId, eventId);
  const chosen = rows.flatMap((row) => payeeOf(row) ?? []);
  const goesBy = (payees: EventPayee[]) => rows.map((row) => isStillOwed(row, payees));
  if (!chosen.length) return;
  await checkUnchangedAtBank(query, chosen, goesBy).catch((failure: unknown) => {
    if (!isVersionConflict(failure)) throw failure;
    const { t } = getI18n();
    const number = goesBy(queryClient.getQueryData(query.queryKey) ?? []).indexOf(false) + 1;
    const message = t("vaultPayments:builder.errors.payeesChanged");
    throw new ShownFailure(t("vaultPayments:builder.errors.onPayment", { number, message }));
  });
}
