import { isDesktop } from "../desktop";
import { isKestruneHost } from "../hosts";
import { isRolloutFlagOn } from "../rollout-flags";
import type { SessionUser } from "../session/session-user";

export const CAPITAL_PORTAL_PATH = "/capital-portal";

export const canAccessCapitalPortal = (
  user: SessionUser | null,
  isOwnHost = isKestruneHost() || isDesktop(),
): boolean => isOwnHost && user?.capitalProviderPortal === true && isRolloutFlagOn("capitalProviderPortal");
