import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import type { CommissionTenant } from "../commission-paths";

export interface TeamTenant extends CommissionTenant {
  brandId: string;
  /** For examples, where a structure names none. */
  currency: string;
  hasCommission: boolean;
  /** The brand pays its promoters through the platform. */
  hasPayouts: boolean;
  /** The brand marks each event as ready before it pays for it. */
  hasSignOff: boolean;
}

/** The brand or event whose team page is open. */
export function useTeamTenant(): TeamTenant {
  const { event, brand } = useFrameNavigation().viewer;
  const owner = event ? event.owner : brand!;
  const hasCommission = !!owner.flagEnablePromoterCommission;
  return {
    scope: event ? "event" : "brand",
    id: (event ?? brand!).id,
    brandId: owner.id,
    currency: (event ? event.currency?.currency : brand!.currency) || "GBP",
    hasCommission,
    hasPayouts: hasCommission && !!owner.flagEnablePromoterPayouts,
    hasSignOff: hasCommission && !!owner.flagEnablePromoterSignOff,
  };
}
