// What buyers hold of a type. Always asked anew: a cart may have been filled since the page last looked.
import { apiClient } from "@/kernel/api/api-client";
import { fetchTicketTypeOrders } from "../ticket-service";

export interface CartEntry {
  id: number;
  customers: number;
  quantity: number;
}

export async function fetchCartEntry(eventId: string, typeId: string): Promise<CartEntry | undefined> {
  const { data } = await apiClient.get<{ data?: { ticketTypes?: CartEntry[] } }>(`event/${eventId}/carts`);
  return data.data?.ticketTypes?.find(({ id }) => Number(id) === Number(typeId));
}

export type DeleteBlock = "orders" | "cart";

/** What keeps a type from being deleted; null when nothing does. */
export async function fetchDeleteBlock(eventId: string, typeId: string): Promise<DeleteBlock | null> {
  const [{ orders }, cart] = await Promise.all([
    fetchTicketTypeOrders(eventId, typeId),
    fetchCartEntry(eventId, typeId),
  ]);
  if (orders.count !== 0) return "orders";
  return cart ? "cart" : null;
}
