/*
 * Serves the life of a payout batch: preparing it, importing rows for it, pricing, sending and
 * cancelling. Routes on a single batch find it through batchOf, which ties it to the caller's
 * brand. Sending runs its checks first and changes the batch only after the last of them, so a
 * refusal leaves it as it was. Pricing and sending work out costs by the same function, but a
 * quote isn't stored or asked for again when the batch is sent.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { toIso } from "../../times.ts";
import { BANK, bankFor, refuseWhilePaused, type Bank } from "../account.ts";
import { batches, cancelBatch, eachPayment, orderOf, payeesChanged, toBatchAnswer, type BatchRow } from "../batches.ts";
import { checkAccount } from "../beneficiaries.ts";
import { checkFunds } from "../ledger.ts";
import { readMoney, toMoney, totalsByCurrency } from "../money.ts";
import { checkSecondPerson } from "../payment-settings.ts";
import { checkPayment, sendPayment } from "../payments.ts";
import { QUOTE_HOLDS } from "../rates.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, checkVersion, oncePerRequestId } from "../wire.ts";
import { oweRest, payees } from "../home/payee-rows.ts";
import { prepareBatch } from "../home/payees.ts";
import { readPaymentsFile } from "./batch-import.ts";

const BATCHES = `${BANK}/payout-batches`;

interface Preparation {
  request_id?: string;
  name?: string;
  items?: Record<string, string | undefined>[];
  pay_on?: string;
  event_id?: string | number;
}

/**
 * expected_version is the version the client last saw. It is compared before sending or
 * cancelling, so that nobody acts on a batch that has changed since.
 */
interface Change {
  expected_version?: number;
  pay_on?: string;
}

function batchOf(c: Context, { world, brand }: Bank): BatchRow {
  const batch = batches(world).find(c.req.param("batchId"));
  // An unknown id and another brand's batch get the same 404.
  if (batch?.brandId !== brand.id) throw bankRefusal(404, "BATCH_NOT_FOUND", "This batch doesn't exist");
  return batch;
}

const isPrepared = ({ sent, cancelled }: BatchRow) => !sent && !cancelled;

