// Payments that are prepared together and sent later. Once sent, each one's state is that of its row of `payments`.
import { Refusal } from "../answers.ts";
import { DAY, HOUR } from "../clock.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import { bankEventOf } from "./bank-events.ts";
import { accountOf, bankHintOf, beneficiaries, beneficiaryName } from "./beneficiaries.ts";
import { toMoney, totalsByCurrency, type Money } from "./money.ts";
import type { PaymentOrder } from "./payment-record.ts";
import { paymentSettingsOf, toActor } from "./payment-settings.ts";
import { checkPayment, failPayment, payments } from "./payments.ts";
import { SENT_BATCHES } from "./seed-batches.ts";
import { bankRefusal, refuseInvalid } from "./wire.ts";

/**
 * createBatch takes up to this many items and refuses an empty list too.
 */
export const MAX_PAYMENTS = 100;
/**
 * The limits are inclusive lengths in characters: a reference of 140 passes and one of 141 is
 * refused. The name must also not be empty, while the other two may be left out.
 */
export const TEXT_LIMITS = { name: 120, reference: 140, description: 500 };
export const PURPOSES = ["performer", "supplier", "venue", "staff", "refund", "other"];

interface BatchItem extends Money {
  beneficiaryId: string;
  /** The recipient's bank details when the batch was prepared. It pays no others. */
  account?: string;
  /** The batch's name, where it is empty. */
  reference?: string;
  purpose: string;
  description?: string;
  /**
   * The currency that the payment is taken from, where it differs: a seeded item pays 80,000 in
   * EUR from GBP.
   */
  payFrom?: string;
  /** The event's payees that it pays, such as somebody's deposit and balance. The last gets what is left of it. */
  payeeIds?: string[];
  /** What it was to pay is no longer owed, or not all of it. */
  isCalledOff?: boolean;
  /** Its row of `payments`, from when the batch is sent. */
  paymentId?: string;
}

export interface BatchOrder {
  brandId: string;
  name: string;
  items: BatchItem[];
  /** A user's id. */
  preparedBy: string;
  payOn?: string;
  eventId?: string;
}

interface Deed {
  by: string;
  at: number;
}

export interface BatchRow extends BatchOrder {
  id: string;
  /**
   * Starts at 1. callOffPayment and cancelBatch each add 1 when they change the batch.
   */
  version: number;
  createdAt: number;
  /**
   * While neither this nor `cancelled` is set, the batch is only prepared. No status is stored:
   * batchStatusOf works it out from these two and from the rows of `payments`.
   */
  sent?: Deed;
  cancelled?: Deed;
}

/**
 * Sent batches are rebuilt from the payments that are already seeded, so that both tables agree.
 * Two more are written out by hand: one cancelled before it was sent and one that still waits.
 */
function seedBatches(world: World): BatchRow[] {
  const [mara, tobias, now] = [USERS.owner.id, USERS.admin.id, world.startedAt.getTime()];
  const base = { brandId: SEEDED.brandId, version: 1, preparedBy: mara };
  const item = (beneficiaryId: string, amount: number, currency: string, purpose: string, payFrom?: string) => ({
    beneficiaryId,
    account: accountOf(world, { beneficiaryId }),
    amount,
    currency,
    purpose,
    payFrom,
  });
  const sent = Object.entries(SENT_BATCHES).map(([id, name]) => {
    // This is the same `batch_` form that orderOf gives to `sourceId`; the two have to stay alike
    // for the seeded payments to be found.
    const own = payments(world).all(({ sourceId }) => sourceId === `batch_${id}`);
    // The first payment stands for the whole batch, for both its time and its day. Each entry of
    // SENT_BATCHES therefore needs at least one seeded payment, or this line throws.
    const { createdAt: at, payOn } = own[0]!;
    const items = own.map((payment) => ({
      ...item(payment.beneficiaryId, payment.amount, payment.currency, payment.purpose!),
      reference: payment.reference,
      paymentId: payment.id,
    }));
    // The first payment's creation counts as the moment of sending, and the batch was prepared an
    // hour before that. Preparing and sending make it version 2.
    return { ...base, id, name, version: 2, createdAt: at - HOUR, sent: { by: tobias, at }, payOn, items };
  });
  return [
    ...sent,
    {
      ...base,
      id: "2",
      version: 2,
      name: "Poster run",
      createdAt: now - 3 * DAY,
      cancelled: { by: mara, at: now - 2 * DAY },
      items: [item("ben_12", 34_000, "GBP", "supplier")],
    },
    {
      ...base,
      id: "3",
      name: "Artist deposits",
      preparedBy: tobias,
      createdAt: now - 5 * HOUR,
      items: [
        item("ben_3", 120_000, "GBP", "performer"),
        item("ben_5", 80_000, "EUR", "performer", "GBP"),
        item("ben_4", 24_000, "GBP", "staff"),
      ],
    },
  ];
}

export const batches = table<BatchRow>(seedBatches);

