import type { AddRoutes } from "../../api.ts";

export const graphRoutes: AddRoutes[] = [];
