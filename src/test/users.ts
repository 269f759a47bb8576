import type { SessionUser } from "@/kernel/session/session-user";

/** A verified organiser, unless told otherwise. */
export const testUser = (more: Partial<SessionUser> = {}): SessionUser => ({
  id: "1",
  email: "mara@lanternhall.example",
  firstName: "Mara",
  lastName: "Lindqvist",
  verifyInfo: { status: "verified" },
  clientRoles: {},
  ksStaff: false,
  ksRole: null,
  isSuperAdmin: false,
  intelligenceFeatures: "all",
  ...more,
});
