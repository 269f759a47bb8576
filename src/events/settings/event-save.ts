import { readRecord } from "@/kernel/api/loose-values";
import type { Event } from "@/kernel/events/event";
import { saveEvent } from "@/kernel/events/event-actions";
import { eventKeys } from "@/kernel/events/event-service";

/** What goes with every save of the event's settings and details. */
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
export const saveSettings = (event: Event, changes: Record<string, unknown>): Promise<Event> =>
  saveEvent(event.id, { attributes: { ...eventCoreAttributes(event), ...changes, version: event.version } });

export const refreshOf = (event: Event) => ({ queryKey: eventKeys.detail(event.id) });
