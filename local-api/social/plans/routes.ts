/*
 * Gathers the functions that add the routes for content plans.
 */
import type { AddRoutes } from "../../api.ts";
import { addPlans } from "./plans.ts";

export const plansRoutes: AddRoutes[] = [addPlans];
