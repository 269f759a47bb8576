import type { AddRoutes } from "../api.ts";
import { addPerformanceRoutes } from "./performance/performance.ts";
import { addSalesTrackingRoutes } from "./performance/sales-tracking.ts";
import { addEventScopeRoutes } from "./event-scope.ts";

export const analyticsRoutes: AddRoutes[] = [addPerformanceRoutes, addSalesTrackingRoutes, addEventScopeRoutes];
