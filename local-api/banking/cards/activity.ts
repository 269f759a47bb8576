// The card payments as the brand sees them: with its notes, receipts and disputes.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendFile } from "../../files.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { toDecimal, toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { roleOn } from "../../teams.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { addDeskForm, deskSelect } from "../desk.ts";
import { leaveBudgets } from "../home/proposals.ts";
import { movementsOf, post } from "../ledger.ts";
import { readMoney, toMoney } from "../money.ts";
import { midRateOf } from "../rates.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, checkVersion, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { cards, toCardAnswer } from "./card-record.ts";
import { cardPayments, type CardPaymentRow } from "./spending.ts";

const settings = table<{ id: string; threshold: string; currency: string; version: number }>();

/**
 * Reading also writes: a brand's first lookup adds its row, with a threshold of 75 in the brand's
 * own currency, or USD if the brand isn't found. Callers get the stored row, which the PUT below
 * changes in place.
 */
const settingsOf = (world: World, id: string) =>
  settings(world).find(id) ??
  settings(world).add({ id, threshold: "75", currency: world.brands.find(id)?.currency ?? "USD", version: 1 });

/**
 * Compares the payment's worth in the settings' currency with the threshold. With a threshold of
 * 75, a cleared payment worth exactly 75 needs a receipt and one worth 74.99 doesn't. Declined and
 * reversed payments don't need one, whatever their amount.
 */
function needsReceipt(world: World, { brandId, status, amount, currency, receipts }: CardPaymentRow): boolean {
  const settings = settingsOf(world, brandId);
  const worth = Number(toDecimal(amount, currency)) * midRateOf(currency, settings.currency);
  return status === "CLEARED" && !receipts?.length && worth >= Number(settings.threshold);
}

interface DisputeRow {
  id: string;
  /**
   * The row itself rather than its id, so a verdict can write to the payment directly.
   */
  payment: CardPaymentRow;
  amount: number;
  reason: string;
  evidence: File[];
  status: "SUBMITTED" | "WON" | "LOST";
  at: number;
}

const disputes = table<DisputeRow>();

const toDisputeAnswer = ({ id, payment, amount, reason, evidence, status, at }: DisputeRow) => ({
  id,
  transaction_id: payment.id,
  merchant_name: payment.merchant,
  amount: toMoney({ amount, currency: payment.currency }),
  reason,
  evidence: evidence.map(({ name }) => ({ name })),
  status,
  created_at: toIso(at),
});

/**
 * Goes by the ending of the file's name, in upper or lower case, and by its size; a file of
 * exactly 10,485,760 bytes still passes.
 */
const isDocument = (file: unknown): file is File =>
  typeof file === "object" && /\.(pdf|png|jpe?g)$/i.test((file as File).name) && (file as File).size <= 10 * 1024 ** 2;

