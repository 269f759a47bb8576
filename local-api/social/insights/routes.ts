import type { AddRoutes } from "../../api.ts";

export const insightsRoutes: AddRoutes[] = [];
