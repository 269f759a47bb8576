// What buyers hold of a type. Always asked anew: a cart may have been filled since the page last looked.
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { contentOf } from "@/kernel/api/record";
import { fetchTicketTypeOrders } from "../ticket-service";

export interface CartEntry {
  id: number;
  customers: number;
  quantity: number;
}

/** A server that doesn't list carts names none; it still refuses to delete a type that is in one. */
export async function fetchCartEntry(eventId: string, typeId: string): Promise<CartEntry | undefined> {
  try {
    const { data } = await apiClient.get(`event/${eventId}/carts`);
    const { ticketTypes } = (contentOf(data) ?? {}) as { ticketTypes?: CartEntry[] };
    return ticketTypes?.find(({ id }) => Number(id) === Number(typeId));
  } catch (failure) {
    if (failureStatus(failure) === 404) return undefined;
    throw failure;
  }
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

/** Asks the server when it mounts. A type counts as having orders until it is known to have none. */
export function useDeleteBlock(eventId: string, typeId: string) {
  const check = useQuery({
    queryKey: ["ticket-type-delete-block", eventId, typeId],
    queryFn: () => fetchDeleteBlock(eventId, typeId),
    staleTime: 0,
    gcTime: 0,
  });
  const block: DeleteBlock | null = check.isFetching || !check.isSuccess ? "orders" : check.data;
  return { block, isChecking: check.isFetching, failure: check.error };
}