/**
 * Turns an item into the order that `payments` understands, with what all items share taken from
 * the batch. The id is optional because createBatch checks its items this way before the batch has
 * a row. An empty reference falls back to the batch's name, just as a missing one does.
 */
export const orderOf = (batch: BatchOrder & { id?: string }, item: BatchItem): PaymentOrder => ({
  brandId: batch.brandId,
  beneficiaryId: item.beneficiaryId,
  amount: item.amount,
  currency: item.currency,
  payFrom: item.payFrom,
  reference: item.reference || batch.name,
  reason: item.description,
  purpose: item.purpose,
  createdBy: batch.preparedBy,
  payOn: batch.payOn,
  eventId: batch.eventId,
  sourceId: `batch_${batch.id}`,
});

const ITEM_STATUSES = {
  SCHEDULED: "scheduled",
  PROCESSING: "sending",
  PAID: "paid",
  FAILED: "failed",
  CANCELLED: "cancelled",
} as const;

/**
 * Once the item has a payment, that payment's status decides alone, and neither `isCalledOff` nor
 * the batch's cancellation is looked at. Before that the item is pending unless one of these two
 * calls it off.
 */
function itemStatusOf(world: World, batch: BatchRow, item: BatchItem) {
  const payment = payments(world).find(item.paymentId);
  if (payment) return ITEM_STATUSES[payment.status];
  return batch.cancelled || item.isCalledOff ? "cancelled" : "pending";
}

/**
 * Sums up the items by the least settled one. Sending comes before scheduled, and both come before
 * paid, so a batch with one payment paid and one still processing is "sending".
 */
function batchStatusOf(world: World, batch: BatchRow) {
  if (!batch.sent && !batch.cancelled)
    return paymentSettingsOf(world, batch.brandId).approval.required ? "awaiting_approval" : "ready";
  // The set holds each status once, so a size above 1 means a mixture. Items that are paid, paid
  // and failed leave two entries and give "partly_paid"; paid and paid leave one and give "paid".
  const found = new Set(batch.items.map((item) => itemStatusOf(world, batch, item)));
  if (found.has("sending")) return "sending";
  if (found.has("scheduled")) return "scheduled";
  if (found.has("paid")) return found.size > 1 ? "partly_paid" : "paid";
  return found.has("failed") ? "failed" : "cancelled";
}

/** The latest payment that was prepared for an event's payee. */
export function payeePaymentOf(world: World, payeeId: string) {
  // Asks only for `payeeIds`, so that it fits batch items and rows of `payments` alike.
  const isTheirs = ({ payeeIds }: { payeeIds?: string[] }) => !!payeeIds?.includes(payeeId);
  const batch = batches(world)
    .all((row) => row.items.some(isTheirs))
    .at(-1);
  const item = batch?.items.find(isTheirs);
  const alone = payments(world).all(isTheirs).at(-1);
  // A payment that carries the payee itself wins only if it is newer than the batch; at the same
  // time the batch wins. Without a batch the comparison is with 0. This answer has no `batch`,
  // which callOffPayment relies on to tell the two kinds apart.
  if (alone && alone.createdAt > (batch?.createdAt ?? 0))
    return { item: alone, status: ITEM_STATUSES[alone.status], payment: alone };
  return (
    batch &&
    item && { batch, item, status: itemStatusOf(world, batch, item), payment: payments(world).find(item.paymentId) }
  );
}

export const payeesChanged = (batch?: object) =>
  bankRefusal(409, "PAYEES_CHANGED", "What is owed to this person has changed", batch);

/** Stops the payment to an event's payee where it hasn't left yet, and says whether it could. */
export function callOffPayment(world: World, payeeId: string): boolean {
  const latest = payeePaymentOf(world, payeeId);
  // Payments made outside a batch, and payees with no payment, can't be called off here.
  if (!latest?.batch) return false;
  // An unsent item is only marked, and the rest of its batch can still go ahead. A scheduled one
  // already has a row of `payments`, so that row is failed instead. With any other status nothing
  // changes, not even the version.
  if (latest.status === "pending") latest.item.isCalledOff = true;
  else if (latest.status === "scheduled") failPayment(latest.payment!, payeesChanged());
  else return false;
  latest.batch.version += 1;
  return true;
}

/** Works through a batch's payments; a refusal says which of them it is about. */
export const eachPayment = <Item, Result>(items: readonly Item[], work: (item: Item) => Result): Result[] =>
  items.map((item, index) => {
    try {
      return work(item);
    } catch (refusal) {
      // The index is added to whatever the refusal already carries beside it. Other errors pass
      // through unmarked, and the first error of either kind ends the loop.
      if (refusal instanceof Refusal) refusal.more.beside = { ...refusal.more.beside, item_index: index };
      throw refusal;
    }
  });