export function addCardActivity(api: Api): void {
  const { app, world } = api;
  const path = `${BANK}/issuing/transactions`;

  // Payments are stored with amounts above zero and answered as negative numbers, as money that
  // left the account. Only CLEARED becomes CLEARING; declined and reversed payments are both
  // answered as AUTHORIZATION. The card's row has to exist, because the lookup has no fallback.
  function toAnswer(row: CardPaymentRow) {
    const card = toCardAnswer(cards(world).find(row.cardId)!);
    return {
      transaction_id: row.id,
      transaction_type: row.status === "CLEARED" ? "CLEARING" : "AUTHORIZATION",
      transaction_date: toIso(row.at),
      status: row.status,
      failure_reason: row.failureReason,
      amount: -Number(toDecimal(row.amount, row.currency)),
      currency: row.currency,
      merchant: { name: row.merchant, category_code: row.category },
      card_id: card.card_id,
      card_nickname: card.nick_name,
      masked_card_number: card.card_number,
      team: {
        note: row.note,
        event_id: row.eventId,
        receipts: (row.receipts ?? []).map(({ id, file }) => ({ id, name: file.name })),
        needs_receipt: needsReceipt(world, row),
      },
    };
  }

  // Finds a payment within the caller's brand. One that belongs to another brand gets the same 404
  // as one that doesn't exist, so the answer doesn't tell them apart. The id comes from the path
  // unless the caller passes one, as the dispute route does.
  function paymentFor(c: Context, intent?: "manage", id = c.req.param("id")): CardPaymentRow {
    const { brand } = bankFor(c, intent);
    const row = cardPayments(world).find(id);
    if (row?.brandId !== brand.id) throw bankRefusal(404, "TRANSACTION_NOT_FOUND", "There is no such card payment");
    return row;
  }

  app.get(path, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const { status, from_created_at: from = "", to_created_at: to = "" } = c.req.query();
    // A missing or unreadable bound parses to NaN and leaves that side open: 0 for the start,
    // Infinity for the end. Both bounds are inclusive.
    const [first, last] = [Date.parse(from) || 0, Date.parse(to) || Infinity];
    // The sort is stable, so reversing first puts the later row of the table ahead when two
    // payments have the same time.
    const found = cardPayments(world)
      .all((row) => row.brandId === brand.id && (!status || row.status === status) && row.at >= first && row.at <= last)
      .toReversed()
      .toSorted((a, b) => b.at - a.at);
    return c.json(bankPage(c, found, toAnswer, "pageFromZero"));
  });

  app.get(`${path}/:id`, (c) => {
    const row = paymentFor(c);
    requireSca(c, row.brandId);
    return c.json(toAnswer(row));
  });

  app.put(`${path}/:id/details`, async (c) => {
    const row = paymentFor(c, "manage");
    const sent = await readAttributes<{ note?: string; event_id?: string | null }>(c);
    // The request replaces both details: leaving out event_id removes the link, and leaving out
    // the note clears it.
    row.eventId = sent.event_id ? bankEventOf(world, row.brandId, sent.event_id).id : undefined;
    row.note = sent.note;
    leaveBudgets(world, row, bankFor(c).user.id);
    // Ledger movements keep their own copy of the event id, so a new link has to be carried over
    // to the payment's movement and to the refund of a won dispute. Both hold the payment's id as
    // sourceId and the merchant as description.
    for (const movement of movementsOf(world, row.brandId)) {
      const { sourceId, type, description } = movement;
      // A transfer that came back is a refund too, and may have the same number.
      const isOfCard = ["card", "refund"].includes(type) && description === row.merchant;
      if (sourceId === row.id && isOfCard) movement.eventId = row.eventId;
    }
    return c.json(toAnswer(row));
  });

  app.post(`${path}/:id/receipts`, async (c) => {
    const row = paymentFor(c, "manage");
    const { file } = await c.req.parseBody();
    refuseInvalid({ file: !isDocument(file) && "Choose a PDF, PNG or JPEG file of up to 10 MB" });
    // The answer is made from the row afterwards, so a repeated request key still gets the payment
    // with its receipts, without a second copy of the file.
    oncePerRequestKey(c, world, () => {
      row.receipts = [...(row.receipts ?? []), { id: crypto.randomUUID(), file: file as File }];
    });
    return c.json(toAnswer(row), 201);
  });

  app.get(`${path}/:id/receipts/:receipt`, (c) => {
    const receipt = paymentFor(c).receipts?.find(({ id }) => id === c.req.param("receipt"));
    if (!receipt) throw bankRefusal(404, "RECEIPT_NOT_FOUND", "There is no such receipt");
    return sendFile(c, receipt.file);
  });

  app.delete(`${path}/:id/receipts/:receipt`, (c) => {
    const row = paymentFor(c, "manage");
    // An id that matches no receipt changes nothing and still gets the normal answer. Once the
    // last receipt is gone, needs_receipt can become true again.
    row.receipts = row.receipts?.filter(({ id }) => id !== c.req.param("receipt"));
    return c.json(toAnswer(row));
  });

  app.get(`${BANK}/card-settings`, (c) => c.json({ item: settingsOf(world, bankFor(c).brand.id) }));

  app.put(`${BANK}/card-settings`, async (c) => {
    const { brand, user } = bankFor(c, "manage");
    // The "manage" intent isn't enough here; the user must also have the owner role on this brand.
    if (roleOn(world, user.id, "brand", brand.id) !== "owner")
      throw bankRefusal(403, "NOT_OWNER", "Only an owner can do this");
    const { threshold = "", expected_version } = await readAttributes<{
      threshold?: string;
      expected_version?: number;
    }>(c);
    const item = settingsOf(world, brand.id);
    checkVersion(expected_version, item);
    // Accepts 1 to 12 digits with at most two decimals: "75" and "75.5" pass, "75." and "-1"
    // don't. A missing threshold becomes an empty string and is refused too.
    refuseInvalid({ threshold: !/^\d{1,12}(\.\d\d?)?$/.test(threshold) && "Enter an amount" });
    // Each save raises the version by one, so the next save must be based on the version answered
    // here.
    return c.json({ item: Object.assign(item, { threshold, version: item.version + 1 }) });
  });

  app.get(`${BANK}/card-disputes`, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const only = c.req.query("transaction_id");
    const found = disputes(world).all(({ payment }) => payment.brandId === brand.id && (!only || payment.id === only));
    return c.json(bankPage(c, found.toReversed(), toDisputeAnswer, "cursor"));
  });

  app.post(`${BANK}/card-disputes`, async (c) => {
    const { "evidence[]": files = [], ...fields } = await c.req.parseBody();
    const sent = fields as Record<string, string | undefined>;
    // The empty string matters: undefined would bring in the parameter's default, the path's id,
    // which this route doesn't have.
    const payment = paymentFor(c, "manage", sent.transaction_id ?? "");
    // The checks run inside the callback, so that a repeated request gets the dispute it made the
    // first time instead of being refused as already disputed.
    const made = oncePerRequestId(c, sent, () => {
      // One value or a list of them both become a flat list.
      const evidence = [files].flat();
      const { reason = "" } = sent;
      // Without an amount, the whole payment is disputed.
      const { amount } = sent.amount ? readMoney(sent.amount, payment.currency) : payment;
      refuseInvalid({
        reason: !reason.trim() && "Say what is wrong",
        amount: amount > payment.amount && "This is more than the payment",
        evidence: (evidence.length > 5 || !evidence.every(isDocument)) && "Add up to 5 PDF, PNG or JPEG files",
      });
      if (payment.status !== "CLEARED") throw bankRefusal(409, "NOT_DISPUTABLE", "No money was taken for this payment");
      // Compares row objects, not ids, and counts decided disputes too, so a payment can be
      // disputed once, whatever the verdict was.
      if (disputes(world).all((each) => each.payment === payment).length)
        throw bankRefusal(409, "ALREADY_DISPUTED", "This payment has been disputed already");
      const at = world.now().getTime();
      return disputes(world).create({ payment, amount, reason, evidence: evidence as File[], status: "SUBMITTED", at });
    });
    return c.json({ item: toDisputeAnswer(made) }, 201);
  });

  // Used for the form's choices and again on submit. A decided dispute is no longer found, so a
  // second verdict gets a 404 and the refund can't be posted twice.
  const open = () => disputes(world).all(({ status }) => status === "SUBMITTED");
  addDeskForm(api, {
    name: "dispute",
    title: "Decide a card dispute",
    button: "Decide",
    fields: () => [
      deskSelect(
        "Dispute",
        "disputeId",
        open().map(({ id, amount, payment }) => [
          id,
          `${toMoneyText(amount, payment.currency)} at ${payment.merchant}`,
        ]),
      ),
      deskSelect("Verdict", "verdict", [
        ["WON", "Money back"],
        ["LOST", "The payment stands"],
      ]),
    ],
    submit({ disputeId, verdict }) {
      const dispute = open().find(({ id }) => id === disputeId);
      if (!dispute) throw new Refusal(404, "There is no such open dispute.");
      // Anything but "WON" counts as lost.
      dispute.status = verdict === "WON" ? "WON" : "LOST";
      if (dispute.status === "LOST") return "The payment stands.";
      // keptOf subtracts this: if 2,000 of a payment of 5,000 is won back, 3,000 is kept.
      dispute.payment.wonBack = dispute.amount;
      const { id: sourceId, brandId, merchant: description, currency, eventId } = dispute.payment;
      // Positive, where the payment itself was posted as a negative amount. The details route
      // finds this movement again by its sourceId and description, so both must stay the payment's
      // id and merchant.
      post(world, brandId, { type: "refund", amount: dispute.amount, currency, description, sourceId, eventId });
      return `${toMoneyText(dispute.amount, currency)} has gone back.`;
    },
  });
}
