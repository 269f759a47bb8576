// What an event has agreed to pay. The payments due, the money committed, the budget and the bank all read it here.
import { DAY } from "../clock.ts";
import { payeePaymentOf } from "../banking/batches.ts";
import {
  beingPaidFor,
  listedToPay,
  payeeAmountOf,
  payees,
  payeeStatusOf,
  paymentsOfSuggestion,
} from "../banking/home/payee-rows.ts";
import type { Money } from "../banking/money.ts";
import type { PaymentRow as BankPaymentRow } from "../banking/payment-record.ts";
import { payments as bankPayments } from "../banking/payments.ts";
import { groupBy, sum } from "../rows.ts";
import { convert, isHeldByOrganiser, mainCurrencyOf, partsOf as partsOfOrder } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { dayAt } from "../events/event-rules.ts";
import { toApiDay } from "../times.ts";
import { dealsAt, extrasOf, isAgreed, offersAt, type OfferRow } from "../venue-operations/offers.ts";
import { dealBySales } from "../venue-operations/settlements/deal-by-sales.ts";
import { deletedFrom } from "../workspace/changes.ts";
import { vendorThreads } from "../workspace/vendor-threads.ts";
import type { World } from "../world.ts";
import { artists, isBookedAgain, restOf, type ArtistRow } from "./artists.ts";
import { costs, payments, purchaseOrders, type PaymentRow, type PurchaseOrderRow } from "./deals.ts";

interface Owed {
  /**
   * Part of an act's fee ("deposit", "balance" or "fee"), "venue_offer", "offer_buyout", "offer_agency_fee", "cost",
   * "purchase_order", "vendor_quote" or "bank_payment".
   */
  payable_kind: string;
  /** The act's, the offer's, the cost's, the order's or the vendor thread's. */
  payable_id: number;
  payee: string;
  /** The act that it is for, where somebody else is paid. */
  performer_name: string | null;
  /** Of a part of a fee: the act's booking, or the one by which it was booked again. */
  booking_id: number | null;
  what: string;
  total_cents: number;
  currency: string;
  due_date: string | null;
  /** What can be removed to owe this no more. */
  cost_id: number | null;
  invoice: { number: string; agreed_cents: number | null; agreed_currency?: string } | null;
  /** From a hire list. */
  is_hire: boolean;
  /** What its invoices ask for by a day of their own. The rest is due with the whole. */
  parts: DuePart[];
}

interface DuePart {
  cents: number;
  due_date: string;
}

/** An order or a quote. */
export type Supply = Pick<Owed, "payable_kind" | "payable_id">;

export interface Payable extends Owed {
  key: string;
  state: string;
  unpaid_cents: number;
  /** Without what the bank is paying at the moment, so that nobody pays it again. */
  outstanding_cents: number;
  /** Also those that were reversed. */
  payments: (Pick<PaymentRow, "id" | "amount_cents" | "currency" | "paid_on" | "method" | "reversed_reason"> & {
    reversible: boolean;
  })[];
}

const nothingElse = { performer_name: null, booking_id: null, cost_id: null, invoice: null, is_hire: false, parts: [] };

/** Its performer was paid after the show. */
const isOfPastSeason = (world: World, { show_date }: OfferRow): boolean =>
  !!show_date && show_date <= toApiDay(+world.startedAt - 60 * DAY);

function feeOf(world: World, offer: OfferRow): number {
  if (isOfPastSeason(world, offer)) offer.settled_cents ??= dealBySales(world, offer).fee;
  return offer.settled_cents ?? offer.guarantee_cents ?? 0;
}

const extrasOwedOf = (offer: OfferRow) =>
  extrasOf(offer).map(({ kind, payee, cents }) => ({ kind, payee, cents: offer.settled_extras?.[kind] ?? cents }));

