/*
 * Puts the stored earning lines together with lines worked out on the spot for confirmed bookings
 * that have none. The latter are never saved, so such a line disappears by itself once its booking
 * is no longer confirmed.
 */
import { sum } from "../../rows.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { bookings, type BookingRow } from "../booking/bookings.ts";
import { travelLines, type TravelLineRow } from "./lines.ts";

/**
 * A booking at 264 earns Math.round(264 * 100 * 0.04) = 1056 in minor units.
 */
const SHARE = 0.04;
/** Nothing is final in it yet. */
const OPEN_PAYOUT = "4";

const fromBooking = ({ id, eventId, type, price, bookedAt, travellers }: BookingRow): TravelLineRow => ({
  id: `booking-${id}`,
  eventId,
  channel: "organisation",
  type: type === "hotels" ? "hotel" : "flight",
  ref: id,
  guest: travellers.map(({ first_name, last_name }) => `${first_name} ${last_name}`.trim())[0] ?? "",
  earned: Math.round(price.amount * 100 * SHARE),
  currency: price.currency,
  bookedOn: toApiDay(bookedAt),
  payoutId: OPEN_PAYOUT,
});

/** What every booking has earned, also those that were made just now. */
export function earningsOf(world: World): TravelLineRow[] {
  const known = travelLines(world).all();
  // The ref check keeps a booking with a stored line from being counted twice.
  const isNew = ({ id, status }: BookingRow) => status === "confirmed" && !known.some(({ ref }) => ref === id);
  return [...known, ...bookings(world).all(isNew).map(fromBooking)];
}

export const totalOf = (lines: TravelLineRow[]): number => sum(lines, ({ earned }) => earned);
