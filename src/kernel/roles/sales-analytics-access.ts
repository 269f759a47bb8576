import type { Event } from "../events/event";
import { isStaffUser } from "./roles";
import { isRolloutFlagOn } from "../rollout-flags";
import type { SessionUser } from "../session/session-user";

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
