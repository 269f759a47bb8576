// What an event sells, and what buyers hold of it. Amounts are whole minor units.
import type { Context } from "hono";
import type { AddOnPayload } from "../../src/tickets/add-on.ts";
import type { TicketKind, TicketSettings } from "../../src/tickets/ticket-type.ts";
import { Refusal } from "../answers.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { addOnsSoldOf, ordersWithType, soldOf } from "../sales/ledger.ts";
import { seedEvents } from "../seed.ts";
import { table } from "../table.ts";
import type { EventRow, World } from "../world.ts";
import { seedAddOnGroups, seedAddOns, seedCarts, seedTicketTypes } from "./seed.ts";

/** A ticket type, a time slot (it has a slot group, and its door times are the slot) or a table type. */
export interface TicketTypeRow extends Partial<Omit<TicketSettings, "stock">> {
  id: string;
  eventId: string;
  kind: TicketKind;
  displayName: string;
  active: boolean;
  faceValue: number;
  maxInventory: number;
  sortOrder: number;
  /** Marked by the organiser; a new quantity puts the type back on sale. */
  flagSoldOut?: boolean;
  slotGroupId?: string;
  seatMapId?: string | null;
}

export interface AddOnRow extends Omit<AddOnPayload, "price" | "variants"> {
  id: string;
  eventId: string;
  faceValue: number;
  sortOrder: number;
  /** All there is of it, what is sold included; null without a limit. */
  stock: number | null;
}

export interface AddOnGroupRow {
  id: string;
  eventId: string;
  name: string;
  sortOrder: number;
}

/** What one customer holds of one type or add-on while checking out. */
export interface CartRow {
  id: string;
  eventId: string;
  customer: string;
  ticketTypeId?: string;
  addOnId?: string;
  quantity: number;
}

export const ticketTypes = table((world) => seedTicketTypes(seedEvents(world.startedAt)));
export const addOns = table(seedAddOns);
export const addOnGroups = table(seedAddOnGroups);
export const carts = table(seedCarts);

/** What a ticket is called once it is sold: "Pottery Wheel: Workshop Place" for a time slot. */
export const soldNameOf = (type: Pick<TicketTypeRow, "displayName" | "slotGroupName"> | undefined): string =>
  [...new Set([type?.slotGroupName, type?.displayName])].filter(Boolean).join(": ");

/** "T-shirt: M" for one of an add-on's sizes. */
export const fullAddOnNameOf = (world: World, row: AddOnRow | undefined): string =>
  [addOnGroups(world).find(row?.addOnGroupId ?? undefined)?.name, row?.name].filter(Boolean).join(": ");

/** The start of its time slot, by the venue's clock. */
export const slotStartOf = (type: TicketTypeRow | undefined): string | undefined =>
  (type?.slotGroupId && type.checkInStart) || undefined;

export const quantityInCarts = (world: World, ticketTypeId: string): number =>
  sum(
    carts(world).all((cart) => cart.ticketTypeId === ticketTypeId),
    (cart) => cart.quantity,
  );

export const holdsOf = (world: World, row: TicketTypeRow) =>
  row.ticketHolds?.map((hold) => ({ ...hold, sales: soldOf(world, row, hold.id) }));

/** Held tickets that aren't sold yet. */
export const heldOf = (world: World, row: TicketTypeRow): number =>
  sum(holdsOf(world, row) ?? [], ({ quantity, sales }) => Math.max(0, quantity - sales));

/** What is neither sold nor held: below 0 where somebody has overridden the stock. */
export const realStockOf = (world: World, row: TicketTypeRow): number =>
  row.maxInventory - soldOf(world, row) - heldOf(world, row);

/** What is on sale: nothing once the type is marked as sold out. */
export const stockOf = (world: World, row: TicketTypeRow): number =>
  row.flagSoldOut ? 0 : Math.max(0, realStockOf(world, row));

/** What is still to be had: of a hold also while nothing else is on sale. */
export function buyableOf(world: World, row: TicketTypeRow, holdId?: string): number {
  if (!holdId) return stockOf(world, row);
  const held = row.ticketHolds?.find(({ id }) => id === holdId)?.quantity ?? 0;
  return Math.max(0, held - soldOf(world, row, holdId));
}

export const addOnStockOf = (world: World, row: AddOnRow): number | null =>
  row.stock === null ? null : Math.max(0, row.stock - addOnsSoldOf(world, row));

export const isCancelled = (event: EventRow): boolean => !!event.flagCancelled || /^cancell?ed$/i.test(event.status);

/** Nobody is billed for what doesn't take place. */
export function refuseIfCancelled(event: EventRow): void {
  if (isCancelled(event)) throw new Refusal(422, "This event is cancelled", { code: "event_cancelled" });
}

/** Postponed without a new date, or to one that buyers may not know yet: the event still carries its old dates. */
export const isDayUnknown = (event: Partial<EventRow>): boolean =>
  !!event.flagPostponed && (!event.postponedStart || !!event.flagPostponedDateHidden);

/** Neither private nor for invited people only. */
export const isPublic = ({ flagPrivate, flagInvitationsOnly }: EventRow): boolean =>
  !flagPrivate && !flagInvitationsOnly;

/** An event whose inventory the user may change now. */
export function sellingEventFor(c: Context, id = c.req.param("eventId")): EventRow {
  const event = eventFor(c, "event.edit", id ?? "");
  if (isCancelled(event))
    throw new Refusal(422, "This event is cancelled, so its tickets and add-ons can't be changed", {
      code: "event_cancelled",
    });
  return event;
}

/** A ticket type, time slot or table type of this event. */
export function ticketTypeOf(world: World, event: EventRow, id: string | undefined): TicketTypeRow {
  const row = ticketTypes(world).find(id);
  if (row?.eventId !== event.id) throw new Refusal(404, "This ticket type doesn't exist");
  return row;
}

export function addOnOf(world: World, event: EventRow, id: string | undefined): AddOnRow {
  const row = addOns(world).find(id);
  if (row?.eventId !== event.id) throw new Refusal(404, "This add-on doesn't exist");
  return row;
}

/** Removes a type that nobody has bought or is buying; add-ons stop requiring it. */
export function removeTicketType(world: World, row: TicketTypeRow): void {
  if (ordersWithType(world, row).length)
    throw new Refusal(422, `Cannot delete ${row.kind} type with existing orders`, { code: "has_sales" });
  if (quantityInCarts(world, row.id) > 0)
    throw new Refusal(422, `Cannot delete ${row.kind} type that is in cart`, { code: "in_carts" });
  for (const addOn of addOns(world).all(({ eventId }) => eventId === row.eventId)) {
    const others = addOn.prerequisiteTicketTypeIds?.filter((id) => id !== row.id);
    addOn.prerequisiteTicketTypeIds = others?.length ? others : null;
  }
  ticketTypes(world).remove(row.id);
}

export const nextSortOrder = (rows: { sortOrder: number }[]): number =>
  rows.reduce((last, row) => Math.max(last, row.sortOrder), 0) + 1;
