import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { SessionDoorConsole, type SessionDoorConsoleProps } from "./links/SessionDoorConsole";
import { eventDoor } from "./transport/desk-door";

interface EventSessionDoorProps extends Omit<SessionDoorConsoleProps, "door"> {
  eventId: string;
}

/** A session's door for whoever is signed in at the event. */
export function EventSessionDoor({ eventId, ...session }: EventSessionDoorProps) {
  const { user } = useFrameNavigation().viewer;
  return <SessionDoorConsole door={eventDoor(eventId, user?.id ?? "")} {...session} />;
}
