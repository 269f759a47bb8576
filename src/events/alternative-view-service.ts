/*
 * Reads, saves and deletes an event's alternative views over the API, and tells whether a failed
 * save was over a taken link and whether a ticket type is kept off the event's page. The requests
 * share one path builder.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { errorItemsOf } from "@/kernel/api/failures";
import { readRows } from "@/kernel/api/page";
import type { Attempt } from "@/kernel/form/useWrite";
import type { AlternativeView, ViewPayload } from "./alternative-views/alternative-view";

/**
 * Compared word for word with the message of the first error item, so it has to match the server's
 * text exactly.
 */
const DUPLICATE_LINK = "An alternative view with this link already exists - please choose a different one.";

const pathOf = (eventId: string, viewId?: string | null) =>
  `events/${eventId}/alternative-views/${viewId ? `${viewId}/` : ""}`;

export const isDuplicateLink = (failure: unknown): boolean =>
  errorItemsOf(failure)[0]?.meta?.message === DUPLICATE_LINK;

export const fetchAlternativeViews = async (eventId: string) =>
  readRows<AlternativeView>((await apiClient.get(pathOf(eventId))).data);

export const useAlternativeViews = (eventId: string, { enabled = true } = {}) =>
  useQuery({ queryKey: ["alternative-views", eventId], queryFn: () => fetchAlternativeViews(eventId), enabled });

/** Whether a view sells a ticket type without showing it on the event's own page, too. */
export const isOffPage = (typeId: string, views: AlternativeView[]): boolean =>
  views.some(({ ticketTypes, ticketTypesShowInMainEvent }) => {
    // Ids may arrive as numbers, so they are compared as text: 12 matches "12".
    const has = (ids: typeof ticketTypes) => !!ids?.some((id) => String(id) === typeId);
    return has(ticketTypes) && !has(ticketTypesShowInMainEvent);
  });

export function saveAlternativeView(eventId: string, data: ViewPayload, attempt: Attempt) {
  const { viewId } = data.attributes;
  // A view with an id is put to its own path; one without is posted to the list, and only that
  // request carries `attempt`.
  return viewId ? apiClient.put(pathOf(eventId, viewId), { data }) : apiClient.post(pathOf(eventId), { data }, attempt);
}

export const deleteAlternativeView = (eventId: string, { viewId }: AlternativeView) =>
  apiClient.delete(pathOf(eventId, viewId));
