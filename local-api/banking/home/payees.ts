// Whom an event has to pay. Once a batch pays someone, their status is that payment's.
import type { Context } from "hono";
import { capitalised } from "../../../src/kit/values/capitalised.ts";
import { readAttributes } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { payablesAt } from "../../artists/payables.ts";
import { oweOnlyDue } from "../../artists/payments-due.ts";
import { sum } from "../../rows.ts";
import { toIso } from "../../times.ts";
import { isSettled } from "../../venue-operations/settlements/settlements.ts";
import type { World } from "../../world.ts";
import { BANK, bankingBrandFor } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { createBatch, payeePaymentOf, type BatchOrder, type BatchRow } from "../batches.ts";
import { bankHintOf, beneficiaries, beneficiaryName, beneficiaryOf } from "../beneficiaries.ts";
import { readMoney, toMoney } from "../money.ts";
import type { PaymentOrder } from "../payment-record.ts";
import { toActor } from "../payment-settings.ts";
import {
  isWorth,
  payeeAccountOf,
  payeeAmountOf,
  payees,
  payeeStatusOf,
  recipientOf,
  type Owed,
  type PayeeRow,
} from "./payee-rows.ts";
import { bankRefusal, checkVersion, oncePerRequestId, refuseInvalid } from "../wire.ts";

const ROLES = ["performer", "supplier", "venue", "staff", "partner", "other"];

/**
 * Here amount is what is due next and dueLater the rest of the same debt, so the two add up to
 * what is outstanding.
 */
interface Suggestion extends Owed {
  dueLater: number;
  isFinal: boolean;
  note: string;
}

/** The account that somebody was last paid into, such as a performer's by another name. */
const paidBefore = (world: World, eventId: string, payee: string) =>
  payees(world)
    .all((row) => !!payee && row.name === payee && !!recipientOf(world, { ...row, eventId }))
    .at(-1)?.beneficiaryId;

/** Of two recipients with the same name, the team chooses. */
function accountFor(world: World, eventId: string, payee: string): string | undefined {
  const brandId = world.events.find(eventId)?.ownerId;
  // The second match is taken only to learn whether the name is ambiguous. If it is, nothing is
  // returned, not even an account that was paid before; that is tried only when no recipient has
  // the name.
  const [named, namesake] = beneficiaries(world).all(
    (each) => each.brandId === brandId && beneficiaryName(each) === payee,
  );
  return namesake ? undefined : (named?.id ?? paidBefore(world, eventId, payee));
}

/** What the event owes, by whatever says so. Of an order that is paid in parts, the next. */
const suggestionsAt = (world: World, eventId: string): Suggestion[] =>
  payablesAt(world, eventId)
    .filter(({ outstanding_cents }) => outstanding_cents > 0)
    .map(({ key, payee, payable_kind, what, outstanding_cents, parts, currency }) => {
      // With 100_000 outstanding in parts of 40_000 and 60_000, amount is 40_000 and dueLater
      // 60_000. Without parts it is all due now, and dueLater is 0.
      const amount = parts[0]?.cents ?? outstanding_cents;
      const isSupplier = /^(purchase_order|vendor_quote)$/.test(payable_kind);
      return {
        id: key,
        eventId,
        name: payee,
        role: isSupplier ? "supplier" : "performer",
        amount,
        dueLater: outstanding_cents - amount,
        currency,
        beneficiaryId: accountFor(world, eventId, payee),
        source: isSupplier ? "vendor_booking" : "talent_booking",
        note: capitalised(what.replaceAll("_", " ")),
        // What is left of a fee may still change on the night.
        isFinal: !/^(balance|fee)$/.test(what) || isSettled(world, Number(eventId)),
      };
    });

function toOwedAnswer(world: World, row: Owed) {
  // An account of another brand counts as none, so the id and the recipient are left out together.
  const recipient = recipientOf(world, row);
  return {
    name: row.name,
    role: row.role,
    ...toMoney(row),
    source: row.source ?? "manual",
    beneficiary_id: recipient?.id,
    recipient: recipient && { name: beneficiaryName(recipient), bank_hint: bankHintOf(recipient) },
  };
}

/**
 * While the bank is paying or has paid this payee, the answer takes amount and account from that
 * payment, without touching the stored row. The status is derived too, so it may be in_payment or
 * payment_failed, which no row stores.
 */
