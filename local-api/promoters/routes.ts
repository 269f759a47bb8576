import type { AddRoutes } from "../api.ts";

export const promoterRoutes: AddRoutes[] = [];
