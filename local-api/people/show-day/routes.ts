import type { AddRoutes } from "../../api.ts";
import { addCueRoutes } from "./cue-routes.ts";
import { addDaySheetRoutes } from "./day-sheet-routes.ts";
import { addDressingRoomRoutes } from "./dressing-rooms.ts";

export const showDayRoutes: AddRoutes[] = [addCueRoutes, addDaySheetRoutes, addDressingRoomRoutes];
