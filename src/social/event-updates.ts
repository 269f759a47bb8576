import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { readRecord, toPositiveSafeInteger, unwrapData } from "@/kernel/api/loose-values";
import { field, number, oneOf, parse, record, text, type Infer } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";

const Sent = record({
  id: field(toPositiveSafeInteger),
  eventId: field(toPositiveSafeInteger),
  eventName: text,
  status: oneOf("active", "resolved"),
  /** What has changed about the event. */
  reason: text,
  options: record({ pausePromotionalPosts: onlyTrue, draftUpdatePosts: onlyTrue, loadReply: onlyTrue }),
  lockVersion: number,
});

/** Something about an event has changed, and its fans are being told. Null for anything that isn't one. */
export const SocialEventUpdate = field((value) => {
  const { id, eventId, ...update } = parse(Sent, value);
  return id && eventId ? { id, eventId, ...update } : null;
});
export type SocialEventUpdate = NonNullable<Infer<typeof SocialEventUpdate>>;

export const eventUpdatesPath = (brandId: string, eventId: string) =>
  `brand/${brandId}/social/event-updates/${eventId}`;

export const EventUpdateService = {
  async active(brandId: string, eventId: string, signal?: AbortSignal): Promise<SocialEventUpdate | null> {
    const { data } = await apiClient.get(`${eventUpdatesPath(brandId, eventId)}/active`, { signal });
    return parse(SocialEventUpdate, readRecord(unwrapData(data)).update);
  },
};

/** The update that is in progress for an event, or null. */
export const eventUpdateActiveQuery = (brandId: string, eventId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(eventUpdatesPath(brandId, eventId)), "active"],
    queryFn: ({ signal }) => EventUpdateService.active(brandId, eventId, signal),
  });
