// What an event sells, and what buyers hold of it. Amounts are whole minor units.
import type { AddOnPayload } from "../../src/tickets/add-on.ts";
import type { TicketKind, TicketSettings } from "../../src/tickets/ticket-type.ts";
import { Refusal } from "../answers.ts";
import { editableEventOf } from "../events/events.ts";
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
  /** Tickets in orders, those of holds included. */
  sold: number;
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
  sold: number;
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

export const ticketTypes = table((world) => seedTicketTypes(world.events));
export const addOns = table(seedAddOns);
export const addOnGroups = table(seedAddOnGroups);
export const carts = table(seedCarts);

const total = (counts: number[]) => counts.reduce((sum, count) => sum + count, 0);

export const quantityInCarts = (world: World, ticketTypeId: string): number =>
  total(
    carts(world)
      .all((cart) => cart.ticketTypeId === ticketTypeId)
      .map((cart) => cart.quantity),
  );

/** Held tickets that aren't sold yet. */
export const heldOf = (row: Pick<TicketTypeRow, "ticketHolds">): number =>
  total(row.ticketHolds?.map(({ quantity, sales = 0 }) => quantity - sales) ?? []);

export const stockOf = (row: TicketTypeRow): number =>
  row.flagSoldOut ? 0 : Math.max(0, row.maxInventory - row.sold - heldOf(row));

/** What buyers pay of the platform's booking fee: nothing where the organiser absorbs it. */
export const feeOf = (event: EventRow, faceValue: number): number =>
  event.bookingFeeType === "absorbed" ? 0 : Math.round(faceValue / 20);

/** An event whose inventory the user may change now. */
export function sellingEventOf(world: World, id: string | undefined, userId: string): EventRow {
  const event = editableEventOf(world, id, userId);
  if (event.flagCancelled || /^cancell?ed$/i.test(event.status))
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

/** Removes a type that nobody has bought or is buying; add-ons stop requiring it. */
export function removeTicketType(world: World, row: TicketTypeRow): void {
  if (row.sold > 0)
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
