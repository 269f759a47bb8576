// Several events can have one name, such as a club's nights: then their days tell them apart.
import { useFormat } from "../format/useFormat";
import { useListedEvents } from "./event-list";

interface Named {
  id: string;
  displayName?: string;
  startDate?: string;
}

/** The day of an event whose name others have too. */
export function useNamesakeDay(event?: Named): string | undefined {
  const { events } = useListedEvents();
  const format = useFormat();
  const hasNamesake = events.some(({ id, displayName }) => id !== event?.id && displayName === event?.displayName);
  return hasNamesake ? format.venueDay(event?.startDate, { fallback: "" }) : undefined;
}

/** "Winter Lights", or "Club night · 12 Jun 2027" where another night has that name. */
export function useDistinctName(event: Named): string {
  const day = useNamesakeDay(event);
  return [event.displayName, day].filter(Boolean).join(" · ");
}
