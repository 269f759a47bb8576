import type { AddRoutes } from "../../api.ts";

export const workflowsRoutes: AddRoutes[] = [];
