// One payment to a recipient, whoever asks for it: a transfer, a batch or a recurring payment.
import { Refusal } from "../answers.ts";
import { DAY } from "../clock.ts";
import { isCurrency } from "../sales/figures.ts";
import { table } from "../table.ts";
import { toApiDay } from "../times.ts";
import type { World } from "../world.ts";
import { refuseWhileHeld } from "./account.ts";
import { beneficiaryOf, checkAccount, type BeneficiaryRow } from "./beneficiaries.ts";
import { post } from "./ledger.ts";
import {
  draftPayment,
  entryOf,
  PAYMENT_TAKES,
  priceOf,
  type PaymentOrder,
  type PaymentPrice,
  type PaymentRow,
} from "./payment-record.ts";
import { seedAllPayments } from "./seed-batches.ts";
import { bankRefusal, refuseInvalid } from "./wire.ts";

export const payments = table<PaymentRow>((world) => {
  const rows = seedAllPayments(world);
  for (const row of rows) if (row.payOn) world.clock.at(new Date(row.payOn), () => leave(world, row));
  return rows;
});

/** What the payment would cost; it is refused where it couldn't be made, whatever the balances hold. Moves nothing. */
export function checkPayment(world: World, order: PaymentOrder): PaymentPrice {
  const recipient = beneficiaryOf(world, order.brandId, order.beneficiaryId);
  const { account_currency: takes, account_number, iban } = recipient.beneficiary.bank_details;
  const now = world.now().getTime();
  // The payer's today may be the bank's yesterday.
  const isDay = (day: string) => !!Date.parse(day) && day >= toApiDay(now - DAY) && day <= toApiDay(now + 367 * DAY);
  refuseInvalid({ pay_from_currency: !!order.payFrom && !isCurrency(order.payFrom) && "There is no such balance" });
  if (order.payOn && !isDay(order.payOn))
    throw bankRefusal(422, "PAY_ON_INVALID", "Choose a payment date from today up to a year ahead");
  if (recipient.trust.state === "review_required")
    throw bankRefusal(422, "RECIPIENT_REVIEW_REQUIRED", "This recipient's details need checking");
  if (!account_number && !iban)
    throw bankRefusal(422, "RECIPIENT_CANNOT_RECEIVE", "This recipient has no bank details we can pay into");
  if (takes !== order.currency)
    throw bankRefusal(422, "RECIPIENT_CURRENCY_MISMATCH", "This recipient's bank account takes a different currency");
  return priceOf(order, recipient);
}

/** The recipient's bank sends the money back; the fee is gone. */
export function returnPayment(world: World, payment: PaymentRow): void {
  if (payment.status !== "PROCESSING" && payment.status !== "PAID") return;
  payment.status = "FAILED";
  payment.failure = { code: "RETURNED", message: "The recipient's bank sent this payment back" };
  const amount = payment.cost.amount - payment.fee.amount;
  post(world, payment.brandId, { ...entryOf(payment), type: "refund", amount, fee: 0 });
}

export function failPayment(payment: PaymentRow, { more, message }: Refusal): void {
  payment.status = "FAILED";
  payment.failure = { code: more.code ?? "FAILED", message };
}

function leave(world: World, payment: PaymentRow): void {
  if (payment.status !== "SCHEDULED") return;
  try {
    refuseWhileHeld(world, payment.brandId);
    checkAccount(world, payment);
    checkPayment(world, payment);
    post(world, payment.brandId, entryOf(payment));
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal;
    return failPayment(payment, refusal);
  }
  payment.status = "PROCESSING";
  world.clock.after(PAYMENT_TAKES, () => {
    // An account whose number ends so has been closed.
    if (payment.bankHint === "0000") returnPayment(world, payment);
    if (payment.status === "PROCESSING") Object.assign(payment, { status: "PAID", paidAt: world.now().getTime() });
  });
}

/**
 * Pays the recipient as they were approved, now or on its day. One that can't be made then is kept as "FAILED". The row
 * moves on by itself, and setting a "SCHEDULED" one to "CANCELLED" calls it off.
 */
export function placePayment(world: World, order: PaymentOrder, recipient: BeneficiaryRow): PaymentRow {
  const draft = draftPayment(order, recipient, world.now().getTime());
  const payment = payments(world).create({ ...draft, status: "SCHEDULED" });
  if (order.payOn && order.payOn > toApiDay(world.now()))
    world.clock.at(new Date(order.payOn), () => leave(world, payment));
  else leave(world, payment);
  return payment;
}

/** As `placePayment`, for an order that somebody gives now: it is refused as by `checkPayment`. */
export function sendPayment(world: World, order: PaymentOrder): PaymentRow {
  checkPayment(world, order);
  return placePayment(world, order, beneficiaryOf(world, order.brandId, order.beneficiaryId));
}
