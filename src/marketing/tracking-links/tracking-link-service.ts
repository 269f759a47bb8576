/*
 * Sends the creation and deletion of an event's tracking links to the server, passing on the
 * `attempt` that `useWrite` supplies.
 */
import { apiClient } from "@/kernel/api/api-client";
import { toServerId } from "@/kernel/api/server-id";
import type { Attempt } from "@/kernel/form/useWrite";
import { trackingLinksPath } from "../tracking-links";

export interface TrackingLinkDraft {
  name: string;
  promoterId: string;
}

export function createTrackingLink(eventId: string, { name, promoterId }: TrackingLinkDraft, attempt: Attempt) {
  // Form values become what the server expects: " Flyer " with promoter "3" is sent as the name
  // "Flyer" and the number 3.
  const body = { name: name.trim(), promoterId: toServerId(promoterId) };
  return apiClient.post<{ message?: string } | undefined>(trackingLinksPath(eventId), body, attempt);
}

export const deleteTrackingLink = (eventId: string, linkId: string, attempt: Attempt) =>
  apiClient.delete(`${trackingLinksPath(eventId)}/${linkId}`, attempt);
