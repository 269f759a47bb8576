/*
 * Shared groundwork for the audience reports: orders are checked for countable tickets, tied to
 * their customer and grouped by a key such as the buyer's age. For visits it turns the recorded
 * traffic into device fields and builds the day filter that a request's dates ask for.
 */
import type { Context } from "hono";
import { groupBy, sum } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import { ticketCountOf, venueTimeOf } from "../../sales/figures.ts";
import type { CustomerRow, Order, Traffic } from "../../sales/records.ts";
import type { EventRow, World } from "../../world.ts";

export const isValid = (order: Order): boolean => ticketCountOf(order) > 0;

export const buyerOf = (world: World, order: Order): CustomerRow | undefined => customers(world).find(order.customerId);

export const buyerCountOf = (orders: Order[]): number => new Set(orders.map(({ customerId }) => customerId)).size;

/** The rows that share a key, the largest group first; rows without a key are left out. */
export function groupsOf<Row, Key>(rows: Row[], keyOf: (row: Row) => Key | undefined): [Key, Row[]][] {
  // The undefined group goes before sorting, and the type guard takes undefined out of the key's
  // type for callers.
  const groups = [...groupBy(rows, keyOf)].filter((group): group is [Key, Row[]] => group[0] !== undefined);
  return groups.sort(([, a], [, b]) => b.length - a.length);
}

/** Every ticket counts with its buyer's age. */
export const ageBreakdown = ({ world, orders }: { world: World; orders: Order[] }) =>
  groupsOf(orders, (order) => buyerOf(world, order)?.age).map(([age, own]) => ({
    age,
    number: sum(own, ticketCountOf),
  }));

/**
 * Keyed by device and system with one space between, just as deviceOf builds its lookup.
 */
const MODELS: Record<string, string[] | undefined> = {
  "mobile iOS": ["Apple", "iPhone"],
  "tablet iOS": ["Apple", "iPad"],
  "desktop macOS": ["Apple", "Macintosh"],
  "mobile Android": ["Samsung", "Galaxy"],
  "desktop Windows": ["", "Windows Desktop"],
};

export function deviceOf({ device, system, browser }: Traffic) {
  // A pair that MODELS lacks yields two empty strings, so both fields stay present in the answer.
  const [device_brand_name = "", device_name = ""] = MODELS[`${device} ${system}`] ?? [];
  return { browser, device_type: device, platform_description: system, device_brand_name, device_name };
}

/** Whether a moment lies within the request's days, which are the venue's. */
export function periodOf(c: Context, event: EventRow): (at: number) => boolean {
  const { date_from: from, date_to: to } = c.req.query();
  // One bound alone is ignored: without both, each moment passes.
  if (!from || !to) return () => true;
  return (at) => {
    // Days compare as text, so the bounds must be written like the venue's day; both end days
    // count.
    const day = venueTimeOf(event, at).slice(0, 10);
    return day >= from && day <= to;
  };
}
