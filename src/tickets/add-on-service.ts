/*
 * Reads, creates, changes, removes and sorts an event's add-ons and their groups over the API.
 * `AddonsApi` holds the requests and returns the server's shapes, while `fetchEventAddons` goes on
 * to turn the list into `AddOn` objects.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { field, readAnswer } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { normalizeAddonsResponse } from "./add-on";
import type { AddOn, AddOnPayload, AddOnResource, AddOnsResource } from "./add-on";
import type { CreateOptions } from "./ticket-service";

type Id = string | number;

/** A save with variants answers with their group. */
interface AddOnDocument {
  data: AddOnResource;
}

interface Position {
  id: string;
  sortOrder: number;
}

/**
 * Takes path and type first and returns the function that sends, so add-ons and groups share one
 * way of updating. The id goes into the address and, as text, into the body.
 */
const update = (path: string, type: string) => async (id: Id, attributes: Partial<AddOnPayload>) =>
  (await apiClient.patch<AddOnDocument>(`${path}/${id}/`, { data: { attributes, id: String(id), type } })).data;

const remove = (path: string) => async (id: Id) => (await apiClient.delete<unknown>(`${path}/${id}/`)).data;

export const AddonsApi = {
  listAddons: async (eventId: Id) =>
    (await apiClient.get<{ data?: AddOnsResource } | undefined>(`events/${eventId}/relationships/add-ons/`)).data,
  // The request key travels as a header, apart from the attributes. The options may be left out
  // altogether.
  async createAddon(eventId: Id, attributes: Partial<AddOnPayload>, { requestKey }: CreateOptions = {}) {
    const body = { data: { attributes }, relationships: { event: { data: { id: String(eventId) } } } };
    return (await apiClient.post<AddOnDocument>("add_ons/", body, { headers: requestKeyHeader(requestKey) })).data;
  },
  updateAddon: update("add_ons", "add_on"),
  deleteAddon: remove("add_ons"),
  /** The name is the group's own; every other attribute goes to all of its variants. */
  updateAddonGroup: update("add_on_groups", "add_on_group"),
  deleteAddonGroup: remove("add_on_groups"),
  // Takes add-ons and groups together, so one request stores the order of both.
  sortAddons: (eventId: Id, attributes: { addOns: Position[]; addOnGroups: Position[] }) =>
    apiClient.patch(`event/${eventId}/add-ons/sorting/`, { data: { attributes } }),
};

const AddOns = field((sent) => normalizeAddonsResponse(readRecord(sent)));

/**
 * `listAddons` has already taken the body out of the response, so it is put under `data` again for
 * `readAnswer`.
 */
export const fetchEventAddons = async (eventId: Id): Promise<AddOn[]> =>
  readAnswer(AddOns, { data: await AddonsApi.listAddons(eventId) });
