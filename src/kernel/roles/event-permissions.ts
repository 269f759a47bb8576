import type { SessionUser } from "../session/session-user";
import { isStaffUser, Roles } from "./roles";

/** What follows from a user's role on an event. An unknown or empty role gives only `PERMISSION_ALL`. */
export function getEventRolePermissions(role: string | null | undefined) {
  const isAdminOrOwner = role === "admin" || role === "owner";
  const isProducer = role === Roles.PRODUCER;
  return {
    PERMISSION_ALL: true,
    PERMISSION_ADMIN: role === "admin",
    PERMISSION_OWNER: role === "owner",
    PERMISSION_PROMOTER: role === "promoter",
    PERMISSION_PRODUCER: isProducer,
    PERMISSION_CUSTOMER_SUPPORT: role === Roles.CUSTOMER_SUPPORT,
    PERMISSION_PARTIAL_SUPPORT: role === Roles.PARTIAL_SUPPORT,
    PERMISSION_STATS: role === "stats",
    PERMISSION_LIMITED_STATS: role === "limited_stats",
    PERMISSION_ONSITE: role === "onsite",
    PERMISSION_CURATOR: role === "curator",
    PERMISSION_DOOR_STAFF: role === "staff",
    isAdminOrOwner,
    isProducer,
    isAdminOwnerOrProducer: isAdminOrOwner || isProducer,
    isStatsOrLimitedStats: role === "stats" || role === "limited_stats",
    isDoorStaff: role === "staff",
  };
}

export type EventRolePermissions = ReturnType<typeof getEventRolePermissions>;

/** Gross revenue is for those who run the event or read its full figures, and for the platform's staff. */
export const shouldHideGrossRevenue = (user: SessionUser | null, role: string | null | undefined): boolean =>
  !isStaffUser(user) && !getEventRolePermissions(role).isAdminOrOwner && role !== "stats";

const ROLES_BY_PERMISSION = {
  "event_recap_links:manage": ["owner", "admin"],
  "event_promoter_sales:resend_links": ["owner", "admin"],
};

/** Whether the user, with `resourceRole` as their role on the event, holds a named permission. */
export const hasResourcePermission = (
  user: Partial<SessionUser> & { resourceRole?: string | null },
  permission: keyof typeof ROLES_BY_PERMISSION,
): boolean =>
  ROLES_BY_PERMISSION[permission].includes(user.resourceRole ?? "") ||
  Roles.is_ks_support_admin_or_client_admin(user.ksRole);
