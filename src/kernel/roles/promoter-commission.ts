import type { Brand } from "../brands/brand";

type Switches = Pick<Brand, "flagEnablePromoterCommission" | "flagEnablePromoterPayouts" | "flagEnablePromoterSignOff">;

/** What a brand has of promoter commission. Only false denies: the server refuses what it doesn't allow. */
export function commissionOf(brand: Switches | undefined) {
  const hasCommission = brand?.flagEnablePromoterCommission !== false;
  return {
    hasCommission,
    /** The brand pays its promoters through the platform. */
    hasPayouts: hasCommission && brand?.flagEnablePromoterPayouts !== false,
    /** The brand marks each event as ready before it pays for it. */
    hasSignOff: hasCommission && brand?.flagEnablePromoterSignOff !== false,
  };
}
