/*
 * Decides who may open the capital portal and maps repayment statuses to translation keys.
 */
import { isDesktop } from "../desktop";
import { isKestruneHost } from "../hosts";
import { isRolloutFlagOn } from "../rollout-flags";
import type { SessionUser } from "../session/session-user";

export const CAPITAL_PORTAL_PATH = "/capital-portal";

/**
 * The host, the user's own setting and the rollout flag must all agree; a missing user gets false.
 */
export const canAccessCapitalPortal = (
  user: SessionUser | null,
  isOwnHost = isKestruneHost() || isDesktop(),
): boolean => isOwnHost && user?.capitalProviderPortal === true && isRolloutFlagOn("capitalProviderPortal");

const REPAYMENT_STATUSES = ["paid", "in_progress", "delayed", "not_paid", "returned", "unknown"] as const;
type RepaymentStatus = (typeof REPAYMENT_STATUSES)[number];

/**
 * Unrecognised values, including null, become "unknown", so `repaymentStatusKey` yields only keys
 * from the list above.
 */
export const normaliseRepaymentStatus = (status: unknown): RepaymentStatus =>
  REPAYMENT_STATUSES.find((known) => known === status) ?? "unknown";

export const repaymentStatusKey = (status: unknown): string => `repaymentStatus.${normaliseRepaymentStatus(status)}`;
