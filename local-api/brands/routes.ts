/*
 * Gathers the functions that add the routes of brands, their tours and their venues into one
 * exported list.
 */
import type { AddRoutes } from "../api.ts";
import { addBrandRoutes } from "./brands.ts";
import { addBrandNoteRoutes } from "./notes.ts";
import { addPartnerUserRoutes } from "./partner-users.ts";
import { addShopifyRoutes } from "./shopify.ts";
import { addTeamRoutes } from "./team.ts";
import { addTourPerformanceRoutes } from "./tour-performance.ts";
import { addTourRoutes } from "./tours.ts";
import { addGuidelinesRoutes } from "./guidelines.ts";
import { addWebhookRoutes } from "./webhooks.ts";
import { addMarketplaceRoutes } from "./marketplace.ts";
import { addVenueClaimRoutes } from "./venues/claims.ts";
import { addVenuePageRoutes } from "./venues/page.ts";
import { addVenueTeamRoutes } from "./venues/team.ts";

/**
 * A function has to be both imported and named here to be in the list. Where paths overlap the
 * order counts, as Hono tries handlers in the order they were added.
 */
export const brandRoutes: AddRoutes[] = [
  addBrandRoutes,
  addBrandNoteRoutes,
  addPartnerUserRoutes,
  addShopifyRoutes,
  addTeamRoutes,
  addTourRoutes,
  addTourPerformanceRoutes,
  addGuidelinesRoutes,
  addWebhookRoutes,
  addMarketplaceRoutes,
  addVenueClaimRoutes,
  addVenuePageRoutes,
  addVenueTeamRoutes,
];
