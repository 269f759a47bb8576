import { queryOptions, useQuery } from "@tanstack/react-query";
import { queryClient } from "../cache/query-client";
import { isEventPublished, type Event } from "./event";
import { changeInList } from "./event-list";
import { eventKeys, fetchEvent } from "./event-service";
import { isEventCancelled } from "./event-time";

/** A fresh copy reaches the list's entry too, and keeps the currency that the organiser is looking at. */
export function takeIn(event: Event): Event {
  changeInList(event.id, (entry) => ({
    ...event,
    imageURL: event.imageURLs?.en || event.imageURL || entry.imageURL || null,
  }));
  if (Object.keys(event.additionalCurrencies ?? {}).length === 0) return event;
  const chosen = queryClient.getQueryData<Event>(eventKeys.detail(event.id))?.selectedCurrency;
  return { ...event, selectedCurrency: chosen || (event.currency?.currency ?? null) };
}

export const eventQuery = (id: string | number) =>
  queryOptions({
    queryKey: eventKeys.detail(id),
    meta: { saysWhoMay: true },
    async queryFn({ signal }) {
      const event = await fetchEvent(id, signal);
      return signal.aborted ? event : takeIn(event);
    },
  });

export const useEvent = (id: string | number | null | undefined) =>
  useQuery({ ...eventQuery(id ?? ""), enabled: !!id });

/** Whether fans who follow a link to the event's page would find none yet. */
export const isUnpublished = (event: Event): boolean => !isEventPublished(event) && !isEventCancelled(event);

export function useIsUnpublished(eventId: string | number | null | undefined): boolean {
  const { data: event } = useEvent(eventId);
  return !!event && isUnpublished(event);
}
