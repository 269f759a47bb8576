import { readRecord } from "@/kernel/api/loose-values";
import { keepAnswer } from "@/kernel/cache/patch";
import type { Event } from "@/kernel/events/event";
import { takeIn } from "@/kernel/events/event-query";
import { EventService, eventKeys } from "@/kernel/events/event-service";

/** What the platform wants with every save of an event. */
// prettier-ignore
export const CORE = [
  "displayName", "slug", "shortName", "venueName", "country", "city", "state", "postalCode", "region", "timezone",
  "eventType", "descriptions", "startDate", "endDate", "salesStartDate", "salesEndDate", "checkInStart", "checkInEnd",
];

function eventCoreAttributes(event: Event): Record<string, unknown> {
  const held = readRecord(event);
  const all: Record<string, unknown> = { ...held, country: held.country ?? event.venue?.country };
  return Object.fromEntries(CORE.filter((name) => all[name] !== undefined).map((name) => [name, all[name]]));
}

/** The core attributes go with the version that they were read at, so they never undo a colleague's edit. */
export async function saveEvent(event: Event, changes: Record<string, unknown>): Promise<Event> {
  const attributes = { ...eventCoreAttributes(event), ...changes, version: event.version };
  return keepAnswer(eventKeys.detail(event.id), takeIn(await EventService.updateEvent(event.id, { attributes })));
}

export const refreshOf = (event: Event) => ({ queryKey: eventKeys.detail(event.id) });
