import type { AddRoutes } from "../api.ts";
import { addEventScopeRoutes } from "./event-scope.ts";

export const analyticsRoutes: AddRoutes[] = [addEventScopeRoutes];
