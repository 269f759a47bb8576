import { createContext, use, useMemo } from "react";
import { useAppSelector } from "@/kernel/store/store";
import { eventDoor, type DeskDoor } from "./desk-door";
import { deskTransport, type DeskTransport } from "./desk-transport";

/** The door of the organiser's own desks, for each of the three transports. */
export function useEventDoor(eventId: string): DeskDoor {
  const userId = useAppSelector(({ auth }) => auth.realUser?.id ?? auth.user?.id ?? "");
  return useMemo(() => eventDoor(eventId, userId), [eventId, userId]);
}

/** A page that a link opens gives its transport to the desk inside. */
export const DeskTransportProvider = createContext<DeskTransport | null>(null);

/** The transport of the link that the desk stands on, else of the signed-in event. */
export function useDeskTransport(eventId = ""): DeskTransport {
  const ofLink = use(DeskTransportProvider);
  const door = useEventDoor(eventId);
  return useMemo(() => ofLink ?? deskTransport(door), [ofLink, door]);
}
