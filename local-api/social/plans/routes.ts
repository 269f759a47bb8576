import type { AddRoutes } from "../../api.ts";

export const plansRoutes: AddRoutes[] = [];
