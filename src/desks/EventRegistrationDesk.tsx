/*
 * Connects the registration desk to the event's door for a signed-in user. Each change reported by
 * the desk refreshes the event's registration query, whose key is taken from the query itself so
 * the two cannot drift apart.
 */
import { refresh } from "@/kernel/cache/refresh";
import { registrationQuery } from "./registration-setup";
import { RegistrationDesk } from "./registration/RegistrationDesk";
import { useEventDoor } from "./transport/useDeskTransport";

interface EventRegistrationDeskProps {
  eventId: string;
  printsOnCheckIn: boolean;
}

/** The registration desk for whoever is signed in at the event. */
export const EventRegistrationDesk = ({ eventId, printsOnCheckIn }: EventRegistrationDeskProps) => (
  <RegistrationDesk
    door={useEventDoor(eventId)}
    printsOnCheckIn={printsOnCheckIn}
    onChange={() => refresh({ queryKey: registrationQuery(eventId).queryKey })}
  />
);
