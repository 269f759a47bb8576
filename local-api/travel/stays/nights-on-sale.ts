import { clockAt } from "../../events/event-rules.ts";
import { sum } from "../../rows.ts";
import { convert, mainCurrencyOf, toDecimal, toMinor } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { nightsBetween } from "../nights.ts";
import { hotelBlocks, isHolding } from "./blocks.ts";
import { roomsBookedOn } from "./bookings.ts";
import { properties, roomTypes, type PropertyRow, type RoomTypeRow } from "./rooms.ts";

/** What a night has of its own, by the room type's id and the night: "7 2027-01-05". */
export const ownNights = table<{ id: string; total_units: number | null; price_per_night: string | null }>();

/** The blocks for buyers that hold a night: they say then how many rooms there are, and what they cost. */
export const blocksOn = (world: World, typeId: string, night: string) =>
  hotelBlocks(world).all((block) => String(block.room_type_id) === typeId && isHolding(block) && night in block.rooms);

/** A block's price in the currency that the event sells in. */
function priceIn(world: World, block: ReturnType<typeof blocksOn>[number]): string {
  const main = mainCurrencyOf(world.events.find(block.eventId)!);
  const own = block.rate_currency ?? main;
  return toDecimal(convert(toMinor(Number(block.rate_amount), own), own, main), main);
}

export function nightOf(world: World, type: RoomTypeRow, night: string) {
  const blocks = blocksOn(world, type.id, night);
  const own = ownNights(world).find(`${type.id} ${night}`);
  const units = blocks.length ? sum(blocks, ({ rooms }) => rooms[night]!) : (own?.total_units ?? type.total_units);
  const booked = roomsBookedOn(world, type.id, night);
  const today = clockAt(world.events.find(type.eventId)!, world.now()).slice(0, 10);
  const isClosed = blocks.some(({ release_date }) => release_date && release_date < today);
  return {
    date: night,
    total_units: units,
    price_per_night: (blocks[0] && priceIn(world, blocks[0])) ?? own?.price_per_night ?? type.base_price,
    booked_units: booked,
    available_units: isClosed ? 0 : Math.max(0, units - booked),
    is_default_units: !blocks.length && !own?.total_units && own?.total_units !== 0,
    is_default_price: !blocks.length && !own?.price_per_night,
    in_hotel_block: blocks.length > 0,
  };
}

/** Nothing is left of it on any of the event's nights. */
export function isSoldOut(world: World, property: PropertyRow, { startDate = "", endDate = "" }: EventRow): boolean {
  const types = roomTypes(world).all(({ property_id }) => String(property_id) === property.id);
  const nights = [...new Set([startDate.slice(0, 10), ...nightsBetween(startDate.slice(0, 10), endDate.slice(0, 10))])];
  return (
    types.length > 0 && types.every((type) => nights.every((night) => !nightOf(world, type, night).available_units))
  );
}

/** The places whose rooms an event sells, as its website lists them. */
export function staysOnSale(world: World, event: EventRow) {
  const currency = mainCurrencyOf(event);
  return properties(world)
    .all(({ eventId }) => eventId === event.id)
    .map((property) => {
      const prices = roomTypes(world)
        .all(({ property_id }) => String(property_id) === property.id)
        .flatMap((type) => nightOf(world, type, event.startDate?.slice(0, 10) ?? "").price_per_night ?? [])
        .map((price) => toMinor(Number(price), currency));
      return {
        id: property.id,
        name: property.name,
        address: property.address ?? "",
        priceFrom: prices.length ? Math.min(...prices) : null,
        isSoldOut: isSoldOut(world, property, event),
        currency,
      };
    })
    .filter(({ priceFrom }) => priceFrom !== null);
}
