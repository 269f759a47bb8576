/*
 * Puts together the settings that point the dashboard at local services, and switches on the demo
 * brands' features. The script and page paths come mostly from the modules that serve them, so a
 * route and its setting can't drift apart. In outsideSettings the written keys follow the spread
 * groups and win over an equal name there. What depends on where the server runs is in
 * demoSettings, which needs the origin.
 */
import { CARD_FRAME_PATH } from "../banking/cards/cards.ts";
import { providerSettings } from "../banking/payment-methods/providers.ts";
import { BANK_SDK_PATH } from "../banking/sdk-client.ts";
import { WEBHOOK_DOCS_PATH } from "../brands/webhook-deliveries.ts";
import { OEMBED_PATH } from "../kernel/embeds.ts";
import { SEAT_MAP_CREATOR_PATH } from "../tickets/seat-map-creator.ts";
import { SEAT_CHART_SCRIPT_PATH } from "../tickets/seating/provider.ts";
import { travelSettings } from "../travel/booking/payment.ts";
import { switchPromotersOn } from "../promoters/commission/people.ts";
import type { World } from "../world.ts";
import { acquisitionSettings } from "./acquisition.ts";
import { SHOP_PATH } from "./checkout.ts";
import { MAPS_SCRIPT_PATH, STILL_MAPS_PATH } from "./maps.ts";
import { META_SCRIPT_PATH } from "./meta.ts";

/** The settings that send the dashboard to the services played here instead of the real ones. */
export const outsideSettings = {
  ...providerSettings,
  ...acquisitionSettings,
  ...travelSettings,
  APPLE_CLIENT_ID: "local",
  APPLE_SIGN_IN_SCRIPT: "/_outside/apple/client.js",
  BANK_SDK_SCRIPT: BANK_SDK_PATH,
  BANK_CARD_FRAME: CARD_FRAME_PATH,
  GOOGLE_CLIENT_ID: "local",
  GOOGLE_SIGN_IN_SCRIPT: "/_outside/google/client.js",
  META_APP_ID: "local",
  META_SDK_SCRIPT: META_SCRIPT_PATH,
  OEMBED_URL: OEMBED_PATH,
  PLAIN_MAPS_SCRIPT: MAPS_SCRIPT_PATH,
  PLAIN_STILL_MAPS: STILL_MAPS_PATH,
  WEBHOOK_DOCS: WEBHOOK_DOCS_PATH,
  SEAT_CHART_SCRIPT: SEAT_CHART_SCRIPT_PATH,
  SEAT_MAP_CREATOR_HOST: SEAT_MAP_CREATOR_PATH,
};

/**
 * A numeric host becomes localhost in SITE_DOMAIN and keeps its port, as the pattern stops at the
 * colon; OWN_HOST has no port and stays numeric. A host that starts with a letter is unchanged in
 * both.
 */
export const demoSettings = (origin: string) => ({
  // The pages may have been built for another platform.
  API_BASE: "",
  API_CONSUMER: origin + SHOP_PATH,
  OWN_HOST: new URL(origin).hostname,
  SITE_DOMAIN: new URL(origin).host.replace(/^[\d.]+/, "localhost"),
});

/**
 * Names of fields on a brand's row, each of which is set to true.
 */
const BRAND_FEATURES = [
  "flagEnableConciergeWidget",
  "flagEnableEventManagement",
  "flagEnableExperiments",
  "flagEnableFinancialProfiles",
  "flagEnableMarketingPlatform",
  "flagEnablePrizes",
  "flagEnableSalesAnalytics",
  "flagEnableSocial",
  "flagEnableSupportInbox",
  "flagEnableVaultActionCenter",
  "flagIntelligenceEnabled",
  "isBankingEnabled",
];

/** Gives the demo account's brands every feature that the platform can switch on. */
export function switchFeaturesOn(world: World): void {
  for (const id of ["10", "11"])
    world.brands.change(id, Object.fromEntries(BRAND_FEATURES.map((name) => [name, true])));
  // Promoters have no name in the list above and need their own switch.
  switchPromotersOn(world);
}
