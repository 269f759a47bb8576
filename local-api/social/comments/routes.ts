import type { AddRoutes } from "../../api.ts";

export const commentsRoutes: AddRoutes[] = [];
