import type { Brand } from "@/kernel/brands/brand";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";

/** The brand's pixels are kept with its marketing integrations, not in its details. */
export const usesMarketingPlatformPixels = (brand: Brand): boolean =>
  isRolloutFlagOn("marketingPlatform") && !!brand.flagEnableMarketingPlatform;
