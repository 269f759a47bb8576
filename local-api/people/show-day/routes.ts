/*
 * Gathers the functions that add the show-day routes into one list, so that whoever mounts them
 * has a single value to go through. The bare import runs set-cues.ts for its effects alone.
 */
import type { AddRoutes } from "../../api.ts";
import "./set-cues.ts";
import { addShowCallerRoutes } from "./callers.ts";
import { addCueRoutes } from "./cue-routes.ts";
import { addDaySheetRoutes } from "./day-sheet-routes.ts";
import { addDressingRoomRoutes, addRoomPlanRoutes } from "./dressing-rooms.ts";
import { addMemberRoutes } from "./members.ts";
import { addPlanningRoutes } from "./planning.ts";
import { addRunningOrderRoutes } from "./running-order.ts";

export const showDayRoutes: AddRoutes[] = [
  addCueRoutes,
  addRunningOrderRoutes,
  addPlanningRoutes,
  addMemberRoutes,
  addShowCallerRoutes,
  addDaySheetRoutes,
  addDressingRoomRoutes,
  addRoomPlanRoutes,
];
