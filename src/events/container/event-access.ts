/*
 * Decides whether a user is kept from a page of an event, and whether they may operate the event
 * at all. The page check works on the path, sorted into groups, and its early returns come in a
 * deliberate order: loading, then partner, then workspace, and only then the roles.
 */
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { PATH_GROUP, pathGroups } from "@/kernel/roles/path-groups";
import { Roles } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import type { Event } from "@/kernel/events/event";

type Standing = Pick<Event, "self" | "externalEventPartner">;
type Viewer = Pick<SessionUser, "ksStaff" | "ksRole">;

/**
 * A partner counts as shown here if it is the configured main domain or among the listed ones.
 */
function isPartnerShownHere(partner: string): boolean {
  const config = getWhiteLabelConfig();
  return partner === config["*"]?.domain || !!config.global?.CONSTANTS?.DOMAINS?.includes(partner);
}

export function isEventAccessDenied(
  event: Standing | null,
  path: string,
  user: Viewer | null,
  isEventLoading = false,
): boolean {
  if (isEventLoading) return false;
  const role = event?.self?.role;
  const partner = event?.externalEventPartner;
  const isIn = (...groups: number[]) => pathGroups.isIncludePaths(path, groups);
  const { orders, checkIn, contacts, internalNotes, workspace } = PATH_GROUP;
  if (partner && !isPartnerShownHere(partner)) return true;
  // Anybody can be given a part in the workspace, whatever their role on the event.
  if (isIn(workspace)) return false;
  // Any one of these refuses. Support on the contacts page passes, for instance, while partial
  // support is refused by the first line. A null event has no role, which leaves only staff.
  return (
    (Roles.is_partial_support(role) && !isIn(orders, checkIn)) ||
    (Roles.is_customer_support(role) && !isIn(orders, checkIn, contacts)) ||
    (!!role && !getEventRolePermissions(role).isAdminOrOwner && pathGroups.isEditLevelPath(path)) ||
    (!role && !user?.ksStaff) ||
    (isIn(internalNotes) && !Roles.is_ks_support(user?.ksRole))
  );
}

/** Who may publish the event, and postpone or cancel it. */
export const mayOperateEvent = (event: Standing, user: Viewer | null): boolean =>
  getEventRolePermissions(event.self?.role).isAdminOrOwner || Roles.is_ks_support_admin_or_client_admin(user?.ksRole);
