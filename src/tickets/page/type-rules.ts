import type { Event } from "@/kernel/events/event";
import { toNumberOr } from "@/kernel/api/loose-values";
import { hasPassed } from "@/kernel/events/event-time";
import type { Promotion } from "@/marketing/promotion-service";
import { isTimeSlot, type TicketType } from "../ticket-type";
import { inSavedOrder } from "./ordering/order-history";

export type TypeStatus = "inactive" | "soldOut" | "ended" | "hidden" | "scheduled" | "active";

/** What is left may be fewer than buyers have to take at once. */
const isSoldOut = ({ flagSoldOut, stock, quantityIncrement }: TicketType): boolean =>
  !!flagSoldOut || toNumberOr(stock, Infinity) < (quantityIncrement || 1);

/** `types` are those of its list; without them, one that shows after the type before it counts as hidden. */
export function statusOf(
  type: TicketType,
  event: Pick<Event, "salesStartDate" | "salesEndDate" | "timezone">,
  { now, types }: { now?: number; types?: readonly TicketType[] } = {},
): TypeStatus {
  const isPast = (date: string | null | undefined) => hasPassed(date ?? undefined, event.timezone, now);
  if (!type.active) return "inactive";
  if (isSoldOut(type)) return "soldOut";
  if (isPast(type.salesEnd) || isPast(event.salesEndDate)) return "ended";
  if (isHidden()) return "hidden";
  return [type.salesStart, event.salesStartDate].some((start) => start && !isPast(start)) ? "scheduled" : "active";

  /** Whether buyers don't see it: some types show from a date on, or after the one before, others until a date. */
  function isHidden(): boolean {
    if (!type.flagHidden) return isPast(type.hideUnhideDate);
    // Time slots have an order of their own.
    const isOrdered = types && !isTimeSlot(type);
    if (type.hidingOption !== "previous_sold_out" || !isOrdered) return !isPast(type.hidingOptionDate);
    const before = previousOf(type, inSavedOrder(types.filter((other) => !isTimeSlot(other))), event);
    return !!before && !isSoldOut(before);
  }
}

/** The one that must sell out before a type that follows "the previous type". */
export function previousOf(type: TicketType, types: readonly TicketType[], event: Parameters<typeof statusOf>[1]) {
  const isPassedOver = (other: TicketType) => {
    // One that shows once the type before it has sold out comes in between.
    const flagHidden = other.flagHidden && other.hidingOption !== "previous_sold_out";
    const status = statusOf({ ...other, flagHidden, flagSoldOut: false, stock: null }, event);
    return ["inactive", "ended", "hidden"].includes(status);
  };
  return types.slice(0, types.indexOf(type)).findLast((other) => !isPassedOver(other));
}

/** Whether another type goes on sale once this one is sold out. */
export function isWaitedFor(type: TicketType, types: readonly TicketType[], event: Parameters<typeof statusOf>[1]) {
  if (isTimeSlot(type)) return false;
  const ordered = inSavedOrder(types);
  return ordered.some(
    (other) =>
      (!other.flagAlwaysAvailable || (other.flagHidden && other.hidingOption === "previous_sold_out")) &&
      !["inactive", "soldOut", "ended"].includes(statusOf(other, event)) &&
      previousOf(other, ordered, event)?.id === type.id,
  );
}

export const canMarkSoldOut = (type: TicketType): boolean => !!type.active && toNumberOr(type.stock) !== 0;

/** What of the whole inventory is neither left nor held. Marking a type as sold out empties only its `stock`. */
function soldOf({ maxInventory, stock, realStock, ticketHolds }: TicketType): number {
  const left = realStock ?? stock ?? maxInventory;
  const held = (ticketHolds ?? []).reduce(
    (total, { quantity, sales }) => total + Math.max(0, quantity - (sales ?? 0)),
    0,
  );
  return Math.max(0, toNumberOr(maxInventory) - toNumberOr(left) - held);
}

/** How many of these types are sold, and how many there are in all: 0 where only what is left is known. */
export function salesOf(types: readonly TicketType[]): { sold: number; total: number } {
  const sum = (count: (type: TicketType) => number) => types.reduce((total, type) => total + count(type), 0);
  return { sold: sum(soldOf), total: sum(({ maxInventory }) => toNumberOr(maxInventory)) };
}

/** Whether something that is for certain types is for all of these that the public can see. */
export function includesAll(typeIds: readonly string[], types: readonly TicketType[]): boolean {
  const shown = types.filter(({ active, flagHidden }) => active && !flagHidden);
  return shown.length > 0 && shown.every(({ id }) => typeIds.includes(id));
}

/** Whether a promotion that isn't over works on all of these types that the public can see. */
export function isForAll(
  { items, endDate }: Pick<Promotion, "items" | "endDate">,
  types: readonly TicketType[],
  { timezone }: Pick<Event, "timezone">,
): boolean {
  const typeIds = items.map(({ ticketTypeID }) => ticketTypeID);
  return includesAll(typeIds, types) && !hasPassed(endDate || undefined, timezone);
}

/** The seat map that all types on sale share. A type without it would sell more places than the room has seats. */
export function sharedSeatMap(types: readonly TicketType[]): string {
  const [shared, ...others] = new Set(types.filter(({ active }) => active).map(({ seatMapId }) => seatMapId));
  return (!others.length && shared) || "";
}

/** The first of "Balcony (copy)", "Balcony (copy 2)"… that no other type bears. */
export function freeName(nameOf: (attempt: number) => string, types: readonly TicketType[]): string {
  const comparable = (name: string) => name.trim().toLowerCase();
  const taken = new Set(types.map(({ displayName }) => comparable(displayName)));
  let attempt = 1;
  while (taken.has(comparable(nameOf(attempt)))) attempt++;
  return nameOf(attempt);
}

/** A type as its duplicate starts: with the whole quantity, whatever its source has sold. */
export function duplicateOf(source: TicketType, displayName: string, inventoryMode?: string): TicketType {
  // Where both figures say what is left, their sum would count it twice.
  const realStock = Math.max(0, toNumberOr(source.realStock));
  const isOneFigure = source.stock === realStock || source.flagSoldOut;
  const counted = (isOneFigure && source.maxInventory) || toNumberOr(source.stock) + realStock;
  const stock = inventoryMode === "stock" ? counted : toNumberOr(source.maxInventory) || counted;
  // An invoice pays for the tickets of its own type.
  const ticketHolds = source.ticketHolds?.filter(({ bulkInvoiceId }) => !bulkInvoiceId);
  return { ...structuredClone(source), ticketHolds, displayName, stock, maxInventory: stock, realStock: 0 };
}
