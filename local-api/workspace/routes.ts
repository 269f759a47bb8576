import type { AddRoutes } from "../api.ts";
import { addModuleItemRoutes } from "./module-items.ts";
import { addNoteRoutes } from "./notes.ts";
import { addPipelineRoutes } from "./pipeline.ts";
import { addTaskRoutes } from "./tasks.ts";

export const workspaceRoutes: AddRoutes[] = [addPipelineRoutes, addTaskRoutes, addNoteRoutes, addModuleItemRoutes];
