import type { AddRoutes } from "../api.ts";
import { addCheckInRoutes } from "./check-in.ts";
import { addDeskLinks } from "./desks.ts";
import { addGate } from "./gate.ts";
import { addPassDesk } from "./pass-desk.ts";
import { addRegistration } from "./registration.ts";

export const deskRoutes: AddRoutes[] = [addCheckInRoutes, addDeskLinks, addPassDesk, addGate, addRegistration];
