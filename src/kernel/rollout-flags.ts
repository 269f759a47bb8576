import { appConfig } from "./config";
import { appStore } from "./store/store";

export type RolloutFlag =
  | "ads"
  | "aiAssistantSales"
  | "brandOnboarding"
  | "capitalProviderPortal"
  | "cfpSystem"
  | "eventAccommodation"
  | "eventComparison"
  | "eventManagement"
  | "eventSites"
  | "experiments"
  | "financialProfile"
  | "groupBookings"
  | "marketingPlatform"
  | "messagingSuite"
  | "onSaleReplay"
  | "organisationTravel"
  | "passkeys"
  | "personalisedWelcome"
  | "prizes"
  | "salesAnalytics"
  | "social"
  | "sponsorShowcase"
  | "supportInbox"
  | "ticketDesigner"
  | "vaultActionCenter"
  | "walletPasses"
  | "websiteEmbeds";

/**
 * Whether a feature is rolled out to the signed-in user: what the session says of the flag, else it is on unless the
 * setting ROLLOUT_FLAGS_OFF names it.
 */
export function isRolloutFlagOn(flag: RolloutFlag): boolean {
  const own = appStore.getState().auth.user?.rolloutFlags?.[flag];
  return own ?? !appConfig.ROLLOUT_FLAGS_OFF.split(/[\s,]+/).includes(flag);
}
