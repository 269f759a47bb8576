/*
 * Defines what a tracking link looks like and how an event's links are listed.
 */
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

const TrackingLink = record({
  id,
  name: text,
  url: text,
  redirectUrl: text,
  promoterName: text,
  clicks: number,
  orders: number,
  /** In major units of `currency`. */
  revenue: optional(number),
  currency: text,
});
export type TrackingLink = Infer<typeof TrackingLink>;

/**
 * Listing, creating, deleting and refreshing all build on this path; a write that refreshed
 * another one would leave the list stale.
 */
export const trackingLinksPath = (eventId: string) => `events/${eventId}/tracking-links`;

export const trackingLinksQuery = (eventId: string) =>
  listQuery({ path: trackingLinksPath(eventId), of: TrackingLink });
