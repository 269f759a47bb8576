import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { commissionOf } from "@/kernel/roles/promoter-commission";
import type { CommissionTenant } from "../commission-paths";

export interface TeamTenant extends CommissionTenant, ReturnType<typeof commissionOf> {
  brandId: string;
  /** For examples, where a structure names none. */
  currency: string;
  /** The brand's record says that there is commission, and doesn't only leave it open. */
  isCommissionCertain: boolean;
}

/** The brand or event whose team page is open. */
export function useTeamTenant(): TeamTenant {
  const { event, brand } = useFrameNavigation().viewer;
  const owner = event ? event.owner : brand!;
  return {
    scope: event ? "event" : "brand",
    id: (event ?? brand!).id,
    brandId: owner.id,
    currency: (event ? event.currency?.currency : brand!.currency) || "GBP",
    isCommissionCertain: !!owner.flagEnablePromoterCommission,
    ...commissionOf(owner),
  };
}
