import { useMemo } from "react";
import { StaffGateScreen } from "./links/StaffGateScreen";
import { staffGateTransport } from "./transport/staff-gate-transport";
import { useEventDoor } from "./transport/useDeskTransport";

interface EventStaffGateProps {
  eventId: string;
  /** "0" for the site's entrance. */
  zoneId: string;
  zoneName: string;
}

/** A staff gate for whoever is signed in at the event. */
export function EventStaffGate({ eventId, zoneId, zoneName }: EventStaffGateProps) {
  const door = useEventDoor(eventId);
  const transport = useMemo(() => staffGateTransport(door), [door]);
  return <StaffGateScreen key={zoneId} transport={transport} zoneId={zoneId} zoneName={zoneName} />;
}
