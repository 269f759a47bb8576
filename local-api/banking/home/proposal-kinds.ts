// What the assistant finds in a brand's records, and what accepting each finding does.
import { capitalised } from "../../../src/kit/values/capitalised.ts";
import { payments as recordedPayments } from "../../artists/deals.ts";
import { payablesAt } from "../../artists/payables.ts";
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { toApiDay } from "../../times.ts";
import { budgetActuals, budgetSectionsAt } from "../../workspace/budget.ts";
import { announce } from "../../workspace/changes.ts";
import { enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { SEEDED } from "../account.ts";
import { toBankEvent } from "../bank-events.ts";
import { cardPayments, keptOf } from "../cards/spending.ts";
import { batches, cancelBatch, PURPOSES, type BatchOrder } from "../batches.ts";
import { createInvoice, invoices } from "../invoices.ts";
import { balanceOf, movementsOf } from "../ledger.ts";
import { toMoney, totalsByCurrency, type Money } from "../money.ts";
import { payments } from "../payments.ts";
import { bankRefusal } from "../wire.ts";
import { payees, payeeStatusOf, recipientOf } from "./payee-rows.ts";
import { prepareBatch } from "./payees.ts";

/**
 * Findings are worked out from the records on each call of findingsOf. Their ids are built from
 * the records' own ids or are fixed, so that the same finding keeps its id between calls.
 */
export interface Finding {
  id: string;
  kind: keyof typeof KINDS;
  eventId?: string;
  money: Money;
  /** What the money is the sum of, where the event owes several things by their keys. */
  parts?: { key: string; amount: number }[];
  /**
   * What apply needs beyond the money, read by name and turned into strings there. A finding has
   * to carry the facts that its kind's apply reads.
   */
  facts: Record<string, unknown>;
  working?: { label: string; amount: ReturnType<typeof toMoney> }[];
  sources?: { type: string; label: string; link?: string }[];
}

/**
 * Names what accepting has made. It is all that undoing gets to find it by, so the id has to be
 * enough.
 */
export interface Result {
  type: string;
  id: string;
}

type Work = Finding & { brandId: string; userId: string };

/**
 * Undoing takes two steps: the first call tells whether it is still possible, and the function
 * that it returns does it. A kind without apply, such as low_balance, only informs.
 */
interface Kind {
  movesMoney?: boolean;
  /** Takes an owner or admin, as everything that moves money does. */
  needsManager?: boolean;
  apply?: (world: World, work: Work) => Result;
  /** Null once it is too late. */
  undoing?: (world: World, result: Result) => ((userId: string) => void) | null;
}

/**
 * Amounts are in minor units, so gbp(84_000) is £840.
 */
const gbp = (amount: number) => ({ amount, currency: "GBP" });
const step = (label: string, money: Money) => ({ label, amount: toMoney(money) });

/**
 * Takes only payees with an account of the event's brand. One whose payment failed is left out
 * until somebody reopens them.
 */
const payableOf = (world: World, eventId: string | undefined) =>
  payees(world).all(
    (row) => row.eventId === eventId && !!recipientOf(world, row) && payeeStatusOf(world, row) === "open",
  );

/**
 * Items may come without payeeIds, as an invoice's does; prepareBatch then looks for whom in the
 * event they pay.
 */
function prepare(world: World, work: Work, name: string, items: BatchOrder["items"]): Result {
  const { brandId, eventId, userId } = work;
  return { type: "payout_batch", id: prepareBatch(world, { brandId, eventId, name, items, preparedBy: userId }).id };
}

/**
 * Whether it is too late is judged when this is called, not when the returned function runs.
 */
function undoingBatch(world: World, { id }: Result) {
  const batch = batches(world).find(id)!;
  return batch.sent || batch.cancelled ? null : (userId: string) => cancelBatch(world, batch, userId);
}

const KINDS = {
  payout_batch: {
    movesMoney: true,
    // Looks up the payees again instead of relying on the finding's money, so the batch holds
    // whoever is payable at the time of accepting. The assertion on beneficiaryId holds because
    // payableOf requires a recipient.
    apply(world, work) {
      const items = payableOf(world, work.eventId).map(({ id, beneficiaryId, amount, currency, role }) => {
        const purpose = PURPOSES.includes(role) ? role : "other";
        return { payeeIds: [id], beneficiaryId: beneficiaryId!, amount, currency, purpose };
      });
      return prepare(world, work, world.events.find(work.eventId)!.displayName, items);
    },
    undoing: undoingBatch,
  },
  supplier_invoice: {
    movesMoney: true,
    apply: (world, work) =>
      prepare(world, work, `Invoice ${String(work.facts.invoice_number)}`, [
        { ...work.money, beneficiaryId: String(work.facts.beneficiary_id), purpose: "supplier" },
      ]),
    undoing: undoingBatch,
  },
  artist_settlement: {
    // Lists the performer as a payee of the event, one row for each part, and prepares no payment.
    // That is why this kind isn't marked as moving money.
    apply(world, { eventId = "", money, facts, parts = [] }) {
      const who = {
        name: String(facts.recipient_name),
        beneficiaryId: String(facts.beneficiary_id),
        role: "performer",
      };
      // The first parts are paid whole, and the last one takes the rest.
      let left = money.amount;
      // For parts of 30_000, 50_000 and 40_000, accepting 100_000 gives rows of 30_000, 50_000 and
      // 20_000. Accepting 130_000 gives the last one 50_000. Parts that nothing is left for get no
      // row.
      const ids = parts.flatMap(({ key: suggestionId, amount: due }, place) => {
        const amount = place === parts.length - 1 ? left : Math.min(due, left);
        left -= amount;
        // The amount has to follow the spread of money, or each row would get the whole sum. The
        // part's full due is kept as suggested, even where less is paid.
        const owed = { ...money, ...who, amount, eventId, suggestionId, suggested: due, suggestedIn: money.currency };
        return amount ? payees(world).create({ ...owed, version: 1, status: "open" }).id : [];
      });
      // Several rows share one result, so their ids are joined with commas, and undoing splits
      // them again.
      return { type: "event_payees", id: ids.join() };
    },
    // All or nothing: if one of the rows is being paid, paid, failed or removed, none can be taken
    // back.
    undoing(world, { id }) {
      const rows = id.split(",").map((each) => payees(world).find(each)!);
      if (rows.some((row) => payeeStatusOf(world, row) !== "open")) return null;
      return () => rows.forEach((row) => (row.status = "removed"));
    },
  },
  card_spend: {
    // The finding names its section without looking at the event's budget, so the section is
    // checked before anything is entered.
    apply(world, { eventId, facts, money }) {
      const sectionKey = String(facts.section_key);
      if (!budgetSectionsAt(world, eventId!).some(({ key }) => key === sectionKey))
        throw bankRefusal(422, "VALIDATION_FAILED", "The budget has no such section");
      const { id } = enter(world, "budget_actual", budgetActuals, {
        eventId: eventId!,
        sectionKey,
        label: String(facts.merchant_name),
        amountCents: money.amount,
        currency: money.currency,
        note: null,
        incurredOn: String(facts.date),
      });
      return { type: "budget_actual", id };
    },
    undoing: (world, { id }) => {
      // The entry is kept from before its removal, because the announcement has to tell what it
      // was.
      const before = budgetActuals(world).find(id);
      if (!before) return null;
      return () => {
        budgetActuals(world).remove(id);
        announce(world, "budget_actual", { before });
      };
    },
  },
  deposit_link: {
    needsManager: true,
    apply(world, { brandId, money: { amount, currency }, facts }) {
      const lines = [{ id: "1", description: "Deposit", quantity: 1, amount }];
      const terms = { billing_customer_id: String(facts.customer_id), memo: String(facts.draft_message) };
      return {
        type: "invoice",
        id: createInvoice(world, { brandId, currency, lines, ...terms, days_until_due: 14 }).id,
      };
    },
    // Only a draft can be withdrawn. An invoice with any other status, or one that is gone, gives
    // null.
    undoing: (world, { id }) =>
      invoices(world).find(id)?.status === "DRAFT" ? () => invoices(world).remove(id) : null,
  },
  unusual_spend: { apply: (_, { id }) => ({ type: "card", id }) },
  low_balance: {},
} satisfies Record<string, Kind>;

/**
 * Widened to Kind so that callers can ask for apply, undoing and the flags on any kind, although
 * some entries lack them.
 */
export const kindOf = ({ kind }: Finding): Kind => KINDS[kind];

/** Stands for what the assistant would read in the seeded brand's post and contracts. */
function seededFindings(world: World): Finding[] {
  const at = world.startedAt.getTime();
  const invoice = gbp(84_000);
  // A payment of the same sum into the same account counts from the world's start on, unless it
  // failed or was cancelled. Earlier ones belong to the seeded past and don't settle this invoice.
  const isPaid = payments(world).all(
    ({ beneficiaryId, amount, currency, createdAt, status }) =>
      beneficiaryId === "ben_2" &&
      amount === invoice.amount &&
      currency === invoice.currency &&
      createdAt >= at &&
      !["FAILED", "CANCELLED"].includes(status),
  ).length;
  // A finalized invoice counts while it is unpaid, or if it was paid after the start. A draft
  // doesn't, so the deposit is still found until the invoice is finalized.
  const isBilled = invoices(world).all(
    ({ billing_customer_id: customerId, status, paid_at }) =>
      customerId === "cus_2" && status === "FINALIZED" && !(paid_at && Date.parse(paid_at) < at),
  ).length;
  const act = "The Velvet Foxes";
  // Removed rows don't count as listed, so undoing a settlement brings its finding back.
  const listed = payees(world).all(({ eventId, status }) => eventId === "107" && status !== "removed");
  const owed = payablesAt(world, "107").filter(
    ({ key, payee, outstanding_cents, currency }) =>
      payee === act &&
      outstanding_cents > 0 &&
      currency === "GBP" &&
      !listed.some(({ suggestionId }) => suggestionId === key),
  );
  // Sets the order in which artist_settlement shares out the money: deposits first and fees last.
  // Other kinds of payable are left out.
  const parts = ["deposit", "balance", "fee"].flatMap((kind) =>
    owed
      .filter(({ payable_kind }) => payable_kind === kind)
      .map(({ key, outstanding_cents: amount }) => ({ key, kind, amount })),
  );
  // Only card movements from before the start, so that what is spent later doesn't change these
  // findings.
  const spent = movementsOf(world, SEEDED.brandId).filter((each) => each.type === "card" && each.at < at);
  // The seeded ledger has to hold a purchase with this description, and cardPayments its payment,
  // since both are used without a check.
  const supplies = spent.findLast(({ description }) => description === "Stagehand Supplies")!;
  const paidForSupplies = cardPayments(world).find(supplies.sourceId)!;
  // Spending is negative in the ledger, so the largest of the last 30 has the lowest amount:
  // -9_000 beats -4_000. On a tie the earlier one stays.
  const largest = spent.slice(-30).reduce((most, each) => (each.amount < most.amount ? each : most));
  // Turns the ledger's sign around, so -9_000 becomes a finding of 9_000. A caller with a positive
  // amount has to negate it first.
  const ofCard = ({ amount, description, at: paidAt }: typeof largest, more = {}) => ({
    money: gbp(-amount),
    facts: { merchant_name: description, date: toApiDay(paidAt), ...more },
    sources: [{ type: "card_transaction", label: description, link: `/brand/${SEEDED.brandId}/banking/transactions` }],
  });
  // Each finding drops out once its work is done. The one for supplies also goes when the purchase
  // has an event, because cardSpend covers such purchases, with ids of the same form.
  return [
    ...(isPaid
      ? []
      : [
          {
            id: "invoice_2291",
            kind: "supplier_invoice" as const,
            eventId: "101",
            money: invoice,
            facts: {
              invoice_number: "BW-2291",
              beneficiary_id: "ben_2",
              recipient_name: "Brightwire",
              due_date: toApiDay(at + 6 * DAY),
              has_bank_details: true,
            },
            working: [step("Lighting hire", gbp(70_000)), step("VAT at 20%", gbp(14_000))],
            sources: [{ type: "invoice", label: "BW-2291" }],
          },
        ]),
    ...(parts.length
      ? [
          {
            id: "settlement_107",
            kind: "artist_settlement" as const,
            eventId: "107",
            money: gbp(sum(parts, ({ amount }) => amount)),
            parts,
            facts: { beneficiary_id: "ben_3", recipient_name: act, missing_inputs: ["tax"] },
            working: parts.map(({ kind, amount }) => step(capitalised(kind), gbp(amount))),
            sources: [{ type: "ticket_sales", label: "Harvest Supper", link: "/event/107/performance" }],
          },
        ]
      : []),
    ...(paidForSupplies.eventId || !keptOf(paidForSupplies)
      ? []
      : [
          {
            id: `budget_${supplies.sourceId}_101`,
            kind: "card_spend" as const,
            eventId: "101",
            ...ofCard(
              { ...supplies, amount: -keptOf(paidForSupplies) },
              { section_key: "production", section_label: "Production" },
            ),
          },
        ]),
    ...(isBilled
      ? []
      : [
          {
            id: "deposit_cus_2",
            kind: "deposit_link" as const,
            money: gbp(30_000),
            facts: {
              customer_id: "cus_2",
              customer_name: "Harbour Film Club",
              draft_message: "The deposit for your hire of the main hall.",
            },
            working: [step("25% of the hire fee", gbp(30_000))],
            sources: [{ type: "contract", label: "Main hall hire" }],
          },
        ]),
    { id: `unusual_${largest.id}`, kind: "unusual_spend", ...ofCard(largest) },
  ];
}

/** What was paid by card for an event, for its budget, unless the team has recorded there what it was for. */
const cardSpend = (world: World, brandId: string): Finding[] =>
  cardPayments(world)
    .all((row) => row.brandId === brandId && !!row.eventId && row.status === "CLEARED" && keptOf(row) > 0)
    .filter(
      ({ eventId, amount }) =>
        !recordedPayments(world).all(
          (each) =>
            each.eventId === eventId && !each.reversed_reason && each.method === "card" && each.amount_cents === amount,
        ).length,
    )
    .map((payment) => ({ ...payment, amount: keptOf(payment) }))
    .map(({ id, eventId, merchant, amount, currency, at }) => ({
      id: `budget_${id}_${eventId}`,
      kind: "card_spend",
      eventId,
      money: { amount, currency },
      facts: {
        merchant_name: merchant,
        date: toApiDay(at),
        section_key: "production",
        section_label: "Production",
      },
      sources: [{ type: "card_transaction", label: merchant, link: `/brand/${brandId}/banking/transactions` }],
    }));

export function findingsOf(world: World, brandId: string): Finding[] {
  const findings = cardSpend(world, brandId);
  for (const batch of batches(world).all((row) => row.brandId === brandId && !row.sent && !row.cancelled)) {
    // An item paid from another currency doesn't draw on the balance in its own, so it is left
    // out.
    const costs = batch.items.filter(({ payFrom, currency }) => !payFrom || payFrom === currency);
    for (const { amount, currency } of totalsByCurrency(costs)) {
      // Each batch is measured by itself against the balance. One of 50_000 with 30_000 held is
      // short by 20_000, and the two working lines, 50_000 and -30_000, add up to that.
      const held = balanceOf(world, brandId, currency);
      if (amount <= held) continue;
      findings.push({
        id: `low_${batch.id}_${currency}`,
        kind: "low_balance",
        money: { amount: amount - held, currency },
        facts: { batch_id: batch.id },
        working: [step(batch.name, { amount, currency }), step("Your balance", { amount: -held, currency })],
      });
    }
  }
  for (const event of world.events.all(({ ownerId }) => ownerId === brandId)) {
    const owed = payableOf(world, event.id);
    if (!owed.length || toBankEvent(world, event).lifecycle !== "ended") continue;
    // A finding has room for one currency only, so an event that owes in several gets none. There
    // is at least one total, since owed isn't empty.
    const [total, ...others] = totalsByCurrency(owed);
    if (others.length) continue;
    // The id lists the payees, so the finding becomes a new one as soon as somebody joins or
    // leaves them.
    findings.push({
      id: `payees_${event.id}_${owed.map(({ id }) => id).join("_")}`,
      kind: "payout_batch",
      eventId: event.id,
      money: total!,
      facts: {},
      working: owed.map((row) => step(row.name, row)),
      sources: [{ type: "payees", label: event.displayName, link: `/brand/${brandId}/banking/events/${event.id}` }],
    });
  }
  return brandId === SEEDED.brandId ? [...findings, ...seededFindings(world)] : findings;
}
