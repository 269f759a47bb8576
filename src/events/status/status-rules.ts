import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import type { SessionUser } from "@/kernel/session/session-user";

export function statusRules(event: Event, user: Pick<SessionUser, "capabilities"> | null) {
  const isCancelled = isEventCancelled(event);
  return {
    isCancelled,
    /** An event of the outside ticketing system is cancelled and moved there. */
    isLocked: !!event.flagFundsRemitted || isCancelled || !!event.isPlxEvent,
    canReinstate: !!user?.capabilities?.includes("event_status:reinstate"),
  };
}