/** What an order's invoices ask for beyond what was paid: the balance, once the deposit is. */
function partsOf({ invoices, total_cents }: PurchaseOrderRow, paid: number): DuePart[] {
  let [covered, left] = [paid, total_cents - paid];
  const lastOfAll = invoices.findLastIndex(({ amount_cents }) => (amount_cents ?? 0) >= total_cents);
  return invoices.flatMap(({ amount_cents, due_date }, place) => {
    const asked = amount_cents ?? 0;
    // One for the whole order takes the place of an earlier one, as where the supplier gives it a later day.
    if (asked >= total_cents && place < lastOfAll) return [];
    const cents = Math.min(Math.max(asked - covered, 0), left);
    covered = Math.max(covered - asked, 0);
    if (!due_date || cents <= 0) return [];
    left -= cents;
    return { cents, due_date };
  });
}

function owedAt(world: World, eventId: string): Owed[] {
  const ofEvent = (row: { eventId: string }) => row.eventId === eventId;
  const known = artists(world).all(ofEvent);
  // Whoever was taken off after a payment has been paid all the same.
  const gone = deletedFrom<ArtistRow>(world, "talent_booking", eventId);
  const acts = [...known, ...gone];
  const offersMade = offersAt(world, eventId);
  const costsNow = costs(world)
    .all((cost) => ofEvent(cost) && !cost.void_reason)
    .map((cost) => {
      const performer = acts.find(({ id }) => Number(id) === cost.talent_booking_id)?.display_name ?? "";
      return {
        ...cost,
        payee: cost.payee || performer,
        performer_name: cost.payee && cost.payee !== performer ? performer : null,
        total_cents: cost.amount_cents,
        cost_id: Number(cost.id),
      };
    });

  const fees = acts.flatMap((act) => {
    const actId = Number(act.id);
    const own = offersMade.filter((offer) => offer.talent_booking_id === actId);
    const isBooked = !gone.includes(act) && (!own.length || own.some(isAgreed));
    const { fee_amount_cents: fee, balance_due_date: balanceDue } = act;
    const currency = act.fee_currency ?? "GBP";
    const invoiceFor = (what: string) =>
      costsNow.findLast((cost) => cost.talent_booking_id === actId && cost.what === what);
    /** How much of the fee an invoice is for, where the booking names no amount for that part. */
    const invoicedOf = (what: string, left: number) => {
      const invoice = invoiceFor(what);
      return invoice?.currency === currency ? Math.min(invoice.total_cents, Math.max(left, 0)) : 0;
    };
    const deposit = act.deposit_amount_cents || invoicedOf("deposit", fee - act.balance_amount_cents);
    const balance = act.balance_amount_cents || invoicedOf("balance", fee - deposit);
    const parts = [
      { what: "deposit", total_cents: deposit, due_date: act.deposit_due_date },
      { what: "balance", total_cents: balance, due_date: balanceDue },
      // What no amount was entered for is the balance.
      { what: "fee", total_cents: restOf(fee, deposit + balance), due_date: balance ? null : balanceDue },
    ];
    const isDivided = act.deposit_amount_cents + act.balance_amount_cents > 0;
    const [one, other] = ["deposit", "balance"].map(invoiceFor);
    /** Invoices that add the same tax to the deposit and to the balance: neither is for all, however large its part is. */
    const areTaxed =
      one?.currency === currency &&
      other?.currency === currency &&
      Math.min(one.total_cents, other.total_cents) < fee &&
      // Each is rounded to the cent.
      Math.abs(one.total_cents * balance - other.total_cents * deposit) <= deposit + balance;
    /** What the parts so far come to, and whether an invoice for one of them asks for all. */
    let [before, isAllAsked] = [0, false];
    const again = gone.includes(act) && known.find((each) => isBookedAgain(world, act, each));
    const booking_id = Number((again || act).id);
    return parts.map((part) => {
      const payable = { eventId, payable_kind: part.what, payable_id: actId, booking_id };
      const agreed = { payee: act.display_name, currency, ...part };
      // Whoever was paid before the booking fell through is owed no more, and has it towards the fee once booked again.
      if (!isBooked)
        return { ...nothingElse, ...agreed, ...payable, total_cents: again ? 0 : paidFor(world, payable, currency) };
      // What the fee was raised by since.
      if (isAllAsked) agreed.total_cents = Math.max(fee - before, 0);
      const own = invoiceFor(part.what);
      // One for the whole fee, as any that came before the fee was divided, asks for the other parts, too.
      const isForAll =
        own?.currency === currency &&
        ((fee > 0 && (own.is_whole_fee || own.total_cents >= fee) && !(areTaxed && part.what !== "fee")) ||
          (part.what === "fee" && isDivided));
      const invoice = isAllAsked && !isForAll ? undefined : own;
      const invoiced = invoice && {
        ...invoice,
        total_cents: Math.max(invoice.total_cents - (isForAll ? before : 0), 0),
      };
      before += invoiced?.currency === currency ? invoiced.total_cents : agreed.total_cents;
      isAllAsked ||= isForAll;
      const differs =
        !!invoiced && (invoiced.currency !== agreed.currency || invoiced.total_cents !== agreed.total_cents);
      return {
        ...nothingElse,
        ...agreed,
        ...(invoiced && {
          ...invoiced,
          due_date: invoiced.due_date ?? part.due_date,
          invoice: {
            number: invoiced.invoice_number ?? "",
            agreed_cents: (differs && agreed.total_cents) || null,
            agreed_currency: agreed.currency,
          },
        }),
        ...payable,
      };
    });
  });
  const deals = dealsAt(world, eventId);
  const booked = offersMade.filter((offer) => isAgreed(offer) && !offer.talent_booking_id);
  return [
    ...fees,
    ...booked.map((offer) => ({
      ...nothingElse,
      payable_kind: "venue_offer",
      payable_id: Number(offer.id),
      payee: offer.performer_name,
      what: "fee",
      total_cents: feeOf(world, offer),
      currency: offer.currency,
      due_date: offer.balance_due_on ?? offer.show_date,
    })),
    ...offersMade.flatMap((offer) =>
      extrasOwedOf(offer).map(({ kind, payee, cents }) => {
        const payable = { eventId, payable_kind: `offer_${kind}`, payable_id: Number(offer.id) };
        return {
          ...nothingElse,
          ...payable,
          payee,
          performer_name: payee === offer.performer_name ? null : offer.performer_name,
          what: kind === "buyout" ? "per_diem" : "fee",
          total_cents: deals.includes(offer) ? cents : paidFor(world, payable, offer.currency),
          currency: offer.currency,
          due_date: offer.balance_due_on ?? offer.show_date,
        };
      }),
    ),
    ...costsNow
      .filter(({ what }) => !/^(deposit|balance|fee)$/.test(what))
      .map((cost) => ({
        ...nothingElse,
        ...cost,
        payable_kind: "cost",
        payable_id: cost.cost_id,
        invoice: cost.invoice_number === null ? null : { number: cost.invoice_number, agreed_cents: null },
      })),
    ...purchaseOrders(world)
      .all(ofEvent)
      .map((order) => {
        const payable = { eventId, payable_kind: "purchase_order", payable_id: Number(order.id) };
        const paid = paidFor(world, payable, order.currency);
        const total_cents = order.settled_cents ?? order.total_cents;
        return {
          ...nothingElse,
          ...order,
          ...payable,
          payee: order.supplier_name,
          what: "purchase_order",
          // Until it is approved, also once more after a change, no more is owed than was paid.
          total_cents: /^(approved|sent)$/.test(order.status) ? total_cents : paid,
          due_date: order.delivery_date,
          parts: partsOf(
            { ...order, total_cents },
            paid + beingPaidFor(world, eventId, `purchase_order-${order.id}`, order.currency),
          ),
          is_hire: !!order.hire_list,
        };
      }),
    ...vendorThreads(world)
      .all(ofEvent)
      .map(({ id, vendor_name, status, quote }) => {
        const currency = quote?.currency ?? mainCurrencyOf(world.events.find(eventId)!);
        const payable = { eventId, payable_kind: "vendor_quote", payable_id: Number(id) };
        return {
          ...nothingElse,
          ...payable,
          payee: vendor_name,
          what: "other",
          // Whoever drops out is owed no more than they were paid.
          total_cents:
            (status === "confirmed" && (quote?.settled_cents ?? quote?.amount_cents)) ||
            paidFor(world, payable, currency),
          currency,
          due_date: null,
        };
      }),
  ].filter((owed) => owed.total_cents > 0 || isPaid(world, { eventId, ...owed }));
}

