// A share of each deposit goes to the provider as an ordinary payment, until the maximum is reached.
import { Refusal } from "../../answers.ts";
import { MINUTE, SECOND } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { toDecimal } from "../../sales/figures.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { movementsOf, type Movement } from "../ledger.ts";
import { cameInto, globalAccounts, heldCurrencyOf } from "../money/global-accounts.ts";
import { PAYMENT_TAKES, type PaymentRow } from "../payment-record.ts";
import { payments, sendPayment } from "../payments.ts";
import { agreements, brandNameOf, providers, type AgreementRow } from "./records.ts";

/**
 * Used both for the timer and for the `retryAt` that is shown, so the two can't drift apart.
 */
const RETRY_AFTER = 10 * MINUTE;

/**
 * The status is looked up on each call and never stored in the agreement, so a payment that fails
 * later changes the figures by itself. Any status not named here counts as not paid.
 */
function statusOf(world: World, paymentId: string) {
  const payment = payments(world).find(paymentId)!;
  if (payment.status === "PAID") return "paid";
  if (payment.status === "PROCESSING" || payment.status === "SCHEDULED") return "in_progress";
  return payment.failure?.code === "RETURNED" ? "returned" : "not_paid";
}

/** Oldest first. */
export const repaymentsOf = (world: World, { repayments }: AgreementRow) =>
  repayments.map((each, at) => ({
    ...each,
    id: at + 1,
    status: each.paymentId ? statusOf(world, each.paymentId) : "paid",
  }));

function figuresOf(world: World, agreement: AgreementRow) {
  const made = repaymentsOf(world, agreement);
  // Returned and unpaid repayments match neither status, so their amounts become due again. With a
  // maximum of 1,320,000, 500,000 repaid and 20,000 in progress, 800,000 remains; if those 20,000
  // fail, it is 820,000.
  const [repaid, inProgress] = ["paid", "in_progress"].map((status) =>
    sum(made, (each) => (each.status === status ? each.amount : 0)),
  ) as [number, number];
  return {
    advanced: sum(agreement.advances, (each) => (each.isReversed ? 0 : each.amount)),
    maximum_repayment: agreement.maximum,
    repaid,
    in_progress: inProgress,
    remaining: agreement.maximum - repaid - inProgress,
  };
}

/**
 * Money still on its way doesn't end an agreement. It stays active until what has actually been
 * paid reaches the maximum, although `repay` may already find nothing left to send.
 */
export const isActive = (world: World, row: AgreementRow) =>
  row.state === "approved" && figuresOf(world, row).repaid < row.maximum;

/** The sums of agreements of one currency, as decimal text. */
export function totalsOf(world: World, rows: AgreementRow[], currency: string) {
  const all = rows.map((row) => figuresOf(world, row));
  const names = ["advanced", "maximum_repayment", "repaid", "in_progress", "remaining"] as const;
  // Adds up minor units and leaves the conversion to text until the end, so no sum is built from
  // decimals.
  const total = (name: (typeof names)[number]) => sum(all, (each) => each[name]);
  return Object.fromEntries(names.map((name) => [name, toDecimal(total(name), currency)]));
}

/**
 * A percentage is shown from its hundredths, so 1500 becomes "15", while a fixed split is shown as
 * money. The figures come from `totalsOf` with a single row, which keeps them in line with the
 * totals over many.
 */
export const toAgreement = (world: World, row: AgreementRow) => ({
  id: Number(row.id),
  beneficiary_id: row.beneficiaryId,
  state: row.state,
  brand_name: brandNameOf(world, row.brandId),
  provider_name: providers(world).find(row.providerId)?.display_name,
  event_scope: row.eventId ? "specific_event" : "all_events",
  event_name: world.events.find(row.eventId)?.displayName,
  currency: row.currency,
  contract_reference: row.contractReference,
  split_type: row.splitType,
  split_value: row.splitType === "fixed" ? toDecimal(row.split, row.currency) : String(row.split / 100),
  repayment_source: row.source,
  catch_up_from: row.catchUpFrom && toIso(row.catchUpFrom),
  catch_up: row.catchUp && { state: row.catchUp.state, retry_at: row.catchUp.retryAt && toIso(row.catchUp.retryAt) },
  reason: row.reason,
  created_at: toIso(row.createdAt),
  ...totalsOf(world, [row], row.currency),
});

/**
 * `toReversed` copies the list, so the answer starts with the last advance while the stored order
 * stays as it is.
 */
export const advancesOf = ({ advances, currency }: AgreementRow) => ({
  items: advances.toReversed().map(({ id, amount, paidOn, reference, isReversed }) => ({
    id,
    amount: toDecimal(amount, currency),
    paid_on: paidOn,
    provider_reference: reference,
    reversed: !!isReversed,
  })),
});

