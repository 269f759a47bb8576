import type { AddRoutes } from "../../api.ts";

export const homeRoutes: AddRoutes[] = [];
