import type { AddRoutes } from "../../api.ts";

export const activityRoutes: AddRoutes[] = [];
