import { createContext, useContext } from "react";
import type { Event } from "./event";
import { isDayUnknown } from "./event-time";

export const OpenEventContext = createContext<Event | null>(null);

/** The event of a page below "/event/:id": loaded, and open to this user. `refreshEvent` renews it. */
export function useOpenEvent(): Event {
  const event = useContext(OpenEventContext);
  if (!event) throw new Error("useOpenEvent is for the pages of an event.");
  return event;
}

/** With the dates that its organisers go by, also while buyers may not know them; without any while there are none. */
export function usePlannedEvent(): Event {
  const event = useOpenEvent();
  const { postponedStart, postponedEnd } = event;
  return isDayUnknown(event) ? { ...event, startDate: postponedStart, endDate: postponedEnd || postponedStart } : event;
}
