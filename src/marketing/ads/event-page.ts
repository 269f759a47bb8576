import { queryClient } from "@/kernel/cache/query-client";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { eventQuery } from "@/kernel/events/event-query";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import type { AdsCampaign } from "./ads-records";

/** Why nobody who follows an ad to the event's page can buy a ticket there, as a text. A cancelled event has no ads. */
export function pageProblemOf(event: Event): string | undefined {
  if (isEventPast(event)) return "campaigns.eventOver";
  if (isEventCancelled(event)) return undefined;
  if (!isEventPublished(event)) return "common:eventUnpublished";
  return event.flagInvitationsOnly ? "campaigns.invitationsOnly" : undefined;
}

export async function leadsNowhere({ eventId, destinationUrl }: AdsCampaign): Promise<boolean> {
  if (!eventId || destinationUrl) return false;
  const event = await queryClient.fetchQuery(eventQuery(eventId)).catch(() => undefined);
  return !!event && !!pageProblemOf(event);
}
