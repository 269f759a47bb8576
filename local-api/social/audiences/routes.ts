import type { AddRoutes } from "../../api.ts";

export const audiencesRoutes: AddRoutes[] = [];
