/*
 * Works out the full price of one room for a stay: the price of its nights, then fees, then taxes.
 * The charges come from a table that is filled from the seed, and the price of a night from
 * `nightOf`. Sums are in minor units of the event's main currency, while prices and charges are
 * stored as decimal strings.
 */
import { sum } from "../../rows.ts";
import { mainCurrencyOf, toMinor } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { nightOf } from "./nights-on-sale.ts";
import type { RoomTypeRow } from "./rooms.ts";
import { seedCharges } from "./seed.ts";

export const chargeFields = {
  property_id: 0,
  /** Null for the whole property. */
  room_type_id: null as number | null,
  name: "",
  kind: "tax",
  /** "percent", "per_stay", "per_night", "per_person" or "per_person_per_night". */
  calc: "percent",
  rate: null as string | null,
  amount: null as string | null,
  included_in_price: false,
  applies_to_fees: false,
  active: true,
};
export type ChargeRow = typeof chargeFields & { id: string; eventId: string; version: number };

export const charges = table<ChargeRow>((world) =>
  seedCharges(world).map((row) => ({ ...chargeFields, version: 1, ...row })),
);

/** What a stay costs in all, in minor units. */
export function priceOfStay(
  world: World,
  event: EventRow,
  type: RoomTypeRow,
  nights: string[],
  guests: number,
): number {
  // A missing price or amount counts as zero.
  const minor = (decimal: string | null) => toMinor(Number(decimal ?? 0), mainCurrencyOf(event));
  // Each night is priced by itself, since the price can differ from one to the next.
  const stay = sum(nights, (night) => minor(nightOf(world, type, night).price_per_night));
  // Charges that are within the price already are left out, or the guest would pay them twice.
  const added = charges(world).all(
    ({ active, included_in_price, property_id, room_type_id }) =>
      active &&
      !included_in_price &&
      property_id === type.property_id &&
      (room_type_id === null || String(room_type_id) === type.id),
  );
  // Reads the multipliers out of the name of `calc`: 1.00 "per_person_per_night" for 4 guests and
  // 2 nights is 800, and "per_stay" is taken once.
  const amountOf = ({ calc, rate, amount }: ChargeRow, base: number) =>
    calc === "percent"
      ? Math.round((base * Number(rate)) / 100)
      : minor(amount) * (calc.includes("night") ? nights.length : 1) * (calc.includes("person") ? guests : 1);
  const of = (kind: string) => added.filter((charge) => charge.kind === kind);
  // Fees go first because a tax may apply to them. On a stay of 17000 with a fee of 1500, a 5% tax
  // adds 850, or 925 where `applies_to_fees` is set.
  const fees = sum(of("fee"), (fee) => amountOf(fee, stay));
  return stay + fees + sum(of("tax"), (tax) => amountOf(tax, tax.applies_to_fees ? stay + fees : stay));
}
