import type { Event } from "../events/event";
import { isStaffUser, Roles } from "./roles";
import { isRolloutFlagOn } from "../rollout-flags";
import type { SessionUser } from "../session/session-user";

interface Question {
  event: { owner?: Pick<Event["owner"], "flagEnableSalesAnalytics"> } | null | undefined;
  user: SessionUser | null;
  generallyAvailable?: boolean;
}

const salesAnalyticsEnabledForEvent = (event: Question["event"]): boolean =>
  event?.owner?.flagEnableSalesAnalytics !== false;

/** Whether sales analytics is on for this event and user; what their role lets them read is another matter. */
export const canSeeSalesAnalytics = ({
  event,
  user,
  generallyAvailable = isRolloutFlagOn("salesAnalytics"),
}: Question): boolean => salesAnalyticsEnabledForEvent(event) && (generallyAvailable || isStaffUser(user));

/** Given `auth.user`, staff who view the dashboard as a regular user are judged by their role on the event alone. */
export const hasSalesAnalyticsRole = (user: SessionUser | null, role: string | null | undefined): boolean =>
  ["owner", "admin", "stats", "limited_stats"].includes(role ?? "") ||
  isStaffUser(user) ||
  [user?.roles ?? []].flat().some(Roles.is_ksr_staff);
