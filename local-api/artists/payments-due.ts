/*
 * Lists what an event owes, takes in payments and costs, and keeps the bank's suggested payees in
 * line with what is left to pay. Payments and costs are collections opened for creation only;
 * later each row changes through an action that stores a reason on it, so the row itself stays.
 * Listeners registered at load time react to writes of whatever can change the debt and pass the
 * new amounts to the bank rows. A payment has no such listener and does the same from its own
 * write hook.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { oweOnly, payees, payElsewhere } from "../banking/home/payee-rows.ts";
import { toActor } from "../banking/payment-settings.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { whenChanged } from "../workspace/changes.ts";
import { addCollection, amend } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { agentPapers, PAPER, paperStep } from "./agent-papers.ts";
import type { ArtistRow } from "./artists.ts";
import { costFields, costs, paymentFields, payments } from "./deals.ts";
import { allOwedAt, commitmentsAt, isPaid, paidIn, payablesAt, paymentsDueAt, totalsBy } from "./payables.ts";

const READERS = "event.finances";
const DAY_FORM = /^\d{4}-\d\d-\d\d$/;

/** What an act itself would have got beside its fee isn't owed once it is taken off. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  // Only a removal goes on: a new booking has no `before`, an edited one has both.
  if (after || !before) return;
  const { id, eventId, display_name: payee } = before;
  // A cost that names its own payee is left as it is.
  for (const cost of costs(world).all((each) => each.talent_booking_id === Number(id) && !each.payee)) {
    // A cost with payments can't be voided, so it stays and gets the act's name as its payee, now
    // that the booking is gone. One without payments is voided.
    const hadPayments = isPaid(world, { eventId, payable_kind: "cost", payable_id: Number(cost.id) });
    amend(world, "booking_cost", cost, hadPayments ? { payee } : { void_reason: `${payee} was taken off` }, user);
  }
});

/** Leaves the bank no more to pay for an event than is still owed. */
export function oweOnlyDue(world: World, eventId: string): void {
  const suggested = payees(world).all((row) => row.eventId === eventId && !!row.suggestionId);
  // The payables are worked out only if some payee row came from a suggestion.
  const due = suggested.length ? payablesAt(world, eventId) : [];
  for (const { suggestionId } of suggested) {
    const owed = due.find(({ key }) => key === suggestionId);
    // A suggestion that matches no payable any more counts as 0 owed, so nothing of it is left for
    // the bank.
    oweOnly(world, eventId, suggestionId!, owed?.unpaid_cents ?? 0, owed?.currency);
  }
}

// A removal has no `after`, so the event is then read from `before`.
for (const kind of ["talent_booking", "booking_cost", "purchase_order", "offer", "vendor_thread"])
  whenChanged(kind, (world, { before, after }) => oweOnlyDue(world, (after ?? before)!.eventId));

export function addPaymentsDueRoutes(api: Api): void {
  const { app, world } = api;

  app.get("/api/event/:eventId/payments-due", (c) => {
    const items = paymentsDueAt(world, eventFor(c, READERS).id);
    // Overdue is a part of outstanding: 50000 overdue and 20000 due later give 70000 outstanding
    // and 50000 overdue.
    const totals = totalsBy(items, (own) => ({
      outstanding_cents: sum(own, (item) => item.outstanding_cents),
      overdue_cents: sum(own, (item) => (item.state === "overdue" ? item.outstanding_cents : 0)),
      paid_cents: sum(own, (item) => paidIn(item.currency, item.payments)),
    }));
    return c.json({ data: { items, totals } });
  });

  app.get("/api/event/:eventId/purchase-orders/commitments", (c) =>
    c.json({ data: { totals: commitmentsAt(world, eventFor(c, READERS).id) } }),
  );

  // Whoever creates a payment can't send a reversal reason: it is kept out of the accepted fields,
  // and `onCreate` puts its default back.
  const { reversed_reason, ...paid } = paymentFields;
  addCollection(api, {
    path: "payments",
    kind: "payment",
    table: payments,
    readers: READERS,
    only: ["create"],
    fields: paid,
    check({ eventId, payable_kind, payable_id, amount_cents, currency, paid_on }) {
      // Looked up anew for each payment, so earlier ones count: with 50000 outstanding, 50000
      // passes and 50001 is refused. Both refusals come before the messages on single fields.
      const due = allOwedAt(world, eventId).find(
        (each) => each.payable_kind === payable_kind && each.payable_id === payable_id,
      );
      if (!due) throw new Refusal(404, "This is no longer owed");
      if (amount_cents > due.outstanding_cents)
        throw new Refusal(409, "That's more than is still owed", { code: "more_than_owed" });
      return {
        amount_cents: !(Number.isSafeInteger(amount_cents) && amount_cents > 0) && "Enter an amount",
        currency: currency !== due.currency && `This is owed in ${due.currency}`,
        paid_on: !DAY_FORM.test(paid_on) && "Enter a day",
      };
    },
    onCreate: () => ({ reversed_reason }),
    onWritten({ before, after }, { user }) {
      const { eventId, payable_kind, payable_id, amount_cents } = after!;
      // A payment to a payee row is reported once, when it is created; a reversal has a `before`
      // and would otherwise report the same amount again.
      if (payable_kind !== "payee") oweOnlyDue(world, eventId);
      else if (!before) payElsewhere(world, payees(world).find(payable_id)!, amount_cents, toActor(user));
    },
  }).addAction("reverse", (payment, { sent }) => {
    if (payment.reversed_reason) throw new Refusal(409, "This payment was already reversed");
    return { reversed_reason: reasonIn(sent) };
  });

  // Taken out of the accepted fields as with payments, and set to their defaults on creation.
  const { void_reason, invoice_number, is_whole_fee, ...cost } = costFields;
  addCollection(api, {
    path: "booking-costs",
    kind: "booking_cost",
    table: costs,
    readers: READERS,
    only: ["create"],
    fields: cost,
    refersTo: { talent_booking: ["talent_booking_id"] },
    check: ({ talent_booking_id, what, amount_cents }) => ({
      talent_booking_id: !talent_booking_id && "Required",
      what: !/^(per_diem|backline|other)$/.test(what) && "Choose what it is for",
      amount_cents: !(Number.isSafeInteger(amount_cents) && amount_cents > 0) && "Enter an amount",
    }),
    onCreate: () => ({ void_reason, invoice_number, is_whole_fee }),
  }).addAction("void", (row, { sent, user }) => {
    if (row.void_reason) throw new Refusal(409, "This was already removed");
    // Voiding would leave its payments without a cost that is owed, so they have to be reversed
    // first.
    if (isPaid(world, { eventId: row.eventId, payable_kind: "cost", payable_id: Number(row.id) }))
      throw new Refusal(409, "Reverse its payments first", { code: "has_payments" });
    // The agent's invoice that it came from can be added anew.
    for (const paper of agentPapers(world).all(({ cost_id }) => cost_id === Number(row.id)))
      amend(world, PAPER, paper, { ...paperStep(world, paper, "confirmed"), cost_id: null }, user);
    return { void_reason: reasonIn(sent) };
  });
}

/**
 * Gives the trimmed text and refuses a missing or blank one. The result is never empty, which the
 * actions rely on: a filled reason is how they tell that a row is already reversed or voided.
 */
function reasonIn({ reason }: Record<string, unknown>): string {
  const text = String(reason ?? "").trim();
  if (!text) throw new Refusal(400, "Enter a reason");
  return text;
}