const toAnswer = (world: World, row: PayeeRow) => ({
  ...toOwedAnswer(world, {
    ...row,
    amount: payeeAmountOf(world, row),
    beneficiaryId: payeeAccountOf(world, row),
  }),
  payee_id: row.id,
  note: row.note,
  status: payeeStatusOf(world, row),
  version: row.version,
  updated_by: row.updated?.by,
  updated_at: row.updated && toIso(row.updated.at),
});

const listedFor = (world: World, eventId: string) =>
  payees(world).all((row) => row.eventId === eventId && row.status !== "removed");

/**
 * A failed payment leaves its payee owed, so they count as open here, whereas those being paid or
 * already paid don't.
 */
const openFor = (world: World, eventId: string) =>
  listedFor(world, eventId).filter((row) => /^(open|payment_failed)$/.test(payeeStatusOf(world, row)));

/** Also what is left of something that was paid in part. */
function suggestedFor(world: World, eventId: string): Suggestion[] {
  // A suggestion is held back while an open row has its key. Once that row is in payment, paid or
  // removed, whatever payablesAt still finds outstanding is suggested again.
  const open = openFor(world, eventId);
  return suggestionsAt(world, eventId).filter((each) => !open.some((row) => row.suggestionId === each.id));
}

/**
 * Keeps what was owed apart from the row's own amount and currency, which the caller sets, so that
 * the team can pay another sum and the two can still be compared.
 */
const asSuggested = ({ id, source, amount, currency, dueLater }: Suggestion) => ({
  source,
  suggestionId: id,
  suggested: amount,
  suggestedIn: currency,
  dueLater,
});

/** Somebody may type in whom the bookings suggest. */
const isSameDebt = (owed: Suggestion, typed: Pick<Owed, "name" | "role" | "amount" | "currency">) =>
  owed.name.toLowerCase() === typed.name.toLowerCase() &&
  owed.role === typed.role &&
  owed.currency === typed.currency &&
  owed.amount === typed.amount;

type EventPayment = Pick<PaymentOrder, "beneficiaryId" | "purpose" | "amount" | "currency">;

