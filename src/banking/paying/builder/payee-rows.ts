import { useQuery } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { isVersionConflict, ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { fingerprint } from "@/kernel/form/useWrite";
import { noted } from "@/kit/values/sentences";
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
    recipient: { ...payee.recipient, name: payee.recipient.name || payee.name },
    amount: toTypedAmount(payee.money),
    currency: payee.money?.currency ?? "",
    purpose: readPurpose(payee.role) ?? "other",
  });

/** Whoever is paid for several of them, such as an agency for its acts, reads which payment is for whom. */
export const withReferences = (rows: BatchRow[], eventName: string): BatchRow[] =>
  rows.map((row) => {
    const isPaidForSeveral = rows.filter(({ beneficiaryId }) => beneficiaryId === row.beneficiaryId).length > 1;
    if (!isPaidForSeveral || !row.beneficiaryId || !row.owed) return row;
    const { name } = row.owed;
    return { ...row, reference: (eventName ? noted(eventName, name) : name).slice(0, REFERENCE_LIMIT) };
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
