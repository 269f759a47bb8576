import type { AddRoutes } from "../../api.ts";

export const inboxRoutes: AddRoutes[] = [];