/** The event's payees whom a payment is for where nobody said so: otherwise they would still be owed it. */
export function payeesFor(world: World, eventId: string, payment: EventPayment, isOnlyStranger = true): string[] {
  // The search narrows in steps: who the recipient could be among those owed, then one debt that
  // the payment covers whole, then several that it covers together. An empty list means that no
  // payee fits.
  const { beneficiaryId, purpose, amount, currency } = payment;
  if (purpose === "refund") return [];
  const recipient = beneficiaries(world).find(beneficiaryId);
  const paidTo = recipient ? beneficiaryName(recipient) : "";
  const isMeant = ({ role }: Owed) => role === purpose;
  // In the same currency a payment is whole if it equals the part due now or all of the debt: for
  // 40_000 now and 60_000 later, both 40_000 and 100_000 are. In another currency isWorth allows a
  // difference of just under 10%.
  const isWhole = (owed: PayeeRow | Suggestion) =>
    owed.currency === currency
      ? [owed.amount, owed.amount + (owed.dueLater ?? 0)].includes(amount)
      : isWorth(payment, owed);
  // Only rows have a status, which tells them from suggestions. A suggestion becomes a row here,
  // so that the payment has an id to refer to. As this writes to the table, it is called only for
  // those finally chosen.
  function idOf(owed: PayeeRow | Suggestion): string {
    if ("status" in owed) return owed.id;
    const { name, role, note, amount: due, currency: dueIn } = owed;
    const row = { ...asSuggested(owed), amount: due, currency: dueIn, beneficiaryId, eventId, name, role, note };
    return payees(world).create({ ...row, version: 1, status: "open" }).id;
  }

  // "The Velvet Foxes" may have the account of "The Velvet Foxes LLP"; of two called Sam Taylor, the team has chosen one.
  const isTheirs = (owed: PayeeRow | Suggestion) =>
    owed.beneficiaryId === beneficiaryId ||
    (!("status" in owed && owed.beneficiaryId) && !!owed.name && `${paidTo} `.startsWith(`${owed.name} `));
  // Rows come before suggestions, so what the team has listed is matched and paid off first.
  const owedHere = [...openFor(world, eventId), ...suggestedFor(world, eventId)];
  const totalOf = (owed: Owed[]) => sum(owed, (each) => (each.currency === currency ? each.amount : 0));
  // Performers seldom have an account in the name that they appear by. Where only one is owed, and only one stranger
  // is paid, it is theirs.
  const alike = owedHere.filter((owed) => isMeant(owed) && !owed.beneficiaryId);
  // Counts names, not debts: a deposit and a fee owed to one performer are still one payee's.
  const isOnes = new Set(alike.map(({ name }) => name)).size === 1;
  const isExact = totalOf(alike) === amount || alike.some((owed) => owed.currency === currency && isWhole(owed));
  const named = owedHere.filter(isTheirs);
  // A match by account or name wins. The guess from role and amount is made only if the caller
  // allows it and there is no such match.
  const theirs = isOnlyStranger && !named.length && isOnes && isExact ? alike : named;
  const wholes = theirs.filter(isWhole);
  // Of several debts that fit exactly, one whose role is the payment's purpose is preferred.
  const whole = wholes.find(isMeant) ?? wholes[0];
  if (whole) return [idOf(whole)];
  const inCurrency = theirs.filter((owed) => owed.currency === currency);
  // If everything owed to them adds up to the payment, it covers all of it, whatever the roles.
  // Otherwise only debts of the payment's purpose count.
  const parts = totalOf(theirs) === amount ? inCurrency : inCurrency.filter(isMeant);
  // With tax or travel costs, it may be more than was agreed.
  if (amount > 1.3 * totalOf(parts)) return [];
  // Debts are covered in order until the money runs out. A payment of 40_000 towards 30_000,
  // 20_000 and 10_000 takes the first two, as left goes from 40_000 to 10_000 to -10_000. The last
  // one taken may be covered only in part, and payeeAmountOf relies on that order to work out its
  // share.
  let left = amount;
  const paid = parts.filter((owed) => {
    const isPaid = left > 0;
    left -= owed.amount;
    return isPaid;
  });
  return paid.map(idOf);
}

/** A batch whose payments are for what its event owes, also where nobody said so. */
export function prepareBatch(world: World, order: BatchOrder): BatchRow {
  // Payees that the order names are kept. The others are matched in two passes: first by account
  // or name alone, then, for payments that found nobody, with the looser guess. Trying every
  // payment the strict way first shows which ones are strangers.
  const batch = createBatch(world, order);
  const { eventId, items } = batch;
  if (!eventId) return batch;
  for (const item of items) item.payeeIds ??= payeesFor(world, eventId, item, false);
  const strangers = items.filter(({ payeeIds }) => !payeeIds?.length);
  for (const item of strangers) {
    // Two unmatched performers with different accounts could each be the one who is owed, so
    // neither is guessed. Two unmatched payments into the same account don't rule each other out.
    const isOther = (each: EventPayment) => each.purpose === item.purpose && each.beneficiaryId !== item.beneficiaryId;
    if (!strangers.some(isOther)) item.payeeIds = payeesFor(world, eventId, item);
  }
  return batch;
}

type Sent = Partial<
  Record<"name" | "role" | "note" | "amount" | "currency" | "beneficiary_id" | "suggestion_id", string>
> & {
  request_id?: string;
  expected_version?: number;
};

/**
 * Reads a whole payee, both for a new one and for an edit. In an edit, a role left out becomes
 * other, and a beneficiary_id left out takes the account away. Without a recipient there is no
 * account currency to compare with.
 */
function readPayee(world: World, brandId: string, sent: Sent) {
  const [name, role] = [sent.name?.trim() ?? "", sent.role ?? "other"];
  refuseInvalid({ name: !name && "Enter a name", role: !ROLES.includes(role) && "Choose what they do" });
  const money = readMoney(sent.amount, sent.currency);
  const recipient = sent.beneficiary_id ? beneficiaryOf(world, brandId, sent.beneficiary_id) : undefined;
  const takes = recipient?.beneficiary.bank_details.account_currency;
  refuseInvalid({ currency: !!takes && takes !== money.currency && `This recipient's account takes ${takes}` });
  return { ...money, name, role, note: sent.note, beneficiaryId: recipient?.id };
}

