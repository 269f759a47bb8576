// What a show came to: its sales and its costs, and what the deal with the performer makes of them.
import { paidIn, payablesAt, type Payable, type Supply } from "../../artists/payables.ts";
import { listedToPay } from "../../banking/home/payee-rows.ts";
import { groupBy, sum } from "../../rows.ts";
import { isLive, netOf, owedOf, toMoneyText } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Item, Order } from "../../sales/records.ts";
import { traderFeesAt } from "../../site/traders/invoices.ts";
import { budgetActuals, budgetSectionsAt } from "../../workspace/budget.ts";
import type { World } from "../../world.ts";
import { dealsAt, extrasOf, type Extra, type OfferRow } from "../offers.ts";
import { dealBySales, neverPaid, ordersAt, recordedSalesAt, ticketsBeside } from "./deal-by-sales.ts";

export interface LineSketch {
  /** "income", "costs", "deal" or "corrections". */
  kind: string;
  label: string;
  /** Above 0 where it adds to the result. */
  amount_cents: number;
  currency: string;
  /** "offer", "tickets", "budget", "act_costs" or "manual". */
  source: string;
  note?: string | null;
  calculation?: { code: string; params: object } | null;
  /** The offer whose performer gets it, or which promises this `extra` beside the fee. */
  offer_id?: number;
  extra?: Extra;
  /** The act that gets it, where its booking says the fee. */
  act_id?: number;
  /** The cost that was entered for an act, or whom the team has listed to pay. */
  cost_id?: number;
  payee_id?: number;
  /** What a supplier has agreed to. */
  supply?: Supply;
}

/** Whether it says what its performer gets. A flat fee is what the booking says by now, as in the payments due. */
const saysFee = ({ talent_booking_id, deal_kind }: OfferRow): boolean => !talent_booking_id || deal_kind !== "flat";

function dealLines(world: World, offer: OfferRow): LineSketch[] {
  const { fee, calculation } = dealBySales(world, offer);
  const line = { kind: "deal", currency: offer.currency, source: "offer" };
  return [
    { ...line, label: offer.performer_name, amount_cents: -fee, calculation, offer_id: Number(offer.id) },
    ...extraLines(offer, fee),
  ];
}

function extraLines(offer: OfferRow, fee?: number): LineSketch[] {
  const { currency, agent_name, agency_fee_percent: percent } = offer;
  return extrasOf(offer, fee)
    .filter(({ cents }) => cents > 0)
    .map(({ kind, cents }) => {
      const agency = {
        label: agent_name ? `Agency fee, ${agent_name}` : "Agency fee",
        calculation: percent
          ? { code: "agency_fee_percent", params: { percent, fee_cents: cents } }
          : { code: "agency_fee_amount", params: {} },
      };
      const buyout = { label: "Buyout", calculation: { code: "buyout", params: {} } };
      const said = kind === "buyout" ? buyout : agency;
      const of = { source: "offer", offer_id: Number(offer.id), extra: kind };
      return { kind: "deal", ...said, amount_cents: -cents, currency, ...of };
    });
}

/** Such as the invoices that companies haven't paid, and what is left to pay after a deposit. */
const unpaidNote = (cents: number, currency: string): string | undefined =>
  cents > 0 ? `${toMoneyText(cents, currency)} of it not paid yet` : undefined;

/** As on the event's performance page but for what was never paid, in each currency that was paid in. */
function salesLines(world: World, eventId: string): LineSketch[] {
  const recorded = recordedSalesAt(world, eventId);
  const isWithoutSome = salesOf(world, eventId).orders.some((order) => neverPaid(order));
  return [...groupBy(ordersAt(world, eventId), ({ currency }) => currency)].flatMap(([currency, orders]) => {
    const line = { kind: "income", currency, source: "tickets" };
    const tickets = orders.flatMap((order) => ticketsBeside(recorded, order).filter(isLive));
    const addOns = sum(
      orders.flatMap((order) => order.addOns),
      netOf,
    );
    const unpaid = (itemsOf: (order: Order) => Item[]) =>
      unpaidNote(
        sum(orders, (order) => owedOf(order, itemsOf(order))),
        currency,
      );
    const notes = [isWithoutSome && "Without unpaid orders", unpaid((order) => ticketsBeside(recorded, order))];
    const note = notes.filter(Boolean).join(". ") || undefined;
    const label = recorded.length ? "Ticket sales without the box office" : "Ticket sales";
    const calculation = { code: "ticket_income", params: { tickets: tickets.length } };
    return [
      { ...line, label, amount_cents: sum(tickets, netOf), calculation, note },
      ...(addOns
        ? [{ ...line, label: "Add-on sales", amount_cents: addOns, note: unpaid((order) => order.addOns) }]
        : []),
    ];
  });
}

