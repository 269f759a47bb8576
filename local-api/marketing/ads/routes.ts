/*
 * Registers the advertising routes by passing the same Api on to four registrars, for accounts,
 * campaigns, creatives and performance.
 */
import type { Api } from "../../api.ts";
import { addAdAccountRoutes } from "./accounts.ts";
import { addAdCampaignRoutes } from "./campaigns.ts";
import { addAdCreativeRoutes } from "./creatives.ts";
import { addAdPerformanceRoutes } from "./performance.ts";

export function addAdsRoutes(api: Api): void {
  addAdAccountRoutes(api);
  addAdCampaignRoutes(api);
  addAdCreativeRoutes(api);
  addAdPerformanceRoutes(api);
}
