import type { AddRoutes } from "../../api.ts";

export const updatesRoutes: AddRoutes[] = [];
