import type { SessionUser } from "../session/session-user";

type Role = string | null | undefined;

const oneOf =
  (...roles: string[]) =>
  (role: Role): boolean =>
    !!role && roles.includes(role);

const SUPPORT = ["ks_support", "ks_support_admin", "ksr_support", "ksr_support_advanced"];
const CLIENT_SUPPORT = ["ks_client_support", "ks_client_support_admin"];

/** The role texts of events and teams, and the tests of the platform's own staff roles (a user's `ksRole`). */
export const Roles = {
  PRODUCER: "producer",
  CUSTOMER_SUPPORT: "support",
  PARTIAL_SUPPORT: "limited_support",
  MARKETING: "marketing",

  is_customer_support: oneOf("support"),
  is_partial_support: oneOf("limited_support"),

  is_ksr_staff: oneOf(...SUPPORT, ...CLIENT_SUPPORT, "ksr_team", "ks_developer"),
  is_ksr_team: oneOf("ksr_team"),
  is_ks_support: oneOf(...SUPPORT),
  is_ks_support_or_dev: oneOf(...SUPPORT, "ks_developer"),
  is_ks_support_or_client_support: oneOf(...SUPPORT, ...CLIENT_SUPPORT),
  is_ks_support_admin_or_client_admin: oneOf("ks_support_admin", "ks_client_support_admin"),
  is_ks_client_support_admin: oneOf("ks_client_support_admin"),
  can_manage_event_sponsors: oneOf("ksr_team", "ks_support_admin", "ks_client_support_admin"),
} as const;

type Viewer = Partial<Pick<SessionUser, "ksStaff" | "ksRole" | "isSuperAdmin">> | null | undefined;

/** One of the platform's own people. Given `auth.user`, false while they view the dashboard as a regular user. */
export const isStaffUser = (user: Viewer): boolean =>
  !!(user?.ksStaff || user?.isSuperAdmin) || Roles.is_ksr_staff(user?.ksRole);

const isReportAdminRole = oneOf("ksr_team", "ks_developer", "ks_support_admin");

export const isStaffReportAdmin = (user: Viewer): boolean => !!user?.isSuperAdmin || isReportAdminRole(user?.ksRole);

export const isStaffReportViewer = (user: Viewer): boolean =>
  isStaffReportAdmin(user) || Roles.is_ks_client_support_admin(user?.ksRole);

/** How a status begins that says otherwise than "verified", or whatever else a platform calls it. */
const UNPROVED = /^(un|in|no|pend|process|creat|start|submit|requir|fail|reject|declin|den|expir|cancel)/i;

/** Whether the user has proved who they are. */
export const isProfileVerified = (verifyInfo: SessionUser["verifyInfo"] | undefined): boolean =>
  !!verifyInfo?.status && !UNPROVED.test(verifyInfo.status);

export { isProfileVerified as isIdentityVerified };

/** Whether the provider is still looking at the user's document. */
export const isIdentityPending = (verifyInfo: SessionUser["verifyInfo"] | undefined): boolean =>
  /^(pend|process|submit)/i.test(verifyInfo?.status ?? "");
