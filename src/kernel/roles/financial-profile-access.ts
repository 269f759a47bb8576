import { isRolloutFlagOn } from "../rollout-flags";

interface Standing {
  flagEnableFinancialProfiles?: boolean;
  isOwner?: boolean;
  isKsStaffUser?: boolean;
}

export const financialProfilePath = (brandId: string): string => `/brand/${brandId}/financial-setup`;

/** Whether this user opens the brand's banking account through its financial profile. */
export const financialProfilesApply = ({ flagEnableFinancialProfiles, isOwner, isKsStaffUser }: Standing): boolean =>
  !!flagEnableFinancialProfiles && (!!isKsStaffUser || (!!isOwner && isRolloutFlagOn("financialProfile")));
