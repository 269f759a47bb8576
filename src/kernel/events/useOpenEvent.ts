import { createContext, useContext } from "react";
import { parseUtc } from "@/kit/values/parse-utc";
import { shiftClock } from "../format/wall-clock";
import type { Event } from "./event";
import { isDayUnknown } from "./event-time";

export const OpenEventContext = createContext<Event | null>(null);

/** The event of a page below "/event/:id": loaded, and open to this user. `refreshEvent` renews it. */
export function useOpenEvent(): Event {
  const event = useContext(OpenEventContext);
  if (!event) throw new Error("useOpenEvent is for the pages of an event.");
  return event;
}

/**
 * With the dates that its organisers go by, also while buyers may not know them; without any while there are none. It keeps
 * its length where no new end is named.
 */
export function usePlannedEvent(): Event {
  const event = useOpenEvent();
  if (!isDayUnknown(event)) return event;
  const { startDate = "", endDate = "", postponedStart = "", postponedEnd } = event;
  const minutes = (parseUtc(endDate).getTime() - parseUtc(startDate).getTime()) / 60_000;
  const end = postponedEnd || shiftClock(postponedStart, { minutes }) || postponedStart;
  return { ...event, startDate: postponedStart, endDate: end };
}

/** As planned, or with its old dates while no new one is named: what was set up for them stays in its place. */
export function useDatedEvent(): Event {
  const [event, planned] = [useOpenEvent(), usePlannedEvent()];
  return planned.startDate ? planned : event;
}
