import { createContext, useContext } from "react";
import type { Event } from "./event";

export const OpenEventContext = createContext<Event | null>(null);

/** The event of a page below "/event/:id": loaded, and open to this user. `refreshEvent` renews it. */
export function useOpenEvent(): Event {
  const event = useContext(OpenEventContext);
  if (!event) throw new Error("useOpenEvent is for the pages of an event.");
  return event;
}
