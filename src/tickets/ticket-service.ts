/*
 * Lists, creates, changes and removes an event's ticket types and table types, with the requests
 * around them: sort order, sold-out marks, slot groups, orders and point-of-sale downloads.
 * Tickets and tables share the private `list`, `create` and `update`, told apart by path and type
 * name. `TicketTypesApi` lists raw resources, which `fetchEventTicketTypes` and
 * `fetchEventTableTypes` turn into the app's own types. Requests wrapped in `body` yield the
 * answer's data alone, while `sortTicketTypes` and `fetchTicketsByGroups` hand back the whole
 * answer.
 */
import type { QueryParams } from "@/kernel/api/address";
import { apiClient } from "@/kernel/api/api-client";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { field, list as listOf, record, text } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { readWhole } from "@/kernel/api/whole-list";
import { toTableType, toTicketTypes } from "./ticket-type";
import type { TableType, TicketAttributes, TicketResource, TicketType, TimeSlotGroup } from "./ticket-type";

type Id = string | number;

interface TicketPayload {
  attributes: TicketAttributes;
}

/**
 * The caller must keep the key between tries, as nothing here makes or stores one.
 */
export interface CreateOptions {
  /** The same key on a retry makes the server create one row. */
  requestKey?: string;
}

/** A save of time slots answers with the first of them. */
interface TicketDocument {
  data: TicketResource;
}

interface ListDocument {
  data?: TicketResource[];
}

interface MessageBody {
  message?: string;
}

/**
 * Takes the promise itself, so a request can be wrapped where it is made; a failed request rejects
 * through it unchanged.
 */
const body = async <Body>(answer: Promise<{ data: Body }>): Promise<Body> => (await answer).data;

const attributesBody = (attributes: object) => ({ data: { attributes } });

/** Its fields are checked by `toTicketType`. */
const Resource = field((sent) => sent as TicketResource);

const SlotGroup = record({ id: text, groupName: text, dates: listOf(text) });

const list = (eventId: Id, name: "tickets" | "tables", params?: QueryParams): Promise<TicketResource[]> =>
  readWhole({
    of: Resource,
    mayBeLeftOut: true,
    // `place` is spread last, so a caller's param of the same name cannot change which part of the
    // list `readWhole` asks for.
    ask: (place) => apiClient.get(`events/${eventId}/relationships/${name}/`, { params: { ...params, ...place } }),
  });

/**
 * `type` and `relationships` follow the payload's spread, so they win over any the payload might
 * carry. The event's id is sent as a string, 12 as "12".
 */
function create(path: string, type: string, eventId: Id, payload: TicketPayload, requestKey?: string) {
  const relationships = { event: { data: { type: "event", id: String(eventId) } } };
  const headers = requestKeyHeader(requestKey);
  return body(apiClient.post<TicketDocument>(path, { data: { ...payload, type, relationships } }, { headers }));
}

const update = (path: string, type: string, id: Id, payload: TicketPayload) =>
  body(apiClient.patch<TicketDocument>(path, { data: { ...payload, id: String(id), type } }));

/** Removes a ticket type or a table type. */
export const removeTicketType = (eventId: Id, ticketTypeId: Id) =>
  body(apiClient.delete<MessageBody>(`event/${eventId}/ticket-type/${ticketTypeId}`));

export const TicketTypesApi = {
  listTickets: (eventId: Id, params?: QueryParams) => list(eventId, "tickets", params),
  listTables: (eventId: Id) => list(eventId, "tables"),
  createTicketType(eventId: Id, payload: TicketPayload, options: CreateOptions & { isTimeSlot?: boolean } = {}) {
    // The flag only picks the path and is not sent. For event 5, time slots go to
    // `events/5/time-slot-tickets` and other types to `event/5/ticket-type`, whatever the payload
    // holds.
    const path = options.isTimeSlot ? `events/${eventId}/time-slot-tickets` : `event/${eventId}/ticket-type`;
    return create(path, "ticket", eventId, payload, options.requestKey);
  },
  /** Also switches a table type on and off. */
  updateTicketType: (eventId: Id, ticketTypeId: Id, payload: TicketPayload) =>
    update(`event/${eventId}/ticket-type/${ticketTypeId}`, "ticket", ticketTypeId, payload),
  deleteTicketType: removeTicketType,
  // The path names no event, so the relationship that `create` adds is what ties the table to it.
  createTableType: (eventId: Id, payload: TicketPayload, options: CreateOptions = {}) =>
    create("tables", "table", eventId, payload, options.requestKey),
  updateTableType: (tableTypeId: Id, payload: TicketPayload) =>
    update(`tables/${tableTypeId}`, "table", tableTypeId, payload),
  deleteTableType: removeTicketType,
};

