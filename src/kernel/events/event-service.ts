/*
 * Sends the requests about events and turns the records that come back into Event objects through
 * the Resource field. Updates of an event or its status go through savedEvent, which makes a
 * second request when the answer can't serve as the event's new state. The query keys under which
 * events are cached are built here too, so that readers and writers agree on them.
 */
import type { QueryParams } from "../api/address";
import { apiClient, type ClientOptions } from "../api/api-client";
import { readRecord, toNumberOr } from "../api/loose-values";
import { readPage } from "../api/page";
import { contentOf, field, parse, readAnswer } from "../api/record";
import { placeOf } from "../uploads/parallel-pager";
import { normalizeEventResource, type Event, type EventResource } from "./event";

type Id = string | number;

export const eventKeys = {
  all: ["events"] as const,
  list: ["events", "list"] as const,
  // Ids become strings so that 7 and "7" lead to the same cache entry.
  detail: (id: Id) => ["events", String(id)] as const,
};

export const eventWizardKeys = {
  root: ["events", "wizard"] as const,
  // The three keys below begin with this one, so a query filter on it reaches the event's tickets,
  // tables and addons as well.
  byEvent: (id: Id) => ["events", "wizard", String(id)] as const,
  ticketsByEvent: (id: Id) => ["events", "wizard", String(id), "tickets"] as const,
  tablesByEvent: (id: Id) => ["events", "wizard", String(id), "tables"] as const,
  addonsByEvent: (id: Id) => ["events", "wizard", String(id), "addons"] as const,
};

export const eventTicketCategoryKeys = {
  byEvent: (id: Id) => ["event-ticket-categories", String(id)] as const,
};

const Resource = field((sent) => normalizeEventResource(readRecord(sent)));

export async function fetchEvent(id: Id, signal?: AbortSignal): Promise<Event> {
  return readAnswer(Resource, await apiClient.get(`events/${id}/`, { signal }));
}

/** The event after a save, read again where the answer doesn't hold it or still holds what was there before. */
async function savedEvent(id: Id, { attributes }: EventResource, answer: { data: unknown }): Promise<Event> {
  const event = parse(Resource, contentOf(answer.data));
  // After version 4 is sent, an answer with version 4 is old and one with 5 is new. An answer
  // without a version counts as new, because Infinity is above any version sent.
  const isOld = (event.version ?? Infinity) <= toNumberOr(attributes?.version);
  return event.id && event.displayName && !isOld ? event : fetchEvent(id);
}

export const EventService = {
  getEvent: fetchEvent,
  async createEvent(resource: EventResource, headers?: HeadersInit): Promise<Event> {
    return readAnswer(Resource, await apiClient.post("events/", { data: { ...resource, type: "event" } }, { headers }));
  },
  async updateEvent(id: Id, resource: EventResource): Promise<Event> {
    // The id and type come after the spread, so they win over whatever the resource holds.
    const body = { data: { ...resource, id: String(id), type: "event" } };
    return savedEvent(id, resource, await apiClient.patch(`events/${id}/`, body));
  },
  async listEvents(params: { offset: number; limit: number } & QueryParams, path = "events/") {
    const page = readPage(Resource, (await apiClient.get(path, { params })).data);
    // The place is worked out from the page together with the offset and limit asked for; the
    // list's pager reads it to go on.
    return { events: page.rows, pagination: placeOf(page, params) };
  },
  async updateStatus(id: Id, attributes: { status: string; scheduled_at?: string }): Promise<Event> {
    return savedEvent(id, {}, await apiClient.put(`events/${id}/status/`, { data: { attributes } }));
  },
  /** `copy` says which of the event's records the new one takes over. */
  async duplicateEvent(
    id: Id,
    attributes: Partial<Event>,
    copy: Record<string, boolean>,
    attempt?: ClientOptions,
  ): Promise<Event> {
    const body = { data: { attributes: { ...attributes, copy } } };
    return readAnswer(Resource, await apiClient.post(`events/${id}/duplicate/`, body, attempt));
  },
  deleteEvent: (id: Id) => apiClient.delete(`events/${id}/`),
  setPinned: async (id: Id, pinned: boolean) => (await apiClient.put(`events/${id}/pin/`, { pinned })).data,
};
