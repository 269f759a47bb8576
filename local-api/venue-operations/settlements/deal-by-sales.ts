// What a deal with a performer comes to, by the sales of its show.
import { artists } from "../../artists/artists.ts";
import { groupBy, sum } from "../../rows.ts";
import { chargedOf, convert, isAwaitingPayment, netOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Item, Order } from "../../sales/records.ts";
import { budgetActuals } from "../../workspace/budget.ts";
import type { World } from "../../world.ts";
import type { OfferRow } from "../offers.ts";

/** What was taken for tickets beside the platform, such as cash at the door. */
export const recordedSalesAt = (world: World, eventId: string) =>
  budgetActuals(world).all((actual) => actual.eventId === eventId && actual.sectionKey === "ticket_sales");

/** Whoever hasn't paid by the end of a show never will, but for a company with an invoice. */
export const neverPaid = (order: Order): boolean => isAwaitingPayment(order) && order.paymentMethod !== "Invoice";

export const ordersAt = (world: World, eventId: string): Order[] =>
  salesOf(world, eventId).orders.filter((order) => !neverPaid(order));

/** The budget counts no tickets sold at the box office, so whoever has recorded ticket sales in it has recorded these. */
export const ticketsBeside = (recorded: object[], { channel, tickets }: Order): Item[] =>
  recorded.length && channel === "boxOffice" ? [] : tickets;

/** What a deal in other words came to is entered in the booking. */
function guaranteeOf(world: World, { deal_kind, guarantee_cents, currency, talent_booking_id }: OfferRow): number {
  const act = deal_kind === "other" ? artists(world).find(talent_booking_id ?? undefined) : undefined;
  return (act?.fee_currency === currency && act.fee_amount_cents) || (guarantee_cents ?? 0);
}

/** What the performer gets, and how it was worked out. */
function dealOf(offer: OfferRow, guarantee: number, sales: Record<"gross" | "net", number>) {
  const { deal_kind: kind, backend_percent, backend_basis } = offer;
  const [percent, basis] = [backend_percent ?? 0, backend_basis ?? "gross"];
  const shareOf = (cents: number) => Math.round((cents * percent) / 100);
  const above = Math.max(0, sales[basis] - guarantee);
  const fee = {
    flat: guarantee,
    versus: Math.max(guarantee, shareOf(sales[basis])),
    plus: guarantee + shareOf(above),
    percentage: shareOf(sales[basis]),
    other: guarantee,
  }[kind];
  const share_cents = shareOf(kind === "plus" ? above : sales[basis]);
  const params = {
    guarantee_cents: guarantee,
    percent,
    basis,
    basis_cents: sales[basis],
    above_guarantee_cents: above,
    share_cents,
  };
  return { fee, calculation: { code: `deal_${kind}`, params } };
}

export function dealBySales(world: World, offer: OfferRow) {
  const { currency } = offer;
  const orders = ordersAt(world, String(offer.event_id));
  const recorded = recordedSalesAt(world, String(offer.event_id));
  const recordedCents = sum(recorded, (actual) => convert(actual.amountCents, actual.currency, currency));
  const total = (of: (ticket: Item) => number) =>
    recordedCents +
    sum([...groupBy(orders, (order) => order.currency)], ([from, own]) =>
      convert(
        sum(own, (order) => sum(ticketsBeside(recorded, order), of)),
        from,
        currency,
      ),
    );
  const sales = { gross: total(chargedOf), net: total(netOf) };
  return dealOf(offer, guaranteeOf(world, offer), sales);
}