export const fetchTicketTypeResources = TicketTypesApi.listTickets;

/**
 * May return more types than the server sent resources, because `toTicketTypes` unfolds nested
 * slots: one plain type and one group of three slots make four.
 */
export const fetchEventTicketTypes = async (eventId: Id, params?: QueryParams): Promise<TicketType[]> =>
  toTicketTypes(await TicketTypesApi.listTickets(eventId, params));

/**
 * Maps one to one, without unfolding nested slots. `toTableType` puts 0 where a price or guest
 * limit is missing, so callers cannot tell "not set" from 0.
 */
export const fetchEventTableTypes = async (eventId: Id): Promise<TableType[]> =>
  (await TicketTypesApi.listTables(eventId)).map(toTableType);

/**
 * Asks once instead of going through `readWhole`, so the result is what this one answer holds: raw
 * resources, in a `data` that may be absent.
 */
export const fetchTicketsByGroups = (eventId: Id, groupIds: Id[], date = "") =>
  apiClient.get<ListDocument>(`events/${eventId}/relationships/tickets/`, {
    params: { date, "group_ids[]": groupIds },
  });

/**
 * Returns the rows of a single answer and asks for no further page.
 */
export async function fetchTimeSlotGroups(eventId: Id): Promise<TimeSlotGroup[]> {
  return readPage(SlotGroup, await body(apiClient.get(`event/${eventId}/time-slot-groups-dates`))).rows;
}

/** Orders ticket types or table types. */
export const sortTicketTypes = (eventId: Id, ticketTypes: { id: Id; sortOrder: number }[]) =>
  apiClient.patch(`event/${eventId}/ticket-type/sorting/`, attributesBody({ ticketTypes }));

/** With `allowCarts`, customers who hold the type in their carts may still buy it; otherwise those carts are cleared. */
export const markTicketTypeSoldOut = (eventId: Id, ticketTypeId: Id, allowCarts = false) =>
  body(
    apiClient.post<MessageBody>(
      `event/${eventId}/ticket-type/${ticketTypeId}/sold-out`,
      attributesBody({ allow_carts: allowCarts }),
    ),
  );

export async function fetchTicketTypeOrders(eventId: Id, ticketTypeId: Id) {
  const params = { ticket_types: ticketTypeId };
  // `body` has already taken off the answer's outer `data`; the one picked here is a second,
  // inside it, and may be missing, which leaves `addons` undefined.
  const { count, data } = await body(
    apiClient.get<{ count: number; data?: { addOns?: unknown[] } }>(`event/${eventId}/orders`, { params }),
  );
  return { ticketId: ticketTypeId, orders: { count: toFiniteNumber(count), addons: data?.addOns } };
}

export const downloadPosOrder = (eventId: Id, orderId: Id) =>
  body(apiClient.get<unknown>(`event/${eventId}/order/${orderId}/download-pos-order`));

/** One batch of printable point-of-sale tickets. */
interface PosTicketBatch {
  ticketsData?: unknown;
  ticketsFile?: string;
  totalBatches?: number;
  hasNextOffset?: boolean;
  nextOffset?: number;
}

/**
 * Fetches one batch, so the caller does the looping: while `hasNextOffset` is true, call again
 * with the answer's `nextOffset`. Each field of a batch is optional, so check that the offset is
 * there, or the default of 0 starts over from the first batch.
 */
export const downloadPosTickets = (eventId: Id, ticketTypeId: Id, bulkSize = 50, offset = 0, signal?: AbortSignal) =>
  body(
    apiClient.get<PosTicketBatch>(`event/${eventId}/ticket-type/${ticketTypeId}/download-pos-tickets`, {
      params: { bulk_size: bulkSize, offset },
      signal,
    }),
  );
