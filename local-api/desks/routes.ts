import type { AddRoutes } from "../api.ts";

export const deskRoutes: AddRoutes[] = [];
