import type { AddRoutes } from "../../api.ts";
import { addEventUpdates } from "./event-updates.ts";

export const updatesRoutes: AddRoutes[] = [addEventUpdates];
