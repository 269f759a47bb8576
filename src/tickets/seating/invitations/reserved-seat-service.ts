/*
 * Reads and writes the reserved seats of an event. One path builder serves the requests and the
 * key of the cached list, so a refresh by that path finds the list. Nothing here updates the cache
 * after a write: callers name what to refresh.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, moment, oneOf, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { readWhole } from "@/kernel/api/whole-list";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * The record is needed at run time, to read the answers; the type of the same name is inferred
 * from it, so a field is added in one place.
 */
const ReservedSeat = record({
  id,
  seatId: text,
  /** The seat, or the channel. */
  seatName: text,
  channelId: text,
  /** The night, or "main" for all of them. */
  activeId: text,
  ticketTypeId: text,
  ticketTypeName: text,
  email: text,
  promoterId: text,
  promoterEmail: text,
  status: oneOf("sent", "purchased"),
  sentAt: moment,
});
export type ReservedSeat = Infer<typeof ReservedSeat>;

export const reservedSeatsPath = (eventId: string) => `event/${eventId}/reserved-seat`;

const fetchReservedSeats = (eventId: string): Promise<ReservedSeat[]> =>
  readWhole({
    of: ReservedSeat,
    at: "attributes",
    // `readWhole` supplies the parameters of each request.
    ask: (params) => apiClient.get(reservedSeatsPath(eventId), { params }),
  });

export const reservedSeatsQuery = (eventId: string) => ({
  queryKey: keyOfPath(reservedSeatsPath(eventId)),
  queryFn: () => fetchReservedSeats(eventId),
});

export const createReservedSeat = (eventId: string, attributes: object, attempt?: Attempt) =>
  apiClient.post(reservedSeatsPath(eventId), { data: { attributes } }, attempt);

export const deleteReservedSeat = (eventId: string, invitationId: string, seatId = "") =>
  apiClient.delete(`${reservedSeatsPath(eventId)}/${invitationId}`, { data: { data: { seat_id: seatId } } });

/**
 * There is no body, and the undefined keeps `attempt` in its place as the third argument.
 */
export const resendReservedSeat = (eventId: string, invitationId: string, attempt: Attempt) =>
  apiClient.post(`${reservedSeatsPath(eventId)}/${invitationId}/resend`, undefined, attempt);

/**
 * `id` is the imported field reader, used here for the link.
 */
export const fetchReservedSeatUrl = async (eventId: string, invitationId: string): Promise<string> =>
  readAnswer(record({ url: id }), await apiClient.get(`${reservedSeatsPath(eventId)}/${invitationId}/url`)).url;