type Paid = Pick<PaymentRow, "eventId" | "payable_kind" | "payable_id">;

/** A payment that the team hasn't recorded itself. */
const toPayment = ({ id, amount, currency, at, method }: Money & { id: string; at: number; method: string }) => ({
  id,
  amount_cents: amount,
  currency,
  paid_on: toApiDay(at),
  method,
  reversed_reason: null,
  reversible: false,
});

function paidLongAgo(world: World, { eventId, payable_kind, payable_id }: Paid): Payable["payments"] {
  const isOffer = payable_kind.includes("offer");
  const offer = isOffer && dealsAt(world, eventId).find(({ id }) => Number(id) === payable_id);
  if (!offer || !isOfPastSeason(world, offer)) return [];
  const { currency, show_date } = offer;
  const parts = [
    { kind: "venue_offer", cents: feeOf(world, offer) },
    ...extrasOwedOf(offer).map(({ kind, cents }) => ({ kind: `offer_${kind}`, cents })),
  ];
  return parts
    .filter(({ kind, cents }) => kind === payable_kind && cents > 0)
    .map(({ kind, cents: amount }) =>
      toPayment({ id: `${kind}-${offer.id}`, amount, currency, at: Date.parse(show_date!), method: "bank_transfer" }),
    );
}

/** The payments for one thing, also those that were reversed. */
function paymentsFor(world: World, { eventId, payable_kind, payable_id }: Paid): Payable["payments"] {
  const recorded = payments(world).all(
    (payment) =>
      payment.eventId === eventId && payment.payable_kind === payable_kind && payment.payable_id === payable_id,
  );
  const byBank = paymentsOfSuggestion(world, eventId, `${payable_kind}-${payable_id}`);
  return [
    ...recorded.map((payment) => ({ ...payment, reversible: true })),
    ...byBank.map((payment) => toPayment({ ...payment, id: `bank-${payment.id}` })),
    ...paidLongAgo(world, { eventId, payable_kind, payable_id }),
  ];
}

