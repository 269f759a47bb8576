import type { AddRoutes } from "../../api.ts";

export const workRoutes: AddRoutes[] = [];
