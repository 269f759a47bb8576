/*
 * Decides who reaches a brand's financial setup and builds its navigation entry. The feature flag
 * is a condition for everyone; beyond it, staff pass at once, while owners also need the rollout
 * flag.
 */
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";

interface Standing {
  flagEnableFinancialProfiles?: boolean;
  isOwner?: boolean;
  isKsStaffUser?: boolean;
}

export const financialProfilePath = (brandId: string): string => `/brand/${brandId}/financial-setup`;

/** Whether this user opens the brand's banking account through its financial profile. */
export const financialProfilesApply = ({ flagEnableFinancialProfiles, isOwner, isKsStaffUser }: Standing): boolean =>
  !!flagEnableFinancialProfiles && (!!isKsStaffUser || (!!isOwner && isRolloutFlagOn("financialProfile")));

export function buildFinancialSetupGroup({
  path,
  itemId,
  ...standing
}: Standing & { path: string; itemId: string }): NavItem {
  const href = financialProfilePath(itemId);
  const visible = financialProfilesApply(standing);
  // A hidden entry is still returned, with `visible` false. `staffOnly` holds for staff only while
  // the rollout flag is off; once it is on, owners see the entry too and the mark goes.
  return {
    level: 2,
    img: "payments",
    title: "Financial setup",
    navKey: "brand.financialProfile",
    href,
    active: path === href,
    visible,
    staffOnly: visible && !!standing.isKsStaffUser && !isRolloutFlagOn("financialProfile"),
    childGroup: [],
  };
}
