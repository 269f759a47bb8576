/*
 * Reads and writes an event's seat maps and blocks or unblocks its seats through the shared API
 * client. The seat map calls, apart from deletion, unwrap the answer to its attributes; deletion
 * and the blocking calls hand back the client's answer as it is.
 */
import { apiClient } from "@/kernel/api/api-client";
import type { Attempt } from "@/kernel/form/useWrite";

type Id = string | number;

export interface SeatMap {
  id: Id;
  name: string;
  /** The drawing, as JSON text. */
  data: string | null;
  image?: string | null;
  venueId?: Id | null;
}

type Answer<Attributes> = { data?: { attributes?: Attributes } } | undefined;

/**
 * The first data is the body of the response, the second the envelope inside it. A missing level
 * gives undefined, while a failed request still rejects.
 */
const attributesOf = async <Attributes>(answer: Promise<{ data: Answer<Attributes> }>) =>
  (await answer).data?.data?.attributes;

export const fetchSeatMaps = async (eventId: Id): Promise<SeatMap[]> =>
  (await attributesOf<SeatMap[]>(apiClient.get(`event/${eventId}/get-seat-map/`))) ?? [];

export const fetchSeatMap = (eventId: Id, seatMapId: Id) =>
  attributesOf<SeatMap>(apiClient.get(`event/${eventId}/get-seat-map/${seatMapId}/`));

/**
 * The venue is spread last, so it wins over a venueId among the attributes, even when it is null.
 */
export const createSeatMap = (
  eventId: Id,
  venueId: Id | null = null,
  attributes: Partial<Omit<SeatMap, "id">> = {},
  attempt?: Attempt,
) =>
  attributesOf<SeatMap>(
    apiClient.post(`event/${eventId}/create-seat-map/`, { data: { attributes: { ...attributes, venueId } } }, attempt),
  );

export const updateSeatMap = (eventId: Id, seatMap: SeatMap) =>
  attributesOf<SeatMap>(
    apiClient.patch(`event/${eventId}/update-seat-map/${seatMap.id}/`, { data: { attributes: seatMap } }),
  );

export const deleteSeatMap = (eventId: Id, seatMapId: Id) =>
  apiClient.delete(`event/${eventId}/delete-seat-map/${seatMapId}/`);

const seatsBody = (seats: unknown[], tierId: Id) => ({ data: { attributes: { seats, tierId: Number(tierId) } } });

export const blockSeats = (eventId: Id, seats: unknown[], tierId: Id) =>
  apiClient.post(`event/${eventId}/seats/block/`, seatsBody(seats, tierId));

/**
 * The body goes in the options here, under data, and not as an argument of its own as with post.
 */
export const unblockSeats = (eventId: Id, seats: unknown[], tierId: Id) =>
  apiClient.delete(`event/${eventId}/seats/unblock/`, { data: seatsBody(seats, tierId) });
