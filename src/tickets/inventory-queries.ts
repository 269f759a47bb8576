// One query per list of an event: the ticket types page, the wizard and every choice of types read the same.
import { queryOptions, skipToken, useQuery, type QueryClient } from "@tanstack/react-query";
import { deleteSurely } from "@/kernel/api/delete-surely";
import { eventWizardKeys } from "@/kernel/events/event-service";
import type { QueryParams } from "@/kernel/api/address";
import { useWrite } from "@/kernel/form/useWrite";
import type { AddOnPayload } from "./add-on";
import { AddonsApi, fetchEventAddons } from "./add-on-service";
import { fetchEventTableTypes, fetchEventTicketTypes, fetchTimeSlotGroups, TicketTypesApi } from "./ticket-service";

/** Missing while the event is still to be created: its lists don't load then. */
export type EventId = string | number | null | undefined;

export const inventoryKeys = {
  tickets: eventWizardKeys.ticketsByEvent,
  tables: eventWizardKeys.tablesByEvent,
  addons: eventWizardKeys.addonsByEvent,
  slotGroups: (id: string | number) => [...eventWizardKeys.byEvent(id), "time-slot-groups"] as const,
};

type InventoryList = keyof typeof inventoryKeys;

const listQuery =
  <Row>(name: InventoryList, load: (eventId: string | number) => Promise<Row[]>) =>
  (eventId: EventId) =>
    queryOptions({
      queryKey: inventoryKeys[name](eventId || "__disabled__"),
      queryFn: eventId ? () => load(eventId) : skipToken,
    });

/** Ticket types and time slots. */
export const ticketTypesQuery = listQuery("tickets", fetchEventTicketTypes);
export const tableTypesQuery = listQuery("tables", fetchEventTableTypes);
export const addOnsQuery = listQuery("addons", fetchEventAddons);
export const timeSlotGroupsQuery = listQuery("slotGroups", fetchTimeSlotGroups);

/** A filtered list lies under the whole one, and so is reloaded with it. */
export const eventTicketsKeys = {
  all: eventWizardKeys.root,
  byEvent: (eventId: EventId, params: QueryParams = {}) => [
    ...ticketTypesQuery(eventId).queryKey,
    ...(Object.keys(params).length ? [params] : []),
  ],
};

export const useEventTicketsQuery = (eventId: EventId, params?: QueryParams) =>
  useQuery({
    queryKey: eventTicketsKeys.byEvent(eventId, params),
    queryFn: eventId ? () => fetchEventTicketTypes(eventId, params) : skipToken,
  });
export const useEventTablesQuery = (eventId: EventId) => useQuery(tableTypesQuery(eventId));
export const useEventAddonsQuery = (eventId: EventId) => useQuery(addOnsQuery(eventId));

/** Reloads some of an event's lists, by default all; settles once those on screen are fresh. */
export async function refreshInventory(
  client: QueryClient,
  eventId: EventId,
  lists: InventoryList[] = ["tickets", "tables", "addons", "slotGroups"],
): Promise<void> {
  if (!eventId) return;
  await Promise.all(lists.map((name) => client.invalidateQueries({ queryKey: inventoryKeys[name](eventId) })));
}

const useInventoryMutation = <Input, Answer>(eventId: EventId, write: (input: Input) => Promise<Answer>) =>
  useWrite({ write, refreshes: { queryKey: eventWizardKeys.byEvent(eventId || "__disabled__") } });

export const useTicketTypeMutations = (eventId: EventId) => ({
  deleteTicketMutation: useInventoryMutation(eventId, ({ ticketTypeId }: { ticketTypeId: string }) =>
    deleteSurely(() => TicketTypesApi.deleteTicketType(String(eventId), ticketTypeId)),
  ),
});

/** `isGroup` says that the id is that of an add-on with variants. */
interface AddOnTarget {
  addonId: string;
  isGroup?: boolean;
}

export function useAddonMutations(eventId: EventId) {
  return {
    updateAddonMutation: useInventoryMutation(
      eventId,
      ({ addonId, isGroup, payload }: AddOnTarget & { payload: Partial<AddOnPayload> }) =>
        (isGroup ? AddonsApi.updateAddonGroup : AddonsApi.updateAddon)(addonId, payload),
    ),
    deleteAddonMutation: useInventoryMutation(eventId, ({ addonId, isGroup }: AddOnTarget) =>
      deleteSurely(() => (isGroup ? AddonsApi.deleteAddonGroup : AddonsApi.deleteAddon)(addonId)),
    ),
  };
}
