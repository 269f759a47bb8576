import type { AddRoutes } from "../api.ts";
import { addCheckInRoutes } from "./check-in.ts";
import { addDeskLinks } from "./desks.ts";
import { addPassDesk } from "./pass-desk.ts";

export const deskRoutes: AddRoutes[] = [addCheckInRoutes, addDeskLinks, addPassDesk];
