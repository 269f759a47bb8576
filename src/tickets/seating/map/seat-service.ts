import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isOutcomeUnknown } from "@/kernel/api/failures";
import { isObject, readRecord } from "@/kernel/api/loose-values";
import { field, list, number, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import type { SeatMapData, SeatStatusMap } from "../renderer/seat-map-data";

const EventSeatMap = record({
  seatData: field((value) =>
    isObject(value) && Array.isArray(value.seatmap) ? (value as unknown as SeatMapData) : null,
  ),
  ticketTypeTierRelations: list(record({ ticket_type_tier_id: text, ticket_type_id: text, ticket_type_name: text })),
});
type EventSeatMap = Infer<typeof EventSeatMap>;

const Statuses = record({ statuses: field((value) => readRecord(value) as SeatStatusMap) });
const Reserved = record({ reservationId: text, reservedSeats: list(text), tierId: text, ttl: number });

export const seatsPath = (eventId: string) => `event/${eventId}/seats`;

/** It changes with the ticket types and their drawings, so each visit reads it anew. */
export const seatMapQuery = (eventId: string) =>
  queryOptions({ ...recordQuery({ path: `${seatsPath(eventId)}/map`, of: EventSeatMap }), staleTime: 0 });

export const seatStatusesQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: `${seatsPath(eventId)}/statuses`, of: Statuses }),
    staleTime: 0,
    refetchInterval: 15_000,
  });

/** With the id of a running reservation the seats join it, and its time starts again. */
export async function reserveSeats(
  eventId: string,
  attributes: { seats: string[]; reservationId?: string },
  attempt: Attempt,
) {
  const ask = () => apiClient.post(`${seatsPath(eventId)}/reservations`, { data: { attributes } }, attempt);
  // Only its answer leads to a reservation: without it, the seats are nobody's until their time is up.
  const again = (failure: unknown) => (isOutcomeUnknown(failure) ? ask() : Promise.reject(failure));
  return readAnswer(Reserved, await ask().catch(again));
}

/** Without seats, the whole reservation. */
export const releaseSeats = (eventId: string, reservationId: string, seats?: string[]) =>
  apiClient.delete(`${seatsPath(eventId)}/reservations/${reservationId}`, {
    data: { data: { attributes: { seats } } },
  });