/**
 * The from lists are compared with the derived status, while to is what gets stored. That is why
 * payment_failed appears only in from.
 */
const ACTIONS = {
  "mark-paid-elsewhere": { from: ["open"], to: "paid_elsewhere" },
  remove: { from: ["open"], to: "removed" },
  reopen: { from: ["paid_elsewhere", "payment_failed"], to: "open" },
} as const;

export function addPayees({ app, world }: Api): void {
  const path = `${BANK}/events/:eventId/payees`;
  const eventFor = (c: Context) => bankEventOf(world, bankingBrandFor(c).id, c.req.param("eventId"));
  const updatedBy = (c: Context) => ({ by: toActor(userOf(c, world)), at: world.now().getTime() });

  // Every edit and action on a listed payee goes through here. The event, the version and the
  // status are checked before the row is touched, so a refusal leaves it as it was.
  async function change(
    c: Context,
    from: readonly string[],
    changes: (sent: Sent, row: PayeeRow) => Partial<PayeeRow>,
  ) {
    const row = payees(world).find(c.req.param("payeeId"));
    if (eventFor(c).id !== row?.eventId) throw bankRefusal(404, "PAYEE_NOT_FOUND", "This event has no such payee");
    const sent = await readAttributes<Sent>(c);
    const before = toAnswer(world, row);
    checkVersion(sent.expected_version, before);
    if (!from.includes(before.status)) throw bankRefusal(409, "VERSION_CONFLICT", "This payee has moved on", before);
    // Has to be read before the assignment overwrites the status. What is due is worked out again
    // afterwards, once the row is open.
    const isReopened = row.status === "paid_elsewhere";
    Object.assign(row, changes(sent, row), { version: row.version + 1, updated: updatedBy(c) });
    if (isReopened) oweOnlyDue(world, row.eventId);
    return c.json({ item: toAnswer(world, row) });
  }

  app.get(path, (c) => {
    const { id } = eventFor(c);
    const suggestions = suggestedFor(world, id).map((each) => ({
      ...toOwedAnswer(world, each),
      suggestion_id: each.id,
      note: each.note,
      needs_final_amount: !each.isFinal,
    }));
    return c.json({ items: listedFor(world, id).map((row) => toAnswer(world, row)), suggestions });
  });

  app.post(path, async (c) => {
    const { id: eventId, ownerId: brandId } = eventFor(c);
    const sent = await readAttributes<Sent>(c);
    const row = oncePerRequestId(c, sent, () => {
      const payee = readPayee(world, brandId, sent);
      // A suggestion_id decides alone. Without one, a typed payee with the same name, role,
      // currency and amount is linked to the suggestion, which would otherwise stay on offer
      // beside the new row. The name may differ in case, but another amount makes it a separate
      // debt.
      const suggestion = suggestedFor(world, eventId).find((each) =>
        sent.suggestion_id ? each.id === sent.suggestion_id : isSameDebt(each, payee),
      );
      if (sent.suggestion_id && !suggestion)
        throw bankRefusal(409, "PAYEE_EXISTS", "This is paid, or on the list already");
      // The amount typed in stays the row's own, and the suggestion's goes into suggested.
      return payees(world).create({
        ...payee,
        eventId,
        ...(suggestion && asSuggested(suggestion)),
        version: 1,
        status: "open",
        updated: updatedBy(c),
      });
    });
    return c.json({ item: toAnswer(world, row) }, 201);
  });

  // A payee whose payment failed can't be edited until they are reopened.
  app.patch(`${path}/:payeeId`, (c) => change(c, ["open"], (sent) => readPayee(world, bankingBrandFor(c).id, sent)));

  // Remembers the latest payment, if there is one. On reopening after a failure this makes
  // payeeStatusOf disregard that payment and give open; otherwise the payee would stay
  // payment_failed. A later payment that fails has another id, and shows again.
  for (const [action, { from, to }] of Object.entries(ACTIONS))
    app.post(`${path}/:payeeId/${action}`, (c) =>
      change(c, from, (sent, row) => ({
        status: to,
        note: sent.note ?? row.note,
        reopenedAfter: payeePaymentOf(world, row.id)?.payment?.id,
      })),
    );
}
