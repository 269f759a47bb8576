// Links that show an event's sales to somebody without an account.
import { apiClient, linkClient } from "@/kernel/api/api-client";
import type { Attempt } from "@/kernel/form/useWrite";

type Id = string | number;

interface MessageBody {
  message?: string;
}

/**
 * The first `data` is the response's body, the second the list inside it. `Links` is the caller's
 * statement about its shape and isn't checked here.
 */
export const fetchTicketTrackingData = async <Links>(eventId: Id): Promise<Links> =>
  (await apiClient.get<{ data: Links }>(`event/${eventId}/sales-tracking/`)).data.data;

export const createTicketTrackingData = (eventId: Id, record: object, attempt?: Attempt) =>
  apiClient.post<MessageBody>(`event/${eventId}/sales-tracking/`, { data: record }, attempt);

export const deleteTicketTrackingData = (eventId: Id, trackingId: Id) =>
  apiClient.delete<MessageBody>(`event/${eventId}/sales-tracking/${trackingId}/`);

/**
 * Sends no body; the two ids in the address say whose token is replaced.
 */
export const regenerateTrackingToken = (eventId: Id, trackingId: Id) =>
  apiClient.patch<MessageBody>(`event/${eventId}/sales-tracking/${trackingId}/regenerate-token/`);

/**
 * Uses `linkClient` and names no event, as the token alone selects the breakdown. Passed as a
 * parameter, "a&b" is encoded as `a%26b`.
 */
export const fetchTrackingDataByToken = async <Breakdown>(token: string): Promise<Breakdown> =>
  (await linkClient.get<{ data: Breakdown }>("get-sales-tracking-breakdown/", { params: { token } })).data.data;
