import { getRouteConfig, type WhiteLabelEntry } from "../frame/white-label";
import type { SessionUser } from "../session/session-user";
import { getEventRolePermissions } from "./event-permissions";
import { may, type Right, type Viewer } from "./rights";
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
export type Decision = "show" | "refuse" | "verify";

export function decideRouteVisibility({ appearance, user, eventRole, isEvent, isTour }: Visit): Decision {
  const is = (key: keyof typeof DEFAULTS) => appearance?.[key] ?? DEFAULTS[key];
  if (is("alwaysDisplaySection")) return "show";
  if (!is("displaySection")) return "refuse";
  const role = getEventRolePermissions(eventRole);
  const isAdmitted =
    (isTour && user?.clientRoles?.createTour) ||
    (isStaffUser(user) && is("isVisibleForKsrTeam")) ||
    (Roles.is_ks_support(user?.ksRole) && is("isVisibleForKsrSupport")) ||
    (Roles.is_ks_support_admin_or_client_admin(user?.ksRole) && is("isVisibleForKsrSupportAdmins")) ||
    (isEvent && role.isAdminOrOwner && is("isVisibleForAdminOrOwner")) ||
    (isEvent && role.isProducer && is("isVisibleForProducer")) ||
    (role.isDoorStaff && is("isVisibleForDoorStaff"));
  if (isAdmitted) return "show";
  return isTour && !isProfileVerified(user?.verifyInfo) ? "verify" : "refuse";
}

/** A page of the frame opens to those who hold its right, unless the domain's configuration closes it. */
export function decideAccess(
  { path, right }: { path: string; right: Right },
  viewer: Viewer,
  { appearance } = getRouteConfig(path),
): Decision {
  if (!may(viewer, right)) return "refuse";
  const [isEvent, isTour] = [path.startsWith("/event/"), /^\/tours?(\/|$)/.test(path)];
  return decideRouteVisibility({ appearance, user: viewer.user, eventRole: viewer.event?.self?.role, isEvent, isTour });
}
