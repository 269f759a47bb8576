/*
 * Gathers the functions that each register one area's messaging paths on the app, so that a caller
 * can run through a single list.
 */
import type { AddRoutes } from "../api.ts";
import { addDesignRoutes } from "./designs/routes.ts";
import { addCampaignRoutes } from "./hub/campaigns.ts";
import { addOverviewRoutes } from "./hub/overview.ts";
import { addTemplateRoutes } from "./hub/templates.ts";
import { addUnsubscribePage } from "./unsubscribe.ts";
import { classicMessagingRoutes } from "./classic/routes.ts";
import { addAutomationRoutes } from "./automations/routes.ts";
import { addMessagingSettingsRoutes } from "./settings.ts";
import { addSupportRoutes } from "./support/routes.ts";

/**
 * classicMessagingRoutes is a list itself and is spread, which keeps this one flat: each entry can
 * be called with the api.
 */
export const messagingRoutes: AddRoutes[] = [
  addCampaignRoutes,
  addOverviewRoutes,
  addTemplateRoutes,
  addDesignRoutes,
  addUnsubscribePage,
  ...classicMessagingRoutes,
  addAutomationRoutes,
  addMessagingSettingsRoutes,
  addSupportRoutes,
];
