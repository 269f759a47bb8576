import type { QueryClient } from "@tanstack/react-query";
import { inventoryKeys } from "../../inventory-queries";
import { sortTicketTypes } from "../../ticket-service";
import type { TicketKind, TicketType } from "../../ticket-type";
import { KINDS } from "../kinds";

/** Saves an order of ticket types or table types, and gives it to the loaded list. */
export async function saveOrder(
  client: QueryClient,
  eventId: string,
  kind: TicketKind,
  order: { id: string; sortOrder: number }[],
): Promise<void> {
  await sortTicketTypes(eventId, order);
  const queryKey = inventoryKeys[KINDS[kind].list](eventId);
  // A load that began before the save would bring the old order back.
  await client.cancelQueries({ queryKey, exact: true });
  const places = new Map(order.map(({ id, sortOrder }) => [id, sortOrder]));
  client.setQueryData<TicketType[]>(queryKey, (types) =>
    types?.map((type) => ({ ...type, sortOrder: places.get(type.id) ?? type.sortOrder })),
  );
  // What that load would have brought, such as a type that was just made.
  void client.invalidateQueries({ queryKey, exact: true });
}