export function addBatchRoutes({ app, world }: Api): void {
  const answer = (batch: BatchRow) => toBatchAnswer(world, batch);
  // Checks each payment as well as pricing it, so a payment that can't be made is refused here and
  // not halfway through sending.
  const pricesOf = (batch: BatchRow) => eachPayment(batch.items, (item) => checkPayment(world, orderOf(batch, item)));

  app.get(BATCHES, (c) => {
    const { brand } = bankFor(c);
    const wanted = c.req.query("status");
    const own = batches(world).all(({ brandId }) => brandId === brand.id);
    // The status is part of the answer and not read from the row, so the answers are built before
    // they are filtered.
    const found = own.map(answer).filter(({ status }) => !wanted || status === wanted);
    // A list shows summaries; the payments and the history come only with a single batch.
    return c.json(bankPage(c, found.toReversed(), ({ items: _items, history: _history, ...summary }) => summary));
  });

  app.get(`${BATCHES}/:batchId`, (c) => c.json({ item: answer(batchOf(c, bankFor(c))) }));

  app.post(BATCHES, async (c) => {
    const { brand, user } = bankFor(c, "manage");
    const sent = await readAttributes<Preparation>(c);
    // An item needn't belong to a payee. If it names one, that payee's event must be owned by this
    // brand and the payee must still be open.
    function payeesOf(id: string | undefined) {
      const payee = payees(world).find(id);
      const isOurs = world.events.find(payee?.eventId)?.ownerId === brand.id;
      if (id && !(isOurs && payee?.status === "open")) throw payeesChanged();
      return id ? [id] : undefined;
    }
    const batch = oncePerRequestId(c, sent, () =>
      prepareBatch(world, {
        brandId: brand.id,
        name: String(sent.name ?? "").trim(),
        preparedBy: user.id,
        payOn: sent.pay_on,
        eventId: sent.event_id ? String(sent.event_id) : undefined,
        items: eachPayment(Array.isArray(sent.items) ? sent.items : [], (item) => ({
          ...readMoney(item.amount, item.currency),
          beneficiaryId: item.beneficiary_id ?? "",
          reference: item.reference,
          purpose: item.purpose ?? "",
          description: item.description,
          payFrom: item.pay_from_currency,
          payeeIds: payeesOf(item.payee_id),
        })),
      }),
    );
    return c.json({ item: answer(batch) }, 201);
  });

  app.post(`${BATCHES}/import`, async (c) => {
    const { brand } = bankFor(c, "manage");
    const { file } = await c.req.parseBody();
    // A plain text field under the same name arrives as a string and is refused like a missing
    // file.
    if (!file || typeof file === "string") throw bankRefusal(422, "FILE_REQUIRED", "Choose a CSV file");
    // Only reads the file. The client sends the rows it wants to POST as a batch of its own.
    return c.json({ rows: readPaymentsFile(world, brand.id, await file.text()) });
  });

  app.post(`${BATCHES}/:batchId/quote`, async (c) => {
    const batch = batchOf(c, bankFor(c, "manage"));
    const { pay_on: payOn } = await readAttributes<Change>(c);
    if (!isPrepared(batch)) throw bankRefusal(409, "BATCH_NOT_QUOTABLE", "This batch can't be priced", answer(batch));
    // Priced on a copy, so the day asked about isn't saved. Without one the batch is priced with
    // no day, even if it was prepared with one.
    const prices = pricesOf({ ...batch, payOn });
    const item = {
      items: prices.map(({ cost, fee, rate }) => ({ source: toMoney(cost), fee: toMoney(fee), rate })),
      totals: totalsByCurrency(prices.map(({ cost }) => cost)).map(toMoney),
      fees: totalsByCurrency(prices.map(({ fee }) => fee)).map(toMoney),
      created_at: toIso(world.now()),
      expires_at: toIso(world.now().getTime() + QUOTE_HOLDS),
    };
    return c.json({ item });
  });

  app.post(`${BATCHES}/:batchId/send`, async (c) => {
    const bank = bankFor(c, "manage");
    const batch = batchOf(c, bank);
    const sent = await readAttributes<Change>(c);
    // First of the checks on the batch, so someone with an old view learns of the change before
    // any other refusal.
    checkVersion(sent.expected_version, answer(batch));
    if (!isPrepared(batch)) throw bankRefusal(409, "BATCH_NOT_SENDABLE", "This batch can't be sent", answer(batch));
    refuseWhilePaused(bank.account);
    checkSecondPerson(bank, batch.preparedBy, answer(batch));
    // Looked at again because a payment may have been called off, or a recipient's account
    // changed, since the batch was prepared.
    eachPayment(batch.items, (item) => {
      if (item.isCalledOff) throw payeesChanged(answer(batch));
      checkAccount(world, item);
    });
    // An empty day means now, the same as none.
    const payOn = sent.pay_on || undefined;
    const costs = pricesOf({ ...batch, payOn }).map(({ cost }) => cost);
    // Money has to be there only for what leaves now. Today's date is midnight UTC, already past,
    // so it is checked; tomorrow's isn't checked at this point.
    if (!payOn || new Date(payOn) <= world.now()) checkFunds(world, batch.brandId, costs);
    // Last of the checks, so nobody has to confirm a batch that would be refused anyway.
    requireSca(c, bank.brand.id);
    // Comes before the loop because orderOf reads the batch, which must already have the chosen
    // day. The mark also stops isPrepared from letting it be priced or sent again.
    Object.assign(batch, { payOn, version: batch.version + 1, sent: { by: bank.user.id, at: world.now().getTime() } });
    for (const item of batch.items) {
      // Links the item to its payment; oweRest is called after that, once for each item.
      item.paymentId = sendPayment(world, orderOf(batch, item)).id;
      oweRest(world, item);
    }
    return c.json({ item: answer(batch) });
  });

  app.post(`${BATCHES}/:batchId/cancel`, async (c) => {
    const bank = bankFor(c, "manage");
    const batch = batchOf(c, bank);
    // The body is read and compared first; whether the batch can still be cancelled is left to
    // cancelBatch.
    checkVersion((await readAttributes<Change>(c)).expected_version, answer(batch));
    cancelBatch(world, batch, bank.user.id);
    return c.json({ item: answer(batch) });
  });
}
