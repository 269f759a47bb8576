/*
 * Lists the route adders for embeds, exports, places, tasks, uploads and walkthroughs, so that the
 * server can add them all from one import.
 */
import type { AddRoutes } from "../api.ts";
import { addEmbedRoutes } from "./embeds.ts";
import { addExportTaskRoutes } from "./export-tasks.ts";
import { addPlaceRoutes } from "./places.ts";
import { addTaskRoutes } from "./tasks.ts";
import { addUploadRoutes } from "./uploads.ts";
import { addWalkthroughRoutes } from "./walkthroughs.ts";

export const kernelRoutes: AddRoutes[] = [
  addEmbedRoutes,
  addExportTaskRoutes,
  addPlaceRoutes,
  addTaskRoutes,
  addUploadRoutes,
  addWalkthroughRoutes,
];
