/*
 * Serves a brand's single payments: listing, showing, checking, sending and cancelling them, and
 * fetching a confirmation letter. Checking and sending both go through readOrder, which turns the
 * request into an order and refuses what can't be paid, so a payment that validates has met the
 * same rules as one that is sent. transferOf finds a payment for the routes that name one, and
 * toTransferAnswer shapes the answers. A second set of routes pauses and resumes the brand's
 * outgoing payments through a flag on the account, with a revision number that catches changes
 * made from an old view.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendFile } from "../../files.ts";
import { searchIn } from "../../paging.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor, refuseWhilePaused, type Bank } from "../account.ts";
import { checkFunds } from "../ledger.ts";
import { readMoney, toMoney } from "../money.ts";
import type { PaymentOrder, PaymentPrice, PaymentRow } from "../payment-record.ts";
import { paymentSettingsOf, toActor } from "../payment-settings.ts";
import { checkPayment, payments, sendPayment } from "../payments.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { confirmationLetter } from "./confirmation-letter.ts";

const TRANSFERS = `${BANK}/transfers`;

type Sent = Record<string, string | undefined>;

/**
 * The day a payment counts under when it is shown, filtered and sorted: the chosen day, or else
 * the day it was created.
 */
export const dayOf = ({ payOn, createdAt }: PaymentRow): string => payOn ?? toApiDay(createdAt);

const toPriceAnswer = ({ cost, fee, rate }: PaymentPrice) => ({ source: toMoney(cost), fee: toMoney(fee), rate });

/**
 * batch_id is cut out of sourceId: "batch_12" gives "12", while "recurring_3" doesn't match and
 * leaves it undefined.
 */
function toTransferAnswer(world: World, payment: PaymentRow) {
  const author = world.users.find(payment.createdBy);
  return {
    id: payment.id,
    status: payment.status,
    beneficiary_id: payment.beneficiaryId,
    recipient: { name: payment.recipientName, bank_hint: payment.bankHint },
    amount: toMoney(payment),
    ...toPriceAnswer(payment),
    transfer_method: payment.method,
    transfer_date: dayOf(payment),
    reference: payment.reference,
    reason: payment.reason,
    remarks: payment.remarks,
    batch_id: /^batch_(.+)/.exec(payment.sourceId ?? "")?.[1],
    failure: payment.failure,
    created_by: author && toActor(author),
    created_at: toIso(payment.createdAt),
    paid_at: payment.paidAt && toIso(payment.paidAt),
  };
}

/** The payment that a request asks for, or its refusal. */
function readOrder({ world, brand, user, account }: Bank, sent: Sent): PaymentOrder {
  refuseWhilePaused(account);
  // A text of spaces only counts as missing, but the limit of 255 is measured before trimming.
  refuseInvalid({
    reference: !sent.reference?.trim() && "Enter a reference",
    reason: (!sent.reason?.trim() || sent.reason.length > 255) && "Say in up to 255 characters what it is for",
  });
  const order: PaymentOrder = {
    ...readMoney(sent.transfer_amount, sent.transfer_currency, "transfer_amount"),
    brandId: brand.id,
    beneficiaryId: sent.beneficiary_id ?? "",
    createdBy: user.id,
    payFrom: sent.pay_from_currency,
    method: sent.transfer_method === "SWIFT" ? "SWIFT" : "LOCAL",
    payOn: sent.transfer_date,
    reference: sent.reference ?? "",
    reason: sent.reason,
    purpose: sent.transfer_category,
    remarks: sent.remarks,
  };
  // When the beneficiary bears the fee, it comes off the amount: 10000 with a fee of 500 becomes
  // an order for 9500. The price is therefore asked for again below, on the reduced amount.
  if (sent.fee_paid_by === "BENEFICIARY") order.amount -= checkPayment(world, { ...order, payFrom: "" }).fee.amount;
  // A fee equal to the amount is refused too, as it would leave 0 to pay.
  refuseInvalid({ transfer_amount: order.amount <= 0 && "The fee is more than this amount" });
  const { cost } = checkPayment(world, order);
  // The balance has to cover the cost now only if the payment is due today, earlier or without a
  // chosen day. One for a later day isn't held to today's balance.
  if (!order.payOn || order.payOn <= toApiDay(world.now())) checkFunds(world, brand.id, [cost]);
  return order;
}

/**
 * Answers 404 for another brand's payment just as for an unknown one.
 */
function transferOf(c: Context, { world, brand }: Bank): PaymentRow {
  const payment = payments(world).find(c.req.param("transferId"));
  if (payment?.brandId !== brand.id) throw bankRefusal(404, "TRANSFER_NOT_FOUND", "This payment doesn't exist");
  return payment;
}

