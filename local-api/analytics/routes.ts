import type { AddRoutes } from "../api.ts";

export const analyticsRoutes: AddRoutes[] = [];
