import type { AddRoutes } from "../../api.ts";

export const assistantRoutes: AddRoutes[] = [];