/** What was paid, and not taken back. It may have been agreed in another currency then. */
export const paidIn = (currency: string, made: Payable["payments"]): number =>
  sum(made, (payment) => (payment.reversed_reason ? 0 : convert(payment.amount_cents, payment.currency, currency)));

export const paidFor = (world: World, payable: Paid, currency: string): number =>
  paidIn(currency, paymentsFor(world, payable));

export const isPaid = (world: World, payable: Paid): boolean =>
  paymentsFor(world, payable).some(({ reversed_reason }) => !reversed_reason);

/** For a show that is settled with another amount, unless all of it is paid. The supplier's own copy stays as it is. */
export function correctSupply(world: World, supply: Supply, correct: (cents: number) => number): void {
  const { payable_kind, payable_id } = supply;
  const order = payable_kind === "purchase_order" ? purchaseOrders(world).find(payable_id) : undefined;
  const thread = payable_kind === "vendor_quote" ? vendorThreads(world).find(payable_id) : undefined;
  const [agreed, total] = order ? [order, order.total_cents] : [thread?.quote, thread?.quote?.amount_cents];
  const eventId = (order ?? thread)?.eventId;
  if (!agreed || !total || !eventId) return;
  const owed = agreed.settled_cents ?? total;
  const paid =
    paidFor(world, { eventId, ...supply }, agreed.currency) +
    beingPaidFor(world, eventId, `${payable_kind}-${payable_id}`, agreed.currency);
  if (!paid || paid < owed) agreed.settled_cents = correct(owed);
}

/** Says of each payment whether it is one of these, each of which is one payment, and was entered `at` some time since. */
function areAmong(known: (Money & { at?: number })[]) {
  const left = [...known];
  return ({ amount, currency, createdAt }: BankPaymentRow): boolean => {
    const place = left.findIndex(
      ({ at = Infinity, ...each }) => each.amount === amount && each.currency === currency && at >= createdAt,
    );
    return place >= 0 && !!left.splice(place, 1);
  };
}

