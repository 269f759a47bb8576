// What every screen means by "sold" and by "revenue". Count with these, and all screens agree.
import { tzOffset } from "@date-fns/tz";
import { currencyFractionDigits } from "../../src/kit/values/currency-digits.ts";
import { MINUTE } from "../clock.ts";
import { sum } from "../rows.ts";
import { toApiTime } from "../times.ts";
import type { EventRow } from "../world.ts";
import type { Charge, Item, Order, OrderStatus, Person } from "./records.ts";

/** Whether it counts as sold and takes stock: guests' tickets and those awaiting approval or payment do. */
export const isLive = ({ status }: Item): boolean =>
  status !== "refunded" && status !== "cancelled" && status !== "sold";

/** Whether its holder may go in with it, or has. */
export const isGood = ({ status }: Item): boolean => status === "valid" || status === "checked in";

export const isTable = ({ depositPercent }: Item): boolean => depositPercent !== undefined;

/** How many people come with a ticket. The tables of an order share its guests. */
export const peopleWith = (ticket: Item, { guestCount, tickets }: Order): number =>
  isTable(ticket) && guestCount ? guestCount / tickets.filter(isTable).length : 1;

/** Whose names are on it: its holder's, and those of the guests at a table. */
export const namesOn = ({ holder, attendees = [] }: Item): Person[] => [holder, ...attendees];

/** Who is told about a ticket: whoever is named on it, and its buyer, unless they come with another one of the order. */
export function toldAbout(ticket: Item, { billing, tickets }: Order): Person[] {
  const named = namesOn(ticket).filter(({ email }) => email);
  const isComing = tickets.some((each) => isLive(each) && namesOn(each).some(({ email }) => email === billing.email));
  return named.length && isComing ? named : [...named, billing];
}

export const itemsOf = (order: Order): Item[] => [...order.tickets, ...order.addOns];

/** All that an order's buyer pays for. */
export type Part = Item | Charge;
export const partsOf = (order: Order): Part[] => [...itemsOf(order), ...order.charges];
export const isItem = (part: Part): part is Item => "status" in part;

export const ticketCountOf = (order: Order): number => sum(order.tickets, (ticket) => Number(isLive(ticket)));

/** What its buyer pays for it without the fee on top, less what has gone back. */
export const chargedOf = (item: Item): number => (isLive(item) ? item.price - item.discount - item.refunded : 0);

const ownFeeOf = (item: Item): number => (isLive(item) && item.ownFee) || 0;

/** What the organiser earns by an item. */
export const netOf = (item: Item): number => chargedOf(item) - ownFeeOf(item);

const UNPAID: OrderStatus[] = ["Pending", "Pending For Oxxo", "Need Id Verification"];

export const isAwaitingPayment = ({ status }: Order): boolean => UNPAID.includes(status);

/** What is still paid in instalments, or waits for its payment, may never come to anything. */
export const isPaidUp = (order: Order): boolean => !isAwaitingPayment(order) && order.status !== "Payment plan";

const isUnpaid = (order: Order): boolean => isAwaitingPayment(order) || itemsOf(order).every((item) => item.isUnpaid);

/** It cost its buyer a credit of the pass, whose price moves to the event, and no money. */
export const isByEventPass = ({ paymentMethod }: Order): boolean => paymentMethod === "Event pass";

/** The share of an item that is paid at first, where it isn't the whole. */
export const depositPercentOf = (order: Order, item: Item): number | undefined =>
  item.depositPercent ?? order.depositPercent;

/** What has been paid for it without its fee, whether or not that has gone back. Only items can have a deposit. */
export function paidForOf(order: Order, part: Part): number {
  if (isUnpaid(order)) return 0;
  if (!isItem(part)) return part.type === "charge" ? part.amount : 0;
  return part.isUnpaid ? 0 : Math.round(((part.price - part.discount) * (depositPercentOf(order, part) ?? 100)) / 100);
}

/** What has been paid for it and not gone back, also where it was cancelled without a refund. */
export const paidLeftOf = (order: Order, part: Part): number =>
  isItem(part) && part.status === "sold" ? 0 : paidForOf(order, part) - part.refunded;

/** What can go back to the buyer for these. Fees never do. */
export const returnableOf = (order: Order, parts: Part[]): number =>
  isByEventPass(order) ? 0 : sum(parts, (part) => paidLeftOf(order, part));

/** What its buyer pays. */
export const grossOf = (item: Item): number => (isLive(item) ? chargedOf(item) + item.fee : 0);

/** What has gone back of its tickets and add-ons. */
export const refundedOf = (order: Order): number => sum(itemsOf(order), (item) => item.refunded);

/** An order's net revenue: tickets and add-ons, with what is still to be paid, without fees and charges. */
export const revenueOf = (order: Order): number => sum(order.tickets, netOf) + sum(order.addOns, netOf);

/** How much of what its items cost has been paid so far, and has not gone back. */
export const depositOf = (order: Order): number => sum(itemsOf(order), (item) => paidLeftOf(order, item));

/** How much of its live items, or of these, is still to be paid. */
export const owedOf = (order: Order, items = itemsOf(order)): number =>
  sum(items.filter(isLive), (item) => chargedOf(item) - paidLeftOf(order, item));

/** What the buyer has paid in all, with the fees, which are never paid back. */
export const paidOf = (order: Order): number =>
  isUnpaid(order) || isByEventPass(order)
    ? 0
    : sum(partsOf(order), (part) => paidForOf(order, part)) +
      sum(itemsOf(order), (item) => (item.isUnpaid ? 0 : item.fee));

