import { apiClient } from "@/kernel/api/api-client";
import { id, number, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { asNumberIfOne } from "../promotions/promotion-form";

const TrackingLink = record({
  id,
  name: text,
  url: text,
  redirectUrl: text,
  promoterName: text,
  clicks: number,
  orders: number,
  /** In major units of `currency`. */
  revenue: number,
  currency: text,
});
export type TrackingLink = Infer<typeof TrackingLink>;

export interface TrackingLinkDraft {
  name: string;
  promoterId: string;
}

export const trackingLinksPath = (eventId: string) => `events/${eventId}/tracking-links`;

export const trackingLinksQuery = (eventId: string) =>
  listQuery({ path: trackingLinksPath(eventId), of: TrackingLink });

export function createTrackingLink(eventId: string, { name, promoterId }: TrackingLinkDraft, attempt: Attempt) {
  const body = { name: name.trim(), promoterId: promoterId ? asNumberIfOne(promoterId) : null };
  return apiClient.post<{ message?: string } | undefined>(trackingLinksPath(eventId), body, attempt);
}

export const deleteTrackingLink = (eventId: string, linkId: string, attempt: Attempt) =>
  apiClient.delete(`${trackingLinksPath(eventId)}/${linkId}`, attempt);
