import type { Event } from "@/kernel/events/event";
import { isStaffUser } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { SessionUser } from "@/kernel/session/session-user";

interface Question {
  event: Pick<Event, "owner"> | null | undefined;
  user: SessionUser | null;
  generallyAvailable?: boolean;
}

/** Whether sales analytics is on for this event and user; what their role lets them read is another matter. */
export const canSeeSalesAnalytics = ({
  event,
  user,
  generallyAvailable = isRolloutFlagOn("salesAnalytics"),
}: Question): boolean => event?.owner.flagEnableSalesAnalytics !== false && (generallyAvailable || isStaffUser(user));