/** An order's live tickets (or add-ons) by type and price. */
export function linesOf(items: Item[]) {
  const lines = new Map<string, { typeId: string; price: number; quantity: number; net: number; gross: number }>();
  for (const item of items.filter(isLive)) {
    const { typeId, price } = item;
    const { quantity = 0, net = 0, gross = 0 } = lines.get(`${typeId} ${price}`) ?? {};
    const totals = { quantity: quantity + 1, net: net + netOf(item), gross: gross + grossOf(item) };
    lines.set(`${typeId} ${price}`, { typeId, price, ...totals });
  }
  return [...lines.values()];
}

/** The platform's booking fee, whoever pays it. */
export function feesOf({ bookingFeeType }: EventRow, faceValue: number): Required<Pick<Item, "fee" | "ownFee">> {
  const fee = Math.round(faceValue / 20);
  return bookingFeeType === "absorbed" ? { fee: 0, ownFee: fee } : { fee, ownFee: 0 };
}

/** What buyers pay of it. */
export const feeOf = (event: EventRow, faceValue: number): number => feesOf(event, faceValue).fee;

/** What a dollar buys of each currency that we have a rate for. */
// prettier-ignore
export const PER_DOLLAR: Record<string, number> = {
  AED: 3.67, AUD: 1.52, BDT: 119, BHD: 0.376, BRL: 5.6, CAD: 1.37, CHF: 0.88, CNY: 7.2, CZK: 23, DKK: 6.86, EUR: 0.92,
  GBP: 0.8, HKD: 7.8, HUF: 365, IDR: 15_800, ILS: 3.7, INR: 84, JOD: 0.709, JPY: 150, KES: 129, KRW: 1380, KWD: 0.307,
  LKR: 295, MXN: 19, MYR: 4.4, NOK: 10.8, NPR: 134, NZD: 1.66, OMR: 0.385, PHP: 57, PKR: 278, PLN: 3.95, QAR: 3.64,
  RON: 4.58, SAR: 3.75, SEK: 10.6, SGD: 1.33, THB: 34, TRY: 34.5, USD: 1, VND: 25_200, ZAR: 18,
};

export const isCurrency = (code: unknown): code is string =>
  typeof code === "string" && Object.hasOwn(PER_DOLLAR, code);

const minorPerDollar = (currency: string): number => toMinor(PER_DOLLAR[currency] ?? 1, currency);

/** A currency without a rate stands at par with the dollar. */
export const convert = (amount: number, from: string, to: string): number =>
  from === to ? amount : Math.round((amount * minorPerDollar(to)) / minorPerDollar(from));

export const canConvert = (from: string, to: string): boolean => from === to || (isCurrency(from) && isCurrency(to));

/** For totals, which leave out what has no rate. */
export const convertIfKnown = (amount: number, from: string, to: string): number =>
  canConvert(from, to) ? convert(amount, from, to) : 0;

export const mainCurrencyOf = (event: EventRow): string => event.currency?.currency ?? "GBP";

/** Taken at the door or paid into the organisers' own account: they have it already. */
export const isHeldByOrganiser = ({ paymentMethod, isPaidToOrganiser }: Order): boolean =>
  !!isPaidToOrganiser || /^(Cash|Card reader)$/.test(paymentMethod);

/** What has come in for these orders and not gone back, without fees: what a payout is made of. */
export const takingsOf = (orders: readonly Order[], currency: string): number =>
  sum(orders, (order) =>
    isHeldByOrganiser(order)
      ? 0
      : convert(
          sum(partsOf(order), (part) => paidLeftOf(order, part)) -
            (isUnpaid(order) ? 0 : sum(itemsOf(order), ownFeeOf)),
          order.currency,
          currency,
        ),
  );

/** The tickets and the revenue of these orders, all in one currency. */
export const totalsOf = (orders: readonly Order[], currency: string) => ({
  tickets: sum(orders, ticketCountOf),
  revenue: sum(orders, (order) => convertIfKnown(revenueOf(order), order.currency, currency)),
});

const formats = new Map<string, Intl.NumberFormat>();

function formatOf(currency: string): Intl.NumberFormat {
  const digits = currencyFractionDigits(currency);
  const places = { minimumFractionDigits: digits, maximumFractionDigits: digits };
  if (!formats.has(currency))
    formats.set(currency, new Intl.NumberFormat("en-GB", { style: "currency", currency, ...places }));
  return formats.get(currency)!;
}

/** 2450 GBP as "24.50", 2450 JPY as "2450": how orders and reports write amounts. */
export function toDecimal(amount: number, currency: string): string {
  const digits = currencyFractionDigits(currency);
  return (amount / 10 ** digits).toFixed(digits);
}

/** 24.5 GBP as 2450. */
export const toMinor = (amount: number, currency: string): number =>
  Math.round(amount / Number(toDecimal(1, currency)));

/** "£24.50", for e-mails and the outside pages. */
export const toMoneyText = (amount: number, currency: string): string =>
  formatOf(currency).format(Number(toDecimal(amount, currency)));

/** By zone and quarter of an hour: looking one up costs more than all else in a large report. */
const offsets = new Map<string, number>();

/** A moment as the venue's clocks showed it, "YYYY-MM-DD HH:mm:ss"; its first ten characters are the order day. */
export function venueTimeOf({ timezone }: EventRow, at: number): string {
  const key = `${timezone} ${Math.floor(at / (15 * MINUTE))}`;
  if (!offsets.has(key)) offsets.set(key, tzOffset(timezone || "UTC", new Date(at)));
  return toApiTime(at + offsets.get(key)! * MINUTE);
}

/** The face value of a type or an add-on in one of its event's currencies. */
export const priceOf = (
  row: { faceValue: number; currencies?: { currency: string; faceValue: number }[] },
  currency: string,
): number => row.currencies?.find((price) => price.currency === currency)?.faceValue ?? row.faceValue;
