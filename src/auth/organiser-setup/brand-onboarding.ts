/*
 * Opens brand onboarding to staff, and to anybody else while its rollout flag is on.
 */
import { isStaffUser } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { SessionUser } from "@/kernel/session/session-user";

export const canAccessBrandOnboarding = (user: SessionUser | null): boolean =>
  isStaffUser(user) || isRolloutFlagOn("brandOnboarding");