/** What was recorded beside the payments, which the budget adds by itself. */
function budgetLines(world: World, eventId: string): LineSketch[] {
  const sections = new Map(budgetSectionsAt(world, eventId).map((section) => [section.key, section]));
  return budgetActuals(world)
    .all((actual) => actual.eventId === eventId)
    .map(({ sectionKey, label, amountCents, currency }) => {
      const isIncome = sections.get(sectionKey)?.type === "revenue";
      return {
        kind: isIncome ? "income" : "costs",
        label,
        amount_cents: isIncome ? amountCents : -amountCents,
        currency,
        source: "budget",
        calculation: isIncome ? null : { code: "budget_actual", params: {} },
      };
    });
}

const ACT_COSTS: Record<string, string | undefined> = { per_diem: "Per diem", backline: "Backline" };

/** What was paid above what was agreed. The parts of an act's fee make up for each other, also once it is booked anew. */
function linesAbove(fees: Payable[], others: Payable[]): LineSketch[] {
  const acts = groupBy(fees, ({ performer_name, payee, currency }) => `${performer_name ?? payee} ${currency}`);
  return [...[...acts].map(([, own]) => own), ...others.map((owed) => [owed])].flatMap((own) => {
    const { payee, performer_name, currency } = own[0]!;
    const above = sum(
      own,
      ({ payments, total_cents }) =>
        // A rate that has changed since makes nothing dearer.
        paidIn(
          currency,
          payments.filter((payment) => payment.currency === currency),
        ) - total_cents,
    );
    const line = { kind: "costs", label: performer_name ?? payee, currency, source: "budget" };
    return above > 0 ? [{ ...line, amount_cents: -above, note: "Paid above what was agreed" }] : [];
  });
}

/** What was agreed with the other acts and with suppliers, paid or not. */
function agreedLines(world: World, eventId: string, deals: OfferRow[]): LineSketch[] {
  const agreed = payablesAt(world, eventId);
  // The booking may have another name than the offer by now.
  const hasDeal = ({ payable_id, performer_name, payee }: Payable) =>
    deals.some(({ talent_booking_id: booking, performer_name: name }) =>
      booking ? booking === payable_id : name === (performer_name ?? payee),
    );
  const fees = agreed.filter((owed) => /^(deposit|balance|fee)$/.test(owed.payable_kind) && !hasDeal(owed));
  const others = agreed.filter(({ payable_kind }) => /^(cost|purchase_order|vendor_quote)$/.test(payable_kind));
  return [
    ...linesAbove(fees, others),
    ...[...groupBy(fees, ({ payable_id, currency }) => `${payable_id} ${currency}`)].map(([, own]) => {
      const { payable_id, payee, performer_name, currency } = own[0]!;
      const guarantee_cents = sum(own, ({ total_cents }) => total_cents);
      return {
        kind: "deal",
        label: performer_name ?? payee,
        amount_cents: -guarantee_cents,
        currency,
        source: "offer",
        calculation: { code: "deal_flat", params: { guarantee_cents } },
        act_id: payable_id,
      };
    }),
    ...agreed
      .filter(({ payable_kind }) => payable_kind === "cost")
      .map(({ what, payee, performer_name, total_cents, currency, payable_id: cost_id }) => ({
        kind: "costs",
        cost_id,
        label: `${ACT_COSTS[what] ?? "Other cost"}, ${performer_name ?? payee}`,
        amount_cents: -total_cents,
        currency,
        source: "act_costs",
        calculation: { code: "act_cost", params: {} },
      })),
    ...agreed
      .filter(({ payable_kind }) => /^(purchase_order|vendor_quote|bank_payment)$/.test(payable_kind))
      .map(({ payable_kind, payable_id, payee, total_cents, currency }) => ({
        kind: "costs",
        supply: { payable_kind, payable_id },
        label: payee,
        amount_cents: -total_cents,
        currency,
        source: "budget",
      })),
    // Whom the team has listed to pay, such as the crew. Once they are paid, they are among the others.
    ...listedToPay(world, eventId).map(({ id, name, amount, currency }) => ({
      kind: "costs",
      payee_id: Number(id),
      label: name,
      amount_cents: -amount,
      currency,
      source: "budget",
    })),
  ];
}

/** What the event earns by its traders, with their share of what they sold, paid or not. */
const traderLines = (world: World, eventId: string): LineSketch[] =>
  [...groupBy(traderFeesAt(world, eventId), ({ currency }) => currency)].map(([currency, fees]) => ({
    kind: "income",
    label: "Traders",
    amount_cents: sum(fees, ({ cents }) => cents),
    currency,
    source: "budget",
    note: unpaidNote(
      sum(fees, (fee) => fee.unpaid),
      currency,
    ),
  }));

export function workOut(world: World, eventId: string, chosen?: OfferRow): LineSketch[] {
  const agreed = dealsAt(world, eventId, chosen);
  const deals = agreed.filter(saysFee);
  return [
    ...salesLines(world, eventId),
    ...traderLines(world, eventId),
    ...budgetLines(world, eventId),
    ...deals.flatMap((offer) => dealLines(world, offer)),
    ...agreedLines(world, eventId, deals),
    ...agreed.filter((offer) => !deals.includes(offer)).flatMap((offer) => extraLines(offer)),
  ];
}
