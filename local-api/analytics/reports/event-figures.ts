// What the reports share. Their amounts are decimals in major units, and their days are those of the venue.
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { groupBy, sum } from "../../rows.ts";
import { convertIfKnown, revenueOf, ticketCountOf, toDecimal, venueTimeOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import { isCancelled, ticketTypes } from "../../tickets/inventory.ts";
import { toApiDay } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";

const major = (amount: number, currency: string): number => Number(toDecimal(amount, currency));

/** Writes amounts, or withholds them. */
type Money = (amount: number) => number | null;
/**
 * Fixes the currency and the right once, so callers just pass amounts. A withheld amount is null,
 * which stays distinct from a real 0.
 */
export const moneyOf =
  (currency: string, isShown: boolean): Money =>
  (amount) =>
    isShown ? major(amount, currency) : null;

export const netIn = (order: Order, currency: string): number =>
  convertIfKnown(revenueOf(order), order.currency, currency);
export const hasTickets = (order: Order): boolean => ticketCountOf(order) > 0;

/**
 * Cuts the venue's local time down to its date, so a sale near midnight counts for the day it was
 * at the venue.
 */
export const dayOf = (event: EventRow, at: number): string => venueTimeOf(event, at).slice(0, 10);
export const todayAt = (world: World, event: EventRow): string => dayOf(event, world.now().getTime());
/**
 * Without a start date the result is falsy, which lets curveOf fall back to today.
 */
export const startDayOf = (event: EventRow): string => event.startDate?.slice(0, 10) ?? "";
/**
 * Negative when `to` lies before `from`. Rounding keeps the result a whole number.
 */
export const daysBetween = (from: string, to: string): number => Math.round((Date.parse(to) - Date.parse(from)) / DAY);
export const addDays = (day: string, days: number): string => toApiDay(Date.parse(day) + days * DAY);

/**
 * A period not listed here, such as "all", means all time. For "30d" the shift is 1 - 30 = -29
 * days, so on 30 June the report starts on 1 June.
 */
const PERIOD_DAYS: Record<string, number | undefined> = { "30d": 30, "90d": 90, "365d": 365 };

/** The first of a report's last days, of which today is one; null for all time. */
export const firstDayOf = (world: World, period: string): string | null =>
  PERIOD_DAYS[period] ? addDays(toApiDay(world.now()), 1 - PERIOD_DAYS[period]) : null;

/**
 * Cancellation is tested first, so a cancelled event never becomes "past" and is never suggested
 * as a last edition.
 */
export function statusOf(world: World, event: EventRow): string {
  if (isCancelled(event)) return "cancelled";
  return hasEnded(world, event) ? "past" : "upcoming";
}

export const typesOf = (world: World, { id }: EventRow) => ticketTypes(world).all(({ eventId }) => eventId === id);
export const capacityOf = (world: World, event: EventRow): number =>
  sum(typesOf(world, event), ({ maxInventory }) => maxInventory);

/**
 * Orders without tickets are left out of the order count, yet their net amount still goes into the
 * revenue.
 */
export const tally = (orders: Order[], currency: string, money: Money) => ({
  tickets: sum(orders, ticketCountOf),
  orders: orders.filter(hasTickets).length,
  net_revenue: money(sum(orders, (order) => netIn(order, currency))),
});

/** The running totals of every day, from the first sale to today or the event's start. */
export function curveOf(world: World, event: EventRow, currency: string, money: Money) {
  const byDay = groupBy(salesOf(world, event.id).orders, ({ placedAt }) => dayOf(event, placedAt));
  const days = [...byDay.keys()].toSorted();
  const start = startDayOf(event) || todayAt(world, event);
  // Takes the later of the last sale and whichever comes first, start or today. With a start on 10
  // June, today 20 June and a last sale on 12 June, the curve ends on 12 June. Without sales the
  // value is unused, as the length below is 0.
  const last = [days.at(-1), [start, todayAt(world, event)].toSorted()[0]].toSorted()[1]!;
  let [tickets, net] = [0, 0];
  // Days without sales get a point too and carry the totals on. `days_before` turns negative after
  // the start.
  return Array.from({ length: days[0] ? daysBetween(days[0], last) + 1 : 0 }, (_, place) => {
    const date = addDays(days[0]!, place);
    tickets += sum(byDay.get(date) ?? [], ticketCountOf);
    net += sum(byDay.get(date) ?? [], (order) => netIn(order, currency));
    return { date, days_before: daysBetween(date, start), tickets_cum: tickets, net_revenue_cum: money(net) };
  });
}

/** Each buyer's first order at each of these events, the earliest first. */
export function firstOrdersByBuyer(world: World, events: EventRow[]): Map<string, Order[]> {
  // Sorting all events' orders together before grouping is what puts a buyer's very first order at
  // the head of the list.
  const orders = events.flatMap(({ id }) => salesOf(world, id).orders.filter(hasTickets));
  const byBuyer = groupBy(
    orders.toSorted((a, b) => a.placedAt - b.placedAt),
    ({ customerId }) => customerId,
  );
  // Keeps one order per event, so orders for A, B and A again leave two entries and the length is
  // the number of different events.
  const firsts = (own: Order[]) => [...groupBy(own, ({ eventId }) => eventId).values()].map(([first]) => first!);
  return new Map([...byBuyer].map(([buyer, own]) => [buyer, firsts(own)]));
}

export const eventsOfBrand = (world: World, brandId: string) => world.events.all(({ ownerId }) => ownerId === brandId);
