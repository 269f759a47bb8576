import type { QueryParams } from "../api/address";
import { apiClient, type ClientOptions } from "../api/api-client";
import type { ListPagination } from "../uploads/parallel-pager";
import { normalizeEventResource, type Event, type EventResource } from "./event";

type Id = string | number;

export const eventKeys = {
  all: ["events"] as const,
  list: ["events", "list"] as const,
  detail: (id: Id) => ["events", String(id)] as const,
};

export const eventWizardKeys = {
  root: ["events", "wizard"] as const,
  byEvent: (id: Id) => ["events", "wizard", String(id)] as const,
  ticketsByEvent: (id: Id) => ["events", "wizard", String(id), "tickets"] as const,
  tablesByEvent: (id: Id) => ["events", "wizard", String(id), "tables"] as const,
  addonsByEvent: (id: Id) => ["events", "wizard", String(id), "addons"] as const,
};

export const eventTicketCategoryKeys = {
  byEvent: (id: Id) => ["event-ticket-categories", String(id)] as const,
};

interface EventAnswer {
  data: EventResource;
}

interface ListAnswer {
  data?: EventResource[];
  meta: { pagination: ListPagination };
}

export async function fetchEvent(id: Id, signal?: AbortSignal): Promise<Event> {
  const { data } = await apiClient.get<EventAnswer>(`events/${id}/`, { signal });
  return normalizeEventResource(data.data);
}

export const EventService = {
  getEvent: fetchEvent,
  async createEvent(resource: EventResource, headers?: HeadersInit): Promise<Event> {
    const { data } = await apiClient.post<EventAnswer>(
      "events/",
      { data: { ...resource, type: "event" } },
      { headers },
    );
    return normalizeEventResource(data.data);
  },
  async updateEvent(id: Id, resource: EventResource): Promise<Event> {
    const body = { data: { ...resource, id: String(id), type: "event" } };
    const { data } = await apiClient.patch<EventAnswer>(`events/${id}/`, body);
    return normalizeEventResource(data.data);
  },
  async listEvents(params: { offset: number; limit: number } & QueryParams) {
    const { data } = await apiClient.get<ListAnswer>("events/", { params });
    return { events: (data.data ?? []).map(normalizeEventResource), pagination: data.meta.pagination };
  },
  async updateStatus(id: Id, attributes: { status: string; scheduled_at?: string }): Promise<Event> {
    const { data } = await apiClient.put<EventAnswer>(`events/${id}/status/`, { data: { attributes } });
    return normalizeEventResource(data.data);
  },
  /** `copy` says which of the event's records the new one takes over. */
  async duplicateEvent(
    id: Id,
    attributes: Partial<Event>,
    copy: Record<string, boolean>,
    attempt?: ClientOptions,
  ): Promise<Event> {
    const body = { data: { attributes: { ...attributes, copy } } };
    const { data } = await apiClient.post<EventAnswer>(`events/${id}/duplicate/`, body, attempt);
    return normalizeEventResource(data.data);
  },
  deleteEvent: (id: Id) => apiClient.delete(`events/${id}/`),
  setPinned: async (id: Id, pinned: boolean) => (await apiClient.put(`events/${id}/pin/`, { pinned })).data,
};
