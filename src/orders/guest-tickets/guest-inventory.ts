// What an event can give to guests, and whether there is enough of it.
import type { Event } from "@/kernel/events/event";
import type { AddOn } from "@/tickets/add-on";
import { labelWithState } from "@/tickets/closed-label";
import { ticketLabel } from "@/tickets/slot-groups";
import type { TicketType } from "@/tickets/ticket-type";
import type { GuestTicketUploadItem } from "../guest-upload";

export interface GuestInventory {
  tickets: TicketType[];
  tables: TicketType[];
  /** Without their groups' rows. */
  addOns: AddOn[];
}

export const typesOf = ({ tickets, tables }: GuestInventory): TicketType[] => [...tickets, ...tables];

export const addOnLabel = ({ name, groupName }: AddOn): string => (groupName ? `${groupName} - ${name}` : name);

export const addOnOptions = ({ addOns }: GuestInventory) =>
  addOns.map((addOn) => ({ value: addOn.id, label: labelWithState(addOnLabel(addOn), addOn) }));

export const isSameName = (one: string | null, other: string): boolean => one?.toLowerCase() === other.toLowerCase();

/** None for a name that several types bear: a guess would issue the wrong one. */
export function findTicketTypeIdByName(name: string, types: TicketType[]): string | undefined {
  const [only, another] = types.filter(({ displayName }) => isSameName(displayName, name));
  return another ? undefined : only?.id;
}

/** The types that are issued without a seat, and those that belong to the seat map. */
export function classifyIssuableInventory(event: Event, { tickets, tables }: GuestInventory, connectedIds: string[]) {
  if (!event.flagSeatMapAllowed) return { regular: [...tickets, ...tables], onMap: [] };
  const isConnected = (type: TicketType) => !!type.seatMapId || connectedIds.includes(type.id);
  const isDirect = (type: TicketType) =>
    event.seatMapType === "table" || (type.allowDirectPurchaseForSeatMap ?? !isConnected(type));
  return { regular: tickets.filter(isDirect), onMap: [...tickets, ...tables].filter(isConnected) };
}

export interface Shortage {
  name: string;
  requested: number;
  available: number;
}

/** The types and add-ons of which the items ask for more than is left. */
export function computeStockStatus(items: GuestTicketUploadItem[], inventory: GuestInventory): Shortage[] {
  const requested = new Map<string, number>();
  const add = (key: string, quantity: number) => requested.set(key, (requested.get(key) ?? 0) + quantity);
  for (const { ticketTypeID, quantity, ticketHolders } of items) {
    add(`type ${ticketTypeID}`, quantity);
    for (const addOn of ticketHolders.flatMap((holder) => holder.add_ons)) add(`add-on ${addOn.id}`, addOn.quantity);
  }
  const short = (key: string, available: number, nameOf: () => string) =>
    (requested.get(key) ?? 0) > Math.max(0, available)
      ? [{ name: nameOf(), requested: requested.get(key)!, available }]
      : [];
  return [
    ...typesOf(inventory).flatMap((type) => short(`type ${type.id}`, type.stock ?? 0, () => ticketLabel(type))),
    ...inventory.addOns.flatMap((each) => short(`add-on ${each.id}`, each.stock ?? Infinity, () => addOnLabel(each))),
  ];
}
