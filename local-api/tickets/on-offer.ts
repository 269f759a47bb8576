// What buyers see of an event's types, and how much they can get.
import { clockAt, isOnPage } from "../events/event-rules.ts";
import type { EventRow, World } from "../world.ts";
import { buyableOf, isDayUnknown, ticketTypes, type TicketTypeRow } from "./inventory.ts";
import { seasonEvents } from "./seating/charts.ts";
import { hasNights, seatingOf } from "./seating/seats.ts";

/** The seats that buyers choose among. Where there are nights, those of each that is still on sale, the next one first. */
export function seatingsOnSale(world: World, event: EventRow): ReturnType<typeof seatingOf>[] {
  if (!hasNights(world, event)) return [seatingOf(world, event)];
  const now = clockAt(event, world.now());
  return seasonEvents(world)
    .all(({ eventId, isEnabled }) => eventId === event.id && isEnabled)
    .filter(({ eventStartsAt }) => eventStartsAt > now || isDayUnknown(event))
    .toSorted((one, other) => one.eventStartsAt.localeCompare(other.eventStartsAt))
    .map(({ id }) => seatingOf(world, event, id));
}

/** What buyers can still get of a type at once: no more than there are free seats for it on one night. */
export function sellableOf(world: World, type: TicketTypeRow, holdId?: string): number {
  const free = seatingsOnSale(world, world.events.find(type.eventId)!).map(({ isSeated, freeFor }) =>
    isSeated(type.id) ? freeFor(type.id).length : Infinity,
  );
  return Math.min(buyableOf(world, type, holdId), Math.max(0, ...free));
}

/** Fewer than buyers have to take at once can't be bought any more. */
export const isSoldOut = (world: World, type: TicketTypeRow): boolean =>
  sellableOf(world, type) < (type.quantityIncrement || 1);

/** Whether a type stands above another in the organiser's list. Time slots have one of their own. */
export const isAbove = (type: TicketTypeRow, other: TicketTypeRow): boolean =>
  type.kind === other.kind && !type.slotGroupId === !other.slotGroupId && type.sortOrder < other.sortOrder;

/** Whether buyers don't see it now: some types show from a date on, or after the one before, others until a date. */
export function isHidden(world: World, event: EventRow, type: TicketTypeRow): boolean {
  const hasCome = (date?: string | null) => !!date && date <= clockAt(event, world.now());
  if (!type.flagHidden) return hasCome(type.hideUnhideDate);
  if (type.hidingOption === "on_date") return !hasCome(type.hidingOptionDate);
  if (type.hidingOption !== "previous_sold_out") return true;
  const [before] = ticketTypes(world)
    .all((row) => row.eventId === event.id && isAbove(row, type))
    .filter((row) => row.active && !hasCome(row.salesEnd))
    // One that stays hidden would hold it up for good.
    .filter((row) => row.hidingOption === "previous_sold_out" || !isHidden(world, event, row))
    .toSorted((one, other) => other.sortOrder - one.sortOrder);
  return !!before && !isSoldOut(world, before);
}

/** Whether the event's own page shows it to whoever comes by. */
export const isForEverybody = (world: World, event: EventRow, type: TicketTypeRow): boolean =>
  type.active && isOnPage(world, type) && !isHidden(world, event, type);

export const typesForEverybody = (world: World, event: EventRow): TicketTypeRow[] =>
  ticketTypes(world).all((type) => type.eventId === event.id && isForEverybody(world, event, type));
