// What buyers see of an event's types, and how much they can get.
import { clockAt, isOnPage } from "../events/event-rules.ts";
import type { EventRow, World } from "../world.ts";
import { buyableOf, ticketTypes, type TicketTypeRow } from "./inventory.ts";
import { seatingOf } from "./seating/seats.ts";

/** What buyers can still get of a type: no more than there are free seats for it. */
export function sellableOf(world: World, type: TicketTypeRow, holdId?: string): number {
  const { isSeated, freeFor } = seatingOf(world, world.events.find(type.eventId)!);
  return Math.min(buyableOf(world, type, holdId), isSeated(type.id) ? freeFor(type.id).length : Infinity);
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