/** What the bank has paid for the event, but for what counts elsewhere already. */
function bankPaymentsBeside(world: World, eventId: string): BankPaymentRow[] {
  const made = bankPayments(world).all((payment) => payment.eventId === eventId && payment.status === "PAID");
  if (!made.length) return [];
  const listed = groupBy(
    payees(world).all((row) => row.eventId === eventId),
    (row) => payeePaymentOf(world, row.id)?.payment?.id,
  );
  // The team has said itself what it was for.
  const isRecorded = areAmong(
    payments(world)
      .all((row) => row.eventId === eventId && !row.reversed_reason && /^(vault|bank_transfer)$/.test(row.method))
      .map(({ amount_cents: amount, currency, created_at }) => ({ amount, currency, at: Date.parse(created_at) })),
  );
  // It is out of the sales.
  const wentBack = areAmong(
    salesOf(world, eventId)
      .orders.filter(isHeldByOrganiser)
      .map((order) => ({ amount: sum(partsOfOrder(order), ({ refunded }) => refunded), currency: order.currency })),
  );
  return made.flatMap((payment) => {
    const rows = listed.get(payment.id) ?? [];
    if (payment.purpose === "refund" ? wentBack(payment) : !rows.length && isRecorded(payment)) return [];
    const agreed = sum(
      rows.filter(({ suggestionId }) => suggestionId),
      (row) => (row.currency === payment.currency ? payeeAmountOf(world, row) : payment.amount),
    );
    const recipientName = (rows.length === 1 && rows[0]!.name) || payment.recipientName;
    return agreed < payment.amount ? { ...payment, recipientName, amount: payment.amount - agreed } : [];
  });
}

/** What was paid for the event beside what was agreed, such as to the crew. */
function otherPaymentsAt(world: World, eventId: string): Payable[] {
  const byBank = bankPaymentsBeside(world, eventId).map(({ id, recipientName: payee, paidAt, amount, currency }) => {
    return { key: `bank_payment-${id}`, id, payee, amount, currency, at: paidAt!, method: "vault" };
  });
  const elsewhere = payees(world)
    .all((row) => row.eventId === eventId && !row.suggestionId && payeeStatusOf(world, row) === "paid_elsewhere")
    .map(({ id, name: payee, updated, amount, currency }) => {
      return { key: `payee-${id}`, id, payee, amount, currency, at: updated!.at, method: "other" };
    });
  return [...byBank, ...elsewhere].map(({ key, id, payee, amount, currency, at, method }) => ({
    ...nothingElse,
    key,
    payable_kind: "bank_payment",
    payable_id: Number(id),
    payee,
    what: "other",
    total_cents: amount,
    currency,
    due_date: null,
    state: "paid",
    unpaid_cents: 0,
    outstanding_cents: 0,
    payments: [toPayment({ id: key, amount, currency, at, method })],
  }));
}

/** Whom the team has listed with the bank. */
const listedAt = (world: World, eventId: string): Payable[] =>
  listedToPay(world, eventId).map((row) => {
    const isUnderWay = payeeStatusOf(world, row) === "in_payment";
    return {
      ...nothingElse,
      key: `payee-${row.id}`,
      payable_kind: "payee",
      payable_id: Number(row.id),
      payee: row.name,
      what: "other",
      total_cents: row.amount,
      currency: row.currency,
      due_date: null,
      state: isUnderWay ? "in_payment" : "no_date",
      unpaid_cents: row.amount,
      outstanding_cents: isUnderWay ? 0 : row.amount,
      payments: [],
    };
  });

/** The same with whom the team has listed itself to pay. */
export const allOwedAt = (world: World, eventId: string): Payable[] => [
  ...payablesAt(world, eventId),
  ...listedAt(world, eventId),
];

const rankOf = ({ state, due_date }: Payable) => (state === "paid" ? "z" : (due_date ?? "y"));

