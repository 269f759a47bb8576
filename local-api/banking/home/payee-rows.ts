// Whom an event has to pay, as the bank keeps them.
import { sum } from "../../rows.ts";
import { convert, convertIfKnown } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { beneficiaries, type BeneficiaryRow } from "../beneficiaries.ts";
import { callOffPayment, payeePaymentOf } from "../batches.ts";
import type { Money } from "../money.ts";

export interface Owed extends Money {
  id: string;
  eventId: string;
  name: string;
  role: string;
  beneficiaryId?: string;
  source?: "talent_booking" | "vendor_booking";
}

export interface PayeeRow extends Owed {
  version: number;
  status: "open" | "paid_elsewhere" | "removed";
  note?: string;
  suggestionId?: string;
  /** What was owed when it was suggested. The team may pay more or less, or in another currency. */
  suggested?: number;
  suggestedIn?: string;
  /** What was owed beside it, by a later day. */
  dueLater?: number;
  /** The payment whose failure someone has dealt with. */
  reopenedAfter?: string;
  updated?: { by: { name: string }; at: number };
}

const owed = (id: string, eventId: string, name: string, role: string, amount: number, beneficiaryId?: string) => ({
  id,
  eventId,
  name,
  role,
  amount,
  beneficiaryId,
  currency: "GBP",
});

export const payees = table<PayeeRow>(() =>
  [
    owed("1", "101", "Brightwire", "supplier", 96_000, "ben_2"),
    owed("2", "101", "Old Market Print", "supplier", 18_500, "ben_12"),
    owed("3", "101", "Door team", "staff", 32_000),
    owed("4", "107", "Nadia Rahman", "staff", 28_000, "ben_4"),
    owed("5", "107", "Quayside Properties", "venue", 65_000, "ben_1"),
  ].map((row) => ({
    ...row,
    version: 1,
    status: "open",
    // The posters that were ordered.
    suggestionId: row.id === "2" ? "purchase_order-2" : undefined,
  })),
);

export function payeeStatusOf(world: World, row: PayeeRow) {
  const { status, payment } = payeePaymentOf(world, row.id) ?? {};
  if (status === "paid") return "paid";
  if (status && status !== "failed" && status !== "cancelled") return "in_payment";
  return row.status === "open" && status === "failed" && payment?.id !== row.reopenedAfter
    ? "payment_failed"
    : row.status;
}

/** Whom the team has listed itself, such as the crew, until they are paid. */
export const listedToPay = (world: World, eventId: string): PayeeRow[] =>
  payees(world).all(
    (row) => row.eventId === eventId && !row.suggestionId && !/^(paid|remov)/.test(payeeStatusOf(world, row)),
  );

/** Somebody has paid this much of it without the bank. */
export function payElsewhere(world: World, row: PayeeRow, amount: number, by: { name: string }): void {
  const { id: _, ...owed } = row;
  if (amount < row.amount) payees(world).create({ ...owed, version: 1, amount: row.amount - amount });
  const updated = { by, at: world.now().getTime() };
  Object.assign(row, { version: row.version + 1, status: "paid_elsewhere", amount, updated });
}

/** Their account, which only the brand knows that the event belongs to. */
export function recipientOf(world: World, { eventId, beneficiaryId }: Owed): BeneficiaryRow | undefined {
  const recipient = beneficiaries(world).find(beneficiaryId);
  return recipient?.brandId === world.events.find(eventId)?.ownerId ? recipient : undefined;
}

const bankPaymentOf = (world: World, row: PayeeRow) =>
  /^(paid|in_payment)$/.test(payeeStatusOf(world, row)) ? payeePaymentOf(world, row.id)?.item : undefined;

/** What the bank pays them, which may be less than was owed, or else what is owed. */
export function payeeAmountOf(world: World, row: PayeeRow): number {
  const item = bankPaymentOf(world, row);
  const others = item?.payeeIds?.slice(0, -1) ?? [];
  if (item?.currency !== row.currency || others.includes(row.id)) return row.amount;
  return item.amount - sum(others, (id) => payees(world).find(id)!.amount);
}

