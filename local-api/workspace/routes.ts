import type { AddRoutes } from "../api.ts";
import { addPipelineRoutes } from "./pipeline.ts";

export const workspaceRoutes: AddRoutes[] = [addPipelineRoutes];
