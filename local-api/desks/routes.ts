import type { AddRoutes } from "../api.ts";
import { addCheckInRoutes } from "./check-in.ts";

export const deskRoutes: AddRoutes[] = [addCheckInRoutes];
