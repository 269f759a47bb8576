/*
 * Holds the rooms sold with tickets and tells which of them still count. The table starts from the
 * orders of one event, whose stays are turned into rows that copy the names of room type and
 * property. A booking stores its own progress, but refunds and cancellations are read from its
 * order, so statusOf has to be asked instead of the stored status. The counts of rooms booked
 * build on that answer.
 */
import { sum } from "../../rows.ts";
import { findOrder, salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { nightsBetween } from "../nights.ts";
import { propertyOf, roomTypes } from "./rooms.ts";
import { SOLD_STAYS, soldStayOf } from "./seed.ts";

/** A room that somebody bought with their tickets. */
export interface BookingRow {
  id: string;
  eventId: string;
  order_id: string;
  /** The order's charge for it. */
  charge_id: string | undefined;
  room_type_id: number;
  /** As they were called at the purchase: the booking outlives them. */
  room_type_name: string;
  property_name: string;
  check_in: string;
  check_out: string;
  status: "confirmed" | "checked_in" | "checked_out" | "cancelled";
  guests: { name: string; dietary_requirements: string | null }[];
  /** As the order has it among its charges. */
  total: number;
  room_assignment: string | null;
  special_requests: string | null;
  booked_at: string;
  checked_in_at: string | null;
  checked_out_at: string | null;
}

/** What a booking keeps of its room type. */
export function roomNamed(world: World, typeId: number | string) {
  // The type has to exist at this point; a property that is gone gives an empty name instead.
  const type = roomTypes(world).find(typeId)!;
  return {
    room_type_id: Number(type.id),
    room_type_name: type.name,
    property_name: propertyOf(world, type)?.name ?? "",
  };
}

/**
 * The ids are given last, after orders without a stay have dropped out and the list is cut, so
 * they run from "1" without gaps.
 */
export const bookings = table<BookingRow>((world) =>
  salesOf(world, "101")
    .orders.flatMap((order) => {
      const stay = soldStayOf(world, order);
      if (!stay) return [];
      const { firstName, lastName } = order.billing;
      // The buyer comes first and is the one who gets the diet below. With two companions there
      // are three guests, and the last two have null.
      const names = [`${firstName} ${lastName}`, ...stay.companions];
      return {
        eventId: "101",
        order_id: order.id,
        charge_id: stay.charge.id,
        ...roomNamed(world, stay.roomType),
        check_in: stay.checkIn,
        check_out: stay.checkOut,
        status: stay.status ?? ("confirmed" as const),
        guests: names.map((name, place) => ({ name, dietary_requirements: place ? null : stay.diet })),
        total: stay.charge.amount,
        room_assignment: null,
        special_requests: stay.request,
        booked_at: toIso(order.placedAt),
        checked_in_at: null,
        checked_out_at: null,
      };
    })
    .slice(0, SOLD_STAYS.length)
    .map((row, place) => ({ ...row, id: String(place + 1) })),
);

/** A stay ends when its order is cancelled, or once it is paid back. Whoever gets only the tickets' price back keeps it. */
export function statusOf(world: World, booking: BookingRow): BookingRow["status"] | "refunded" {
  const order = findOrder(world, booking.order_id);
  const charge = order?.charges.find(({ id }) => id === booking.charge_id);
  // A full refund wins over a cancelled order. Having 20000 of 30000 back is not enough, and a
  // charge of 0 with nothing refunded isn't taken for a refund.
  if (charge?.refunded && charge.refunded === charge.amount) return "refunded";
  // If the order isn't found, the booking's own status stands.
  return order?.isCalledOff ? "cancelled" : booking.status;
}

export const isStanding = (world: World, booking: BookingRow): boolean =>
  !["cancelled", "refunded"].includes(statusOf(world, booking));

/**
 * Dates written year first compare rightly as text. The day of leaving is no night: from
 * 2027-01-05 to 2027-01-07 the nights are the 5th and the 6th.
 */
export const isNightOf = ({ check_in, check_out }: BookingRow, night: string): boolean =>
  check_in <= night && night < check_out;

/**
 * Guests who have checked out stay in this list, so their past nights still count as booked.
 */
export const bookingsOf = (world: World, typeId: string): BookingRow[] =>
  bookings(world).all((booking) => String(booking.room_type_id) === typeId && isStanding(world, booking));

export const roomsBookedOn = (world: World, typeId: string, night: string): number =>
  sum(bookingsOf(world, typeId), (booking) => Number(isNightOf(booking, night)));

export const nightCountOf = ({ check_in, check_out }: BookingRow): number => nightsBetween(check_in, check_out).length;
