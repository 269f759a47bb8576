import type { AddRoutes } from "../../api.ts";

export const fansRoutes: AddRoutes[] = [];
