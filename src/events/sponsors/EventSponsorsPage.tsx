/*
 * Connects the open event and the viewer's rights to the showcase panel; keying the panel by event
 * id remounts it for another event, so no open dialog carries over.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { isStaffOnly, may } from "@/kernel/roles/rights";
import { EventSponsorShowcasePanel } from "./EventSponsorShowcasePanel";

export function EventSponsorsPage() {
  const { id } = useOpenEvent();
  const { viewer } = useFrameNavigation();
  return (
    <EventSponsorShowcasePanel
      key={id}
      eventId={id}
      isAvailable={may(viewer, "event.sponsors")}
      showStaffOnlyBadge={isStaffOnly(viewer, "event.sponsors")}
    />
  );
}
