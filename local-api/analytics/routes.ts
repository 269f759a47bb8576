/*
 * Puts the report routes and those for performance, event scope and audience into one flat list,
 * with the reports first, so that whoever adds the routes needs no knowledge of how they are
 * grouped.
 */
import type { AddRoutes } from "../api.ts";
import { addPerformanceRoutes } from "./performance/performance.ts";
import { addSalesTrackingRoutes } from "./performance/sales-tracking.ts";
import { addAudienceRoutes } from "./audience/audience.ts";
import { addGeographicsRoutes } from "./audience/geographics.ts";
import { addTrafficRoutes } from "./audience/traffic.ts";
import { addEventScopeRoutes } from "./event-scope.ts";
import { reportRoutes } from "./reports/routes.ts";

export const analyticsRoutes: AddRoutes[] = [
  ...reportRoutes,
  addPerformanceRoutes,
  addSalesTrackingRoutes,
  addEventScopeRoutes,
  addAudienceRoutes,
  addGeographicsRoutes,
  addTrafficRoutes,
];
