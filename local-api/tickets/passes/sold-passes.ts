// The event passes that people have bought. A booking is an order in the ledger, and stands for as long as that order does.
import { sum } from "../../rows.ts";
import { isByEventPass, ticketCountOf } from "../../sales/figures.ts";
import { findOrder, salesOf } from "../../sales/ledger.ts";
import type { Order, Person } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";

export interface SoldPassRow {
  id: string;
  brandId: string;
  passTypeId: string;
  buyer: Person;
  credits: number;
  price: number;
  currency: string;
  /**
   * Null means that the pass has no last day.
   */
  validUntil: string | null;
  purchasedAt: string;
}

interface RedemptionRow {
  id: string;
  brandId: string;
  passTypeId: string;
  passId: string;
  eventId: string;
  orderId: string;
  /**
   * The part of the pass price that this booking takes up: 1800 is a third of 5400, for one of
   * three credits.
   */
  amount: number;
  redeemedAt: string;
}

const SEEDED = { brandId: "10", passTypeId: "1" };

/** Orders of the ledger that the seeded passes have booked. */
const seededOrders = (world: World) =>
  salesOf(world, "101")
    .orders.filter((order) => isByEventPass(order) && order.placedAt < world.startedAt.getTime())
    .map((order, place) => ({ id: String(place + 1), order, at: new Date(order.placedAt).toISOString() }));

export const soldPasses = table<SoldPassRow>((world) =>
  seededOrders(world).map(({ id, order, at }) => ({
    ...SEEDED,
    id,
    buyer: order.billing,
    credits: 3,
    price: 5400,
    currency: "GBP",
    validUntil: null,
    purchasedAt: at,
  })),
);

/**
 * Each seeded order gives one pass and one redemption with the same id, so the passes are built
 * first for the redemptions to point to.
 */
export const redemptions = table<RedemptionRow>((world) => {
  soldPasses(world);
  return seededOrders(world).map(({ id, order, at }) => ({
    ...SEEDED,
    id,
    passId: id,
    eventId: "101",
    orderId: order.id,
    amount: 1800,
    redeemedAt: at,
  }));
});

/**
 * An order that can't be found, or has no tickets left, no longer holds a credit.
 */
export function isStanding(world: World, { orderId }: RedemptionRow): boolean {
  const order = findOrder(world, orderId);
  return !!order && ticketCountOf(order) > 0;
}

/**
 * Compares days as text, and the last day itself still counts: a pass valid until the 31st is over
 * from the 1st.
 */
export const isOver = (world: World, lastDay: string | null): boolean =>
  !!lastDay && lastDay.slice(0, 10) < toApiDay(world.now());

/** What becomes of the credit that a cancelled order has cost. */
export function creditNewsOf(world: World, { id }: Order): string {
  const [booking] = redemptions(world).all(({ orderId }) => orderId === id);
  const pass = soldPasses(world).find(booking?.passId);
  return pass && isOver(world, pass.validUntil)
    ? "Your pass has expired, so ask the organiser for your money back."
    : "Its credit is back on your pass.";
}

/**
 * Being used up goes before being expired. Three bookings of 1800 on a pass of 5400 leave 0 and
 * make it "exhausted"; once one of their orders falls away, 1800 is unallocated again and the pass
 * is "active", or "expired" if its last day has gone by.
 */
export function usageOf(world: World, pass: SoldPassRow) {
  const booked = redemptions(world).all((row) => row.passId === pass.id && isStanding(world, row));
  const status = booked.length >= pass.credits ? "exhausted" : isOver(world, pass.validUntil) ? "expired" : "active";
  return { booked, status, unallocated: pass.price - sum(booked, ({ amount }) => amount) };
}
