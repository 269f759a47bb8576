/*
 * Adds the routes of the rewards area by handing the same `api` to five adders in turn, the
 * settings first.
 */
import type { Api } from "../../api.ts";
import { addAwardRoutes } from "./awards.ts";
import { addBoostRoutes } from "./metrics.ts";
import { addPrizeRoutes } from "./prizes.ts";
import { addReferralRoutes } from "./referrals.ts";
import { addRewardSettingsRoutes } from "./settings.ts";

export function addRewardRoutes(api: Api): void {
  for (const add of [addRewardSettingsRoutes, addReferralRoutes, addPrizeRoutes, addBoostRoutes, addAwardRoutes])
    add(api);
}
