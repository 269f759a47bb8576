import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { asClock, eveningOf, shiftClock } from "@/kernel/format/wall-clock";
import type { FeedbackOverview } from "./feedback";

/** As the server proposes it. While buyers don't know a postponed event's new date, that may be after the old one. */
export function useUsualSendTime({ defaultSendAtLocal: proposed }: FeedbackOverview): string {
  const { endDate = "" } = usePlannedEvent();
  return asClock(proposed) < endDate ? `${shiftClock(eveningOf(endDate), { days: 1 })} 10:00` : proposed;
}
