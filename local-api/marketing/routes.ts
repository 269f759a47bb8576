/*
 * Gathers the functions that add the marketing routes into one array, for a caller to run with its
 * `api`. An adder needs its entry in the array as well as its import; `addRewardRoutes` stands for
 * a whole group of further adders.
 */
import type { AddRoutes } from "../api.ts";
import { addAdVideoImportRoutes } from "./ad-video-imports.ts";
import { addAdsRoutes } from "./ads/routes.ts";
import { addMarketingAssetRoutes } from "./assets.ts";
import { addEngagementRoutes } from "./collectives/engagements.ts";
import { addCollectiveRoutes } from "./collectives/members.ts";
import { addExperimentRoutes } from "./experiments.ts";
import { addMarketingConnectionRoutes } from "./integrations/connections.ts";
import { addPlatformPixelRoutes } from "./integrations/platform-pixels.ts";
import { addMetaAdRoutes } from "./meta-ads.ts";
import { addPixelRoutes } from "./pixels.ts";
import { addPreRegistrationRoutes } from "./pre-registration.ts";
import { addPromotionRoutes } from "./promotion-routes.ts";
import { addTrackingLinkRoutes } from "./tracking-links.ts";
import { addRewardRoutes } from "./rewards/routes.ts";

/**
 * Hono tries handlers in the order in which they were registered, so if two paths can match one
 * request, the adder that runs earlier answers it.
 */
export const marketingRoutes: AddRoutes[] = [
  addMarketingAssetRoutes,
  addExperimentRoutes,
  addCollectiveRoutes,
  addEngagementRoutes,
  addPromotionRoutes,
  addTrackingLinkRoutes,
  addPreRegistrationRoutes,
  addAdVideoImportRoutes,
  addPixelRoutes,
  addMarketingConnectionRoutes,
  addPlatformPixelRoutes,
  addMetaAdRoutes,
  addRewardRoutes,
  addAdsRoutes,
];
