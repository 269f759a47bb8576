import { readRecord } from "@/kernel/api/loose-values";
import type { Event } from "@/kernel/events/event";
import { EventService, eventKeys } from "@/kernel/events/event-service";
import { useWrite } from "@/kernel/form/useWrite";

// prettier-ignore
const CORE = [
  "displayName", "slug", "shortName", "venueName", "country", "city", "state", "postalCode", "region", "timezone",
  "eventType", "descriptions", "startDate", "endDate", "salesStartDate", "salesEndDate", "checkInStart", "checkInEnd",
];

/** What the platform wants with every save of an event. */
export function eventCoreAttributes(event: Event): Record<string, unknown> {
  const held = readRecord(event);
  const all: Record<string, unknown> = { ...held, country: held.country ?? event.venue?.country };
  return Object.fromEntries(CORE.filter((name) => all[name] !== undefined).map((name) => [name, all[name]]));
}

/** Saves some attributes. The core ones go with the version that they were read at, so they undo nobody's edit. */
export const useEventSave = (event: Event, success?: string) =>
  useWrite({
    write: (attributes: Record<string, unknown>) =>
      EventService.updateEvent(event.id, {
        attributes: { ...eventCoreAttributes(event), ...attributes, version: event.version },
      }),
    refreshes: { queryKey: eventKeys.detail(event.id) },
    success,
  });