export function addTransferRoutes({ app, world }: Api): void {
  const answer = (payment: PaymentRow) => toTransferAnswer(world, payment);

  app.get(TRANSFERS, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    // Days are compared as text, where "9999" sorts after the usual years, so a missing bound
    // leaves its side open.
    const { status, from = "", to = "9999" } = c.req.query();
    const own = payments(world).all(
      (row) => row.brandId === brand.id && (!status || row.status === status) && dayOf(row) >= from && dayOf(row) <= to,
    );
    const found = searchIn(own, c.req.query(), (row) => [row.recipientName, row.reference]);
    // The sort is stable, so reversing first puts later rows ahead within a day. Rows A, B and C
    // on days 3, 5 and 3 come out as B, C, A.
    const latestFirst = found.toReversed().toSorted((a, b) => dayOf(b).localeCompare(dayOf(a)));
    return c.json(bankPage(c, latestFirst, answer));
  });

  app.get(`${TRANSFERS}/:transferId`, (c) => {
    const bank = bankFor(c);
    requireSca(c, bank.brand.id);
    return c.json({ item: answer(transferOf(c, bank)) });
  });

  // Sends nothing and doesn't ask for SCA. The amount in the answer is the order's, so a fee borne
  // by the beneficiary is already taken off.
  app.post(`${TRANSFERS}/validate`, async (c) => {
    const order = readOrder(bankFor(c, "manage"), await readAttributes<Sent>(c));
    return c.json({ valid: true, amount: toMoney(order), ...toPriceAnswer(checkPayment(world, order)) });
  });

  app.post(TRANSFERS, async (c) => {
    const bank = bankFor(c, "manage");
    requireSca(c, bank.brand.id);
    const sent = await readAttributes<Sent>(c);
    const payment = oncePerRequestId(c, sent, () => {
      // Where the brand requires approval, this route refuses outright, because one request can't
      // supply the second person.
      if (paymentSettingsOf(world, bank.brand.id).approval.required)
        throw bankRefusal(409, "APPROVAL_REQUIRED", "A second person needs to send payments");
      return sendPayment(world, readOrder(bank, sent));
    });
    return c.json({ item: answer(payment) }, 201);
  });

  app.post(`${TRANSFERS}/:transferId/cancel`, (c) => {
    const bank = bankFor(c, "manage");
    const payment = transferOf(c, bank);
    // CANCELLED is accepted as well, so repeating a cancellation succeeds and changes nothing.
    if (!["SCHEDULED", "CANCELLED"].includes(payment.status))
      throw bankRefusal(409, "TRANSFER_NOT_CANCELLABLE", "This payment has already left", answer(payment));
    requireSca(c, bank.brand.id);
    payment.status = "CANCELLED";
    return c.json({ item: answer(payment) });
  });

  app.post(`${TRANSFERS}/:transferId/confirmation`, async (c) => {
    const bank = bankFor(c);
    const payment = transferOf(c, bank);
    if (payment.status !== "PAID") throw bankRefusal(409, "CONFIRMATION_NOT_AVAILABLE", "This payment wasn't sent");
    return sendFile(c, await confirmationLetter(bank.account, payment));
  });
}

/**
 * Holds one entry under a brand's id once its switch has been used. Whether payments are paused is
 * kept on the account, not here.
 */
const accessChanges = table<{ id: string; revision: number; updated_by?: { name: string }; updated_at?: string }>();

/** The switch that holds back all of a brand's outgoing payments. */
export function addTransferAccess({ app, world }: Api): void {
  // The stored revision overrides the 1 above it, so a brand without an entry is at revision 1 and
  // its first change stores 2.
  const answer = ({ brand, account }: Bank) => ({
    revision: 1,
    ...accessChanges(world).find(brand.id),
    paused: !!account.arePaymentsPaused,
  });

  app.get(`${BANK}/client-transfer-access`, (c) => c.json({ item: answer(bankFor(c)) }));

  app.post(`${BANK}/client-transfer-access/:action{pause|resume}`, async (c) => {
    const bank = bankFor(c, "manage");
    const { revision } = answer(bank);
    if ((await readAttributes(c)).expected_revision !== revision)
      throw bankRefusal(409, "VERSION_CONFLICT", "Someone else changed this", answer(bank));
    const pauses = c.req.param("action") === "pause";
    // Only resuming asks for SCA, so payments can be held back without that step. It has to pass
    // before the flag changes.
    if (!pauses) requireSca(c, bank.brand.id);
    bank.account.arePaymentsPaused = pauses;
    const change = { revision: revision + 1, updated_by: toActor(bank.user), updated_at: toIso(world.now()) };
    accessChanges(world).add({ id: bank.brand.id, ...change });
    return c.json({ item: answer(bank) });
  });
}