/** Ticket money is the deposits that name an event and no source of their own, such as a payment link. In a revenue account's currency, no other deposits count. */
function repaysFrom(
  world: World,
  { brandId, source, eventId, currency }: AgreementRow,
): (deposit: Movement) => boolean {
  // An agreement for one event takes that event's deposits; one without takes those of any event.
  // The movement's type and currency aren't tested here, as `shareOf` gives 0 for the wrong ones.
  if (source === "airwallex_payments")
    return (deposit) => !deposit.sourceId && (eventId ? deposit.eventId === eventId : !!deposit.eventId);
  const [chosen] = globalAccounts(world).all(
    (row) => row.brandId === brandId && !!row.isCapitalRevenue && heldCurrencyOf(row) === currency,
  );
  return chosen ? cameInto(world, chosen) : () => true;
}

/**
 * Works in whole minor units and rounds down: 1500 of a deposit of 9,999 is 1,499.85 and gives
 * 1,499. A fixed split is capped at the deposit, so 5,000 from a deposit of 3,000 takes 3,000.
 */
function shareOf({ currency, splitType, split }: AgreementRow, deposit: Movement): number {
  if (deposit.type !== "deposit" || deposit.currency !== currency) return 0;
  return splitType === "fixed" ? Math.min(split, deposit.amount) : Math.floor((deposit.amount * split) / 10_000);
}

/** Gives the payment, unless nothing was left to repay. */
function repay(world: World, agreement: AgreementRow, share: number): PaymentRow | "refused" | undefined {
  // What remains already excludes payments in progress, so two deposits close together can't take
  // the agreement past its maximum. A share of 0 ends on the next line without a payment.
  const amount = Math.min(share, figuresOf(world, agreement).remaining);
  if (amount <= 0) return undefined;
  const { brandId, beneficiaryId, currency, eventId, contractReference: reference, decidedBy = "" } = agreement;
  try {
    const order = { brandId, beneficiaryId, amount, currency, eventId, reference, createdBy: decidedBy };
    const payment = sendPayment(world, { ...order, sourceId: `capital_${agreement.id}` });
    // Recorded after `sendPayment` has returned, so a refused payment leaves no repayment behind.
    agreement.repayments.push({ at: payment.createdAt, amount, paymentId: payment.id });
    return payment;
  } catch (refusal) {
    // A refusal is an expected outcome that the catch-up retries. Anything else is an error and
    // goes on to the caller.
    if (refusal instanceof Refusal) return "refused";
    throw refusal;
  }
}

/** The oldest agreement is served first, and together they never take more than came in. */
export function repayFrom(world: World, brandId: string, deposit: Movement): void {
  // What is left of this deposit for the next agreement. From 10,000, a first agreement of 80%
  // takes 8,000, and a second of 50% then gets 2,000 instead of 5,000.
  let left = deposit.amount;
  for (const agreement of agreements(world).all((row) => row.brandId === brandId && row.state === "approved")) {
    if (!repaysFrom(world, agreement)(deposit)) continue;
    const payment = repay(world, agreement, Math.min(left, shareOf(agreement, deposit)));
    // Only a payment that was made lowers the rest. After a refusal, or where nothing was due, the
    // next agreement can still draw on the full amount.
    if (typeof payment === "object") left -= payment.amount;
  }
}

/** Pays the share of the deposits from its start date until now in one sum, and tries again until that has arrived. */
export function startCatchUp(world: World, agreement: AgreementRow, from: number): void {
  // The start date itself is included. Movements that aren't deposits may stay in the list, since
  // `shareOf` counts them as 0.
  const missed = movementsOf(world, agreement.brandId).filter(({ at }) => at >= from);
  const share = sum(missed.filter(repaysFrom(world, agreement)), (deposit) => shareOf(agreement, deposit));
  // The share is worked out once, but each attempt goes through `repay` again, which caps it at
  // what remains by then. Deposits that arrive during the catch-up are not added to it.
  const attempt = () => follow(repay(world, agreement, share));
  // Takes the outcome of an attempt and decides what happens next. A refused or failed payment
  // leads to a new payment after the wait, one still under way is looked at again later, and a
  // paid one ends the catch-up. So does undefined, which means that nothing was left to repay.
  function follow(payment: ReturnType<typeof repay>) {
    if (payment === "refused" || payment?.status === "FAILED") {
      agreement.catchUp = { state: "attention_required", retryAt: world.now().getTime() + RETRY_AFTER };
      world.clock.after(RETRY_AFTER, attempt);
    } else if (payment && payment.status !== "PAID") {
      agreement.catchUp = { state: "processing" };
      // Follows the same payment and reads its status afresh, where a new attempt would send the
      // money a second time.
      world.clock.after(PAYMENT_TAKES, () => follow(payment));
    } else agreement.catchUp = { state: "completed" };
  }
  // Set before the timer starts, so the agreement shows a pending catch-up during the three
  // seconds before the first attempt.
  agreement.catchUp = { state: "pending" };
  world.clock.after(3 * SECOND, attempt);
}