/** Where the bank pays it, such as to their agency, or else their own account. */
export const payeeAccountOf = (world: World, row: PayeeRow) =>
  bankPaymentOf(world, row)?.beneficiaryId ?? row.beneficiaryId;

/** What this payment leaves of what the team has listed is still owed. The rest of what was suggested is suggested anew. */
export function oweRest(world: World, { payeeIds = [] }: { payeeIds?: string[] }): void {
  const row = payees(world).find(payeeIds.at(-1));
  const rest = row && !row.suggestionId ? row.amount - payeeAmountOf(world, row) : 0;
  if (!row || rest <= 0) return;
  const { id: _, ...owed } = row;
  payees(world).create({ ...owed, version: 1, amount: rest });
  Object.assign(row, { version: row.version + 1, amount: row.amount - rest });
}

/** Whether a payment in another currency is for all that is owed. The rate makes it a little more or less. */
export const isWorth = (paid: Money, owed: Money): boolean =>
  Math.abs(convertIfKnown(paid.amount, paid.currency, owed.currency) / owed.amount - 1) < 0.1;

/** What they are paid of what was suggested. */
function paidOf(world: World, row: PayeeRow): Money {
  const paid = { amount: payeeAmountOf(world, row), currency: row.currency };
  const owed = { amount: row.suggested ?? 0, currency: row.suggestedIn ?? row.currency };
  return owed.currency !== paid.currency && isWorth(paid, owed) ? owed : paid;
}

/** What the bank has paid, or was told of, for something that it suggested to pay. */
export const paymentsOfSuggestion = (world: World, eventId: string, suggestionId: string) =>
  payees(world)
    .all((row) => row.eventId === eventId && row.suggestionId === suggestionId)
    .flatMap((row) => {
      const status = payeeStatusOf(world, row);
      if (!status.startsWith("paid")) return [];
      const { payment } = payeePaymentOf(world, row.id) ?? {};
      const at = payment?.paidAt ?? row.updated?.at ?? world.startedAt.getTime();
      return { ...row, ...paidOf(world, row), at, method: status === "paid" ? "vault" : "other" };
    });

/** What the bank is about to pay for something that it suggested. */
export const beingPaidFor = (world: World, eventId: string, suggestionId: string, currency: string): number =>
  sum(
    payees(world).all(
      (row) =>
        row.eventId === eventId && row.suggestionId === suggestionId && payeeStatusOf(world, row) === "in_payment",
    ),
    (row) => {
      const paid = paidOf(world, row);
      return convert(paid.amount, paid.currency, currency);
    },
  );

/**
 * Leaves the bank no more to pay than `unpaid`, of which a payment that has left takes its part first, and no less to
 * whoever was listed with all of it. What is owed in another currency by now is suggested anew.
 */
export function oweOnly(
  world: World,
  eventId: string,
  suggestionId: string,
  unpaid: number,
  currency: string | undefined,
): void {
  const isBeingPaid = (row: PayeeRow) => payeeStatusOf(world, row) === "in_payment";
  const owed = payees(world)
    .all((row) => row.eventId === eventId && row.suggestionId === suggestionId && row.status === "open")
    .filter((row) => payeeStatusOf(world, row) !== "paid")
    .toSorted((one, other) => Number(isBeingPaid(other)) - Number(isBeingPaid(one)));
  let left = unpaid;
  for (const row of owed) {
    const amount = payeeAmountOf(world, row);
    if (row.suggestedIn && row.suggestedIn !== currency) left = 0;
    const due = left - (row.dueLater ?? 0);
    const isLess = due < Math.min(amount, row.suggested ?? amount);
    const isMore = due > amount && amount === row.suggested && !row.dueLater && !isBeingPaid(row);
    if (isMore || (isLess && (!isBeingPaid(row) || callOffPayment(world, row.id)))) {
      const values = due > 0 ? { amount: due, suggested: due } : { status: "removed" };
      Object.assign(row, { version: row.version + 1, ...values });
    }
    left = Math.max(left - (isMore ? due : amount), 0);
  }
}