/** Prepares a batch, or refuses it. Nothing moves. */
export function createBatch(world: World, order: BatchOrder): BatchRow {
  const { brandId, name, items, eventId } = order;
  // The batch as a whole is checked first, then each item, and the row is created last. A refusal
  // on the way leaves no half-made batch behind.
  refuseInvalid({
    name: (!name || name.length > TEXT_LIMITS.name) && `Enter a name of up to ${TEXT_LIMITS.name} characters`,
    items: (!items.length || items.length > MAX_PAYMENTS) && `A batch holds 1 to ${MAX_PAYMENTS} payments`,
  });
  if (eventId) bankEventOf(world, brandId, eventId);
  eachPayment(items, (item) => {
    refuseInvalid({
      purpose: !PURPOSES.includes(item.purpose) && "Choose what this payment is for",
      reference: (item.reference ?? "").length > TEXT_LIMITS.reference && "Use a shorter reference",
      description: (item.description ?? "").length > TEXT_LIMITS.description && "Use a shorter note",
    });
    checkPayment(world, orderOf(order, item));
    // Payees who have had no payment yet drop out here, since flatMap flattens the empty list to
    // nothing.
    const earlier = (item.payeeIds ?? []).flatMap((id) => payeePaymentOf(world, id) ?? []);
    // Pending counts as being paid, so a payee who waits in another prepared batch blocks this
    // one. Only a failed or cancelled payment frees the payee for a new one.
    if (earlier.some(({ status }) => status !== "failed" && status !== "cancelled"))
      throw bankRefusal(409, "PAYEES_CHANGED", "One of these people is already paid or being paid");
  });
  // Keeps the bank details as they are now, replacing any `account` that came with the order.
  // checkAccount can later compare them with the recipient's current ones.
  const withAccounts = items.map((item) => ({ ...item, account: accountOf(world, item) }));
  return batches(world).create({ ...order, items: withAccounts, version: 1, createdAt: world.now().getTime() });
}

/** Calls off what hasn't left yet: a prepared batch, or one that waits for its day. */
export function cancelBatch(world: World, batch: BatchRow, userId: string): void {
  // A batch counts as scheduled only while none of its payments is being sent, though some may
  // already be paid or have failed. The refusal carries the batch as it stands.
  if (!["ready", "awaiting_approval", "scheduled"].includes(batchStatusOf(world, batch)))
    throw bankRefusal(
      409,
      "BATCH_NOT_CANCELLABLE",
      "This batch can't be cancelled any more",
      toBatchAnswer(world, batch),
    );
  // Only payments that still wait are cancelled; paid and failed ones keep their status. A batch
  // that was never sent has no payments to find, and its items read as cancelled through
  // `batch.cancelled`.
  for (const payment of batch.items.map(({ paymentId }) => payments(world).find(paymentId)))
    if (payment?.status === "SCHEDULED") payment.status = "CANCELLED";
  batch.cancelled = { by: userId, at: world.now().getTime() };
  batch.version += 1;
}

/**
 * What the payment recorded of the recipient goes before the recipient's present details, so later
 * edits don't alter how a sent payment reads. Before sending, the present details are used. Of
 * several payees only the first is named.
 */
function toItemAnswer(world: World, batch: BatchRow, item: BatchItem) {
  const payment = payments(world).find(item.paymentId);
  const recipient = beneficiaries(world).find(item.beneficiaryId);
  return {
    beneficiary_id: item.beneficiaryId,
    recipient: {
      name: payment?.recipientName ?? (recipient && beneficiaryName(recipient)),
      bank_hint: payment?.bankHint ?? (recipient && bankHintOf(recipient)),
    },
    ...toMoney(item),
    pay_from_currency: item.payFrom,
    reference: item.reference || batch.name,
    purpose: item.purpose,
    description: item.description,
    payee_id: item.payeeIds?.[0],
    status: itemStatusOf(world, batch, item),
    transfer_id: payment?.id,
    failure: payment?.failure,
  };
}

export function toBatchAnswer(world: World, batch: BatchRow) {
  // Wrapping the user in a list lets it be looked up once and used twice. An unknown id gives
  // undefined.
  const actorOf = (id: string) => [world.users.find(id)].map((user) => user && toActor(user))[0];
  // The order of these keys is the order of `history` in the answer. Deeds that haven't happened
  // are dropped there.
  const deeds = {
    prepared: { by: batch.preparedBy, at: batch.createdAt },
    sent: batch.sent,
    cancelled: batch.cancelled,
  };
  const event = world.events.find(batch.eventId);
  return {
    batch_id: batch.id,
    name: batch.name,
    status: batchStatusOf(world, batch),
    version: batch.version,
    totals: totalsByCurrency(batch.items).map(toMoney),
    item_count: batch.items.length,
    event: event && { event_id: event.id, name: event.displayName },
    pay_on: batch.payOn,
    prepared_by: actorOf(batch.preparedBy),
    created_at: toIso(batch.createdAt),
    items: batch.items.map((item) => toItemAnswer(world, batch, item)),
    history: Object.entries(deeds).flatMap(([action, deed]) =>
      deed ? [{ action, by: actorOf(deed.by), at: toIso(deed.at) }] : [],
    ),
  };
}