/** People may write "TBC" for a day. */
const stateWhenOwed = (world: World, eventId: string, day: string | null): string =>
  (!/^\d{4}-/.test(day ?? "") && "no_date") ||
  (day! < dayAt(world, eventId) && "overdue") ||
  (day! <= dayAt(world, eventId, 7) ? "due_soon" : "upcoming");

const isFee = ({ payable_kind }: Owed) => /^(deposit|balance|fee)$/.test(payable_kind);

/** Everything that an event owes, the most urgent first, and what of it is paid. */
export function payablesAt(world: World, eventId: string): Payable[] {
  /** By act: what was paid for a part of the fee that is smaller by now, or gone. It counts for the other parts. */
  const overpaid = new Map<string, number>();
  const withPayments = owedAt(world, eventId).map((owed) => {
    const { payable_kind, payable_id, total_cents, currency: owedIn } = owed;
    const key = `${payable_kind}-${payable_id}`;
    const made = paymentsFor(world, { eventId, payable_kind, payable_id });
    const paid = paidIn(owedIn, made);
    const act = `${owed.booking_id} ${owedIn}`;
    if (isFee(owed) && paid > total_cents) overpaid.set(act, (overpaid.get(act) ?? 0) + paid - total_cents);
    const underWay = beingPaidFor(world, eventId, key, owedIn);
    return { ...owed, key, act, underWay, left: Math.max(total_cents - paid, 0), payments: made };
  });
  const payables = withPayments.map(({ act, left, underWay, ...owed }) => {
    const paidBefore = isFee(owed) ? Math.min(overpaid.get(act) ?? 0, left) : 0;
    overpaid.set(act, (overpaid.get(act) ?? 0) - paidBefore);
    const unpaid_cents = left - paidBefore;
    const outstanding_cents = Math.max(unpaid_cents - underWay, 0);
    const stateWhenSettled = underWay ? "in_payment" : "paid";
    return {
      ...owed,
      state: outstanding_cents > 0 ? stateWhenOwed(world, eventId, owed.due_date) : stateWhenSettled,
      unpaid_cents,
      outstanding_cents,
    };
  });
  return [
    ...payables.toSorted((one, other) => rankOf(one).localeCompare(rankOf(other))),
    ...otherPaymentsAt(world, eventId),
  ];
}

/** The same, with an order in the parts that its invoices ask for, each by its own day. */
export const paymentsDueAt = (world: World, eventId: string): Payable[] =>
  allOwedAt(world, eventId)
    .flatMap((whole) => {
      const { key, total_cents, outstanding_cents, due_date, parts } = whole;
      const rest = outstanding_cents - sum(parts, ({ cents }) => cents);
      if (!parts.length || !outstanding_cents) return whole;
      return [...parts, ...(rest > 0 ? [{ cents: rest, due_date }] : [])].map((part, place) => ({
        ...whole,
        // The first has what was paid.
        ...(place
          ? { key: `${key}-${place + 1}`, total_cents: part.cents, payments: [] }
          : { total_cents: total_cents - outstanding_cents + part.cents }),
        outstanding_cents: part.cents,
        due_date: part.due_date,
        state: stateWhenOwed(world, eventId, part.due_date),
      }));
    })
    .toSorted((one, other) => rankOf(one).localeCompare(rankOf(other)));

/** One entry for each currency. */
export const totalsBy = <Row extends { currency: string }, Totals>(rows: Row[], total: (own: Row[]) => Totals) =>
  [...groupBy(rows, ({ currency }) => currency)].map(([currency, own]) => ({ currency, ...total(own) }));

/** What an event has agreed to pay, paid or not. */
export const commitmentsAt = (world: World, eventId: string) =>
  totalsBy(allOwedAt(world, eventId), (own) => {
    const total = (isMeant: (payable: Payable) => boolean) => sum(own.filter(isMeant), (each) => each.total_cents);
    const isOrder = ({ payable_kind }: Payable) => payable_kind === "purchase_order";
    return {
      total_cents: total(() => true),
      orders_cents: total((each) => isOrder(each) && !each.is_hire),
      hire_cents: total((each) => each.is_hire),
      costs_cents: total((each) => !isOrder(each)),
    };
  });
