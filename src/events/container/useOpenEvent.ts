import { createContext, useContext } from "react";
import type { Event } from "@/kernel/events/event";

export const OpenEventContext = createContext<Event | null>(null);

/** The event of a page whose route has `isEvent`: loaded, and open to this user. `FETCH_EVENT` renews it. */
export function useOpenEvent(): Event {
  const event = useContext(OpenEventContext);
  if (!event) throw new Error("useOpenEvent is for the pages of routes with isEvent.");
  return event;
}
