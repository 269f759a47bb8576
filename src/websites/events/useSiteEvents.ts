import { useQuery } from "@tanstack/react-query";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { isDayUnknown, isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { autoSiteEventsQuery, firstSiteEventsQuery, MOST_EVENTS } from "../sites/site-queries";
import { eventsSourceOf } from "../sites/site-settings";
import { useSiteQuery } from "../sites/useSiteQuery";

/** The events that a website lists: all upcoming ones of the brand, or the first of those chosen for it. */
export function useSiteEvents(brandId: string, siteId: string, enabled = true) {
  const isAsked = enabled && !!brandId && !!siteId;
  const site = useSiteQuery(isAsked ? brandId : undefined, siteId);
  const source = site.data && eventsSourceOf(site.data);
  const query = source === "auto" ? autoSiteEventsQuery : firstSiteEventsQuery;
  const events = useQuery({ ...query(brandId, siteId), enabled: isAsked && !!source });
  const { isError, error, refetch } = source ? events : site;
  return { data: events.data, isLoading: site.isLoading || events.isLoading, isError, error, refetch, source };
}

/** Whether an event may be among those of a website that has more than were read. */
export function mayBeListed(event: Event, { data = [], source }: ReturnType<typeof useSiteEvents>): boolean {
  if (data.length < MOST_EVENTS) return false;
  const isPublic = isEventPublished(event) && !event.flagPrivate && !event.flagInvitationsOnly;
  return source === "selected" || (isPublic && !isEventCancelled(event) && !isDayUnknown(event) && !isEventPast(event));
}
