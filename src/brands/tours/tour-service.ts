import { useMemo } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { Tour } from "@/kernel/brands/brand";
import { getTour } from "@/kernel/brands/brand-service";
import { listQuery } from "@/kernel/cache/queries";
import { useListedEvents } from "@/kernel/events/event-list";
import { isEventPast } from "@/kernel/events/event-time";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { layOver } from "@/kernel/form/form-values";
import type { Attempt } from "@/kernel/form/useWrite";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { tourValuesOf, type TourValues } from "./tour-values";

export const toursQuery = listQuery({ path: "tours", of: Tour });

export const createTour = (attributes: TourValues, attempt: Attempt) =>
  apiClient.post("tour", { data: { type: "tour", attributes } }, attempt);

/** The server takes the whole tour, so the changes go onto its copy of this moment. */
export async function updateTour(id: string, { values, saved }: Record<"values" | "saved", TourValues>) {
  const attributes = { id, ...layOver(tourValuesOf(await getTour(id)), saved, values) };
  return apiClient.put(`tour/${id}`, { data: { id, type: "tour", attributes } });
}

/** The tour of a page below "/tour/:id". */
export function useOpenTour(): Tour {
  const { tour } = useFrameNavigation().viewer;
  if (!tour) throw new Error("useOpenTour is for the pages of a tour.");
  return tour;
}

/** In the order of their dates: a tour's events, and the others, of which those to come stand first. */
function part(events: EventListItem[], ofTour: Tour["events"]) {
  const ids = new Set(ofTour.map(({ id }) => id));
  const byDate = events.toSorted((a, b) => (a.startDate ?? "").localeCompare(b.startDate ?? ""));
  const others = byDate
    .filter(({ id }) => !ids.has(id))
    .toSorted((a, b) => Number(isEventPast(a)) - Number(isEventPast(b)));
  return { added: byDate.filter(({ id }) => ids.has(id)), others };
}

/** The user's events: those of a tour, and the others. */
export function useTourEvents(ofTour: Tour["events"]) {
  const { events, ...load } = useListedEvents();
  const parted = useMemo(() => part(events, ofTour), [events, ofTour]);
  return { ...parted, ...load };
}
