import type { WhiteLabelEntry } from "../frame/white-label";
import type { SessionUser } from "../session/session-user";
import { getEventRolePermissions } from "./event-permissions";
import { isProfileVerified, isStaffUser, Roles } from "./roles";

const DEFAULTS = {
  alwaysDisplaySection: true,
  displaySection: true,
  isVisibleForKsrTeam: true,
  isVisibleForKsrSupport: true,
  isVisibleForKsrSupportAdmins: true,
  isVisibleForAdminOrOwner: true,
  isVisibleForProducer: false,
  isVisibleForDoorStaff: false,
};

export interface Visit {
  /** The route's white-label settings. */
  appearance?: WhiteLabelEntry["appearance"];
  user: SessionUser | null;
  eventRole?: string;
  isEvent?: boolean;
  isTour?: boolean;
}

/** "verify" refuses, and tells the user that a verified profile is missing. */
export function decideRouteVisibility({
  appearance,
  user,
  eventRole,
  isEvent,
  isTour,
}: Visit): "show" | "refuse" | "verify" {
  const is = (key: keyof typeof DEFAULTS) => appearance?.[key] ?? DEFAULTS[key];
  if (is("alwaysDisplaySection")) return "show";
  if (!is("displaySection")) return "refuse";
  const role = getEventRolePermissions(eventRole);
  const isAdmitted =
    (isTour && user?.clientRoles.createTour) ||
    (isStaffUser(user) && is("isVisibleForKsrTeam")) ||
    (Roles.is_ks_support(user?.ksRole) && is("isVisibleForKsrSupport")) ||
    (Roles.is_ks_support_admin_or_client_admin(user?.ksRole) && is("isVisibleForKsrSupportAdmins")) ||
    (isEvent && role.isAdminOrOwner && is("isVisibleForAdminOrOwner")) ||
    (isEvent && role.isProducer && is("isVisibleForProducer")) ||
    (role.isDoorStaff && is("isVisibleForDoorStaff"));
  if (isAdmitted) return "show";
  return isTour && !isProfileVerified(user?.verifyInfo) ? "verify" : "refuse";
}
