// Adds up orders and visits in one pass.
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { convertIfKnown, isLive, revenueOf, ticketCountOf } from "../../sales/figures.ts";
import type { Order } from "../../sales/records.ts";
import { toIsoOrNull } from "../../times.ts";

export const WINDOW_DAYS = 90;
const WINDOW = WINDOW_DAYS * DAY;

/**
 * Null stands for "nothing to compare with", as opposed to a true share of 0.
 */
export const ratio = (part: number, whole: number) => (whole ? part / whole : null);

/** What an order adds, worked out once for all the tallies that count it. */
export const saleOf = (order: Order) => ({
  order,
  tickets: ticketCountOf(order),
  revenue: revenueOf(order),
  free: sum(order.tickets, (one) => Number(isLive(one) && one.price === one.discount)),
});

/**
 * Makes a new object at each call, because the counters are changed in place and must not be
 * shared.
 */
const nothing = () => ({ visits: 0, orders: 0, tickets: 0 });

/** The results of a period; the two windows of momentum reach back from now, whatever the period. */
export class Tally {
  readonly #period = nothing();
  /** Recent, prior, and all that is older. */
  readonly #windows = [nothing(), nothing(), nothing()];
  readonly #takings = new Map<string, number>();
  readonly #sellingEvents = new Set<string>();
  readonly #visitedEvents = new Set<string>();
  readonly #unpaid = { free_tickets: 0, own_orders: 0, own_order_tickets: 0 };
  #firstSale?: number;
  #lastSale?: number;

  constructor(readonly now: number) {}

  #windowAt(at: number) {
    const age = this.now - at;
    // An age of 89 days is recent, 90 up to just under 180 is prior, and from 180 on it is older.
    return this.#windows[age < WINDOW ? 0 : age < 2 * WINDOW ? 1 : 2]!;
  }

  addVisit(at: number, eventId: string, isInPeriod: boolean): void {
    this.#windowAt(at).visits++;
    if (!isInPeriod) return;
    this.#period.visits++;
    this.#visitedEvents.add(eventId);
  }

  addSale({ order, tickets, revenue, free }: ReturnType<typeof saleOf>, isInPeriod: boolean): void {
    const { placedAt: at, currency } = order;
    // An order that counts no tickets isn't an order here either: it adds nothing to the windows,
    // the period or the takings.
    if (!tickets) return;
    this.#windowAt(at).orders++;
    this.#windowAt(at).tickets += tickets;
    if (!isInPeriod) return;
    this.#period.orders++;
    this.#period.tickets += tickets;
    this.#takings.set(currency, (this.#takings.get(currency) ?? 0) + revenue);
    this.#sellingEvents.add(order.eventId);
    this.#firstSale = Math.min(at, this.#firstSale ?? at);
    this.#lastSale = Math.max(at, this.#lastSale ?? at);
    // A promoter's own order is counted apart, and its free tickets aren't counted again: one with
    // 2 free tickets adds 1 order and 2 tickets to the own ones, and nothing to `free_tickets`.
    if (order.customerId === order.promoterId) {
      this.#unpaid.own_orders++;
      this.#unpaid.own_order_tickets += tickets;
    } else this.#unpaid.free_tickets += free;
  }

  resultsIn(currency: string) {
    const takings = [...this.#takings];
    // Takings stay in their own currencies until they are read, and are rounded once: 10.4 + 10.4
    // gives 21, where rounding each would give 20.
    const revenue = sum(takings, ([code, amount]) => convertIfKnown(amount, code, currency));
    // `recent` and `prior` are the live counters, not copies, so read the results after the last
    // sale and visit are added.
    return {
      revenue: Math.round(revenue),
      revenue_by_currency: Object.fromEntries(takings),
      conversion_rate: ratio(this.#period.orders, this.#period.visits),
      events_with_sales: this.#sellingEvents.size,
      events_with_visits: this.#visitedEvents.size,
      first_sale_at: toIsoOrNull(this.#firstSale),
      last_sale_at: toIsoOrNull(this.#lastSale),
      recent: this.#windows[0]!,
      prior: this.#windows[1]!,
      ...this.#period,
      ...this.#unpaid,
    };
  }
}
