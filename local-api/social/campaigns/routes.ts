import type { AddRoutes } from "../../api.ts";

export const campaignsRoutes: AddRoutes[] = [];
