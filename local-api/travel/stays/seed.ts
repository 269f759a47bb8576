/*
 * Supplies the demo data for places to stay at event 101: properties, room types, charges, held
 * blocks and stays already sold. Dates are day offsets that go through `seededDay`, so they follow
 * the world's start. A sold stay is tied to its order by nothing but the name of a charge, which
 * `sellSeededStays` enters and `soldStayOf` looks for. The orders must therefore pass through the
 * first before the second can find anything.
 */
import { seededDay } from "../../seed.ts";
import { enterCharge } from "../../sales/entries.ts";
import type { Order } from "../../sales/records.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";

type Start = Pick<World, "startedAt">;
const day = (world: Start, days: number) => toApiDay(seededDay(world, "101", days));

/**
 * Fields left out here take their defaults from `propertyFields`, so the first is a "hotel" and
 * the second has no cancellation policy.
 */
export const seedProperties = (_: Start) => [
  {
    id: "1",
    eventId: "101",
    name: "Quayside Grand",
    address: "12 Narrow Quay, Bristol BS1 4QA",
    check_in_time: "15:00",
    check_out_time: "11:00",
    cancellation_policy: { free_cancel_days: 7, partial_refund_pct: 50, partial_refund_days: 2 },
  },
  {
    id: "2",
    eventId: "101",
    name: "Spike Island Glamping",
    property_type: "glamping",
    address: "Cumberland Road, Bristol",
  },
];

/**
 * The double room names no occupancy and so gets the default of 2.
 */
export const seedRoomTypes = (_: Start) => [
  {
    id: "1",
    eventId: "101",
    property_id: 1,
    name: "Double room",
    bed_type: "1 double bed",
    total_units: 30,
    base_price: "129.00",
  },
  {
    id: "2",
    eventId: "101",
    property_id: 1,
    name: "Family room",
    max_occupancy: 4,
    total_units: 6,
    base_price: "189.00",
  },
  {
    id: "3",
    eventId: "101",
    property_id: 2,
    name: "Bell tent",
    max_occupancy: 4,
    total_units: 12,
    base_price: "85.00",
  },
];

/**
 * The city tax is already within the price, so a stay at property 1 costs its nights and no more.
 * The cleaning fee comes on top once per stay: one night in the bell tent is 85.00 + 15.00, the
 * 10000 in `SOLD_STAYS`.
 */
export const seedCharges = (_: Start) => [
  { id: "1", eventId: "101", property_id: 1, name: "City tax", calc: "percent", rate: "5", included_in_price: true },
  { id: "2", eventId: "101", property_id: 2, name: "Cleaning fee", kind: "fee", calc: "per_stay", amount: "15.00" },
];

/** Rooms that are held at the crew's hotel, and others for buyers. */
export const seedHotelBlocks = (world: Start) => [
  {
    id: "1",
    eventId: "101",
    accommodation_id: 1,
    label: "Crew rooms",
    rooms: { [day(world, -2)]: 6, [day(world, -1)]: 6, [day(world, 0)]: 6 },
    rate_cents: 9500,
    rate_currency: "GBP",
    release_date: day(world, -4),
    contact_name: "Imogen Slade",
    contact_email: "groups@mooringhouse.example",
    contact_phone: "+44 117 496 0142",
  },
  {
    id: "2",
    eventId: "101",
    audience: "attendees",
    room_type_id: 1,
    rooms: { [day(world, -1)]: 10, [day(world, 0)]: 10 },
    rate_amount: "119.00",
    rate_currency: "GBP",
    release_date: day(world, -2),
  },
];

interface SoldStay {
  name: string;
  roomType: number;
  from: number;
  /**
   * The day of departure, not a night: from -1 to 1 is two nights, which at the buyers' block rate
   * of 119.00 makes 23800.
   */
  to: number;
  /**
   * In minor units, unlike the decimal strings of the room types.
   */
  amount: number;
  companions: string[];
  diet?: string;
  request?: string;
  status?: "cancelled";
}

/** Sold with the first orders that were paid online, at the seeded prices. */
export const SOLD_STAYS: SoldStay[] = [
  { name: "Double room", roomType: 1, from: -1, to: 1, amount: 23800, companions: ["Nadia Ferris"], diet: "Vegan" },
  { name: "Double room", roomType: 1, from: 0, to: 1, amount: 11900, companions: [], request: "A quiet room, please" },
  { name: "Family room", roomType: 2, from: 0, to: 2, amount: 37800, companions: ["Joss Ferris", "Wren Ferris"] },
  { name: "Bell tent", roomType: 3, from: 0, to: 1, amount: 10000, companions: ["Tomas Hale"] },
  { name: "Double room", roomType: 1, from: 0, to: 1, amount: 11900, companions: [], status: "cancelled" },
];

/**
 * The place in the list keeps names apart, since three stays are in a "Double room": they become
 * stay 1, stay 2 and stay 5. Reordering `SOLD_STAYS` changes these names.
 */
const chargeOf = ({ name, amount }: SoldStay, place: number) => ({
  type: "charge" as const,
  name: `${name}, stay ${place + 1}`,
  amount,
});

/** Puts the stays onto the orders that they were sold with. */
export function sellSeededStays(orders: Order[]): void {
  const open = orders.filter(
    ({ status, channel, currency }) => status === "Paid" && channel === "online" && currency === "GBP",
  );
  // The first matching order gets the first stay, and so on. With fewer orders than stays, the
  // last stays remain unsold. A cancelled stay is charged like the others.
  for (const [place, order] of open.slice(0, SOLD_STAYS.length).entries())
    enterCharge(order, chargeOf(SOLD_STAYS[place]!, place));
}

/** The seeded stay among an order's charges. */
export function soldStayOf(world: Start, { charges }: Order) {
  for (const [place, stay] of SOLD_STAYS.entries()) {
    // Rebuilds the name that was entered, so both sides must go through `chargeOf`.
    const charge = charges.find(({ name }) => name === chargeOf(stay, place).name);
    if (charge)
      return {
        ...stay,
        charge,
        checkIn: day(world, stay.from),
        checkOut: day(world, stay.to),
        diet: stay.diet ?? null,
        request: stay.request ?? null,
      };
  }
  // An order without a seeded stay.
  return undefined;
}
