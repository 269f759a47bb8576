// Several events can have one name, such as a play's evenings: then their days tell them apart.
import { useFormat } from "../format/useFormat";
import { useListedEvents } from "./event-list";

interface Named {
  id: string;
  displayName?: string;
  /** The listed event's by default. */
  startDate?: string;
}

/** The day of an event whose name others have too, and its hour where one of those is on the same day. */
function useDayOfNamesake(): (event?: Named) => string | undefined {
  const { events } = useListedEvents();
  const format = useFormat();
  return (event) => {
    const namesakes = events.filter(({ id, displayName }) => id !== event?.id && displayName === event?.displayName);
    if (!event || !namesakes.length) return undefined;
    const listed = events.find(({ id }) => id === event.id);
    // A run of performances mustn't read as its first.
    if (listed?.flagTimeSlotsEnabled && listed.endDate) return format.dayRange(listed.startDate, listed.endDate);
    const start = event.startDate ?? listed?.startDate;
    const isSameDay = namesakes.some(({ startDate }) => startDate?.slice(0, 10) === start?.slice(0, 10));
    return (isSameDay ? format.venueTime : format.venueDay)(start, { fallback: "" });
  };
}

export const useNamesakeDay = (event?: Named): string | undefined => useDayOfNamesake()(event);

/** "Winter Lights", or "Club night · 12 Jun 2027" where another night has that name. */
export function useDistinctNames(): (event: Named) => string {
  const dayOf = useDayOfNamesake();
  return (event) => [event.displayName, dayOf(event)].filter(Boolean).join(" · ");
}

export const useDistinctName = (event: Named): string => useDistinctNames()(event);
