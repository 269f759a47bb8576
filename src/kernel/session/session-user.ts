/** The signed-in user, as the session's answer gives it. */
export interface SessionUser {
  id: string;
  email: string;
  firstName: string;
  lastName: string;
  locale?: string;
  timeZone?: string;
  imageURL?: string | null;
  createdAt?: string;
  /** The verification of the user's profile; null until it is started. */
  verifyInfo: { status: string } | null;
  clientRoles?: { createTour?: boolean; flagCanImportPlxEvents?: boolean; approveOrders?: boolean } | null;
  /** Named things that this user may do beyond their roles, such as "event_status:reinstate". */
  capabilities?: string[];
  ksStaff: boolean;
  /** The staff role, for the platform's own people. */
  ksRole: string | null;
  /** Further roles of the platform's own people. */
  roles?: string[];
  isSuperAdmin: boolean;
  /** May finish any brand's set-up at a payment provider. */
  payoutAdmin?: boolean;
  intelligenceFeatures: "all" | string[];
  capitalProviderPortal?: boolean;
  /** A partner who reads of features before their release, once their address is confirmed. */
  whatsNewEarlyAccess?: "unconfirmed" | "confirmed";
  flagEnablePasskeys?: boolean;
  /** The account can also sign in with Google, or with Apple. Not every platform says so. */
  hasGoogleLink?: boolean;
  hasAppleLink?: boolean;
  /** Rollout flags that are set for this user alone; null is not set. */
  rolloutFlags?: Record<string, boolean | null>;
}

/** The user that a staff member sees the dashboard as while the customers' view is on. */
export const viewedAsCustomer = (user: SessionUser): SessionUser => ({
  ...user,
  ksStaff: false,
  ksRole: null,
  roles: [],
  isSuperAdmin: false,
  payoutAdmin: false,
  capabilities: [],
});
