import type { AddRoutes } from "../../api.ts";

export const publishRoutes: AddRoutes[] = [];
