/*
 * Lets a user into the capital portal only on an own host or the desktop, with the provider flag
 * exactly true and the rollout flag on.
 */
import { isDesktop } from "@/kernel/desktop";
import { isKestruneHost } from "@/kernel/hosts";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { SessionUser } from "@/kernel/session/session-user";

export const CAPITAL_PORTAL_PATH = "/capital-portal";

export const canAccessCapitalPortal = (
  user: SessionUser | null,
  isOwnHost = isKestruneHost() || isDesktop(),
): boolean => isOwnHost && user?.capitalProviderPortal === true && isRolloutFlagOn("capitalProviderPortal");
