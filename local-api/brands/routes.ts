import type { AddRoutes } from "../api.ts";
import { addBrandRoutes } from "./brands.ts";
import { addTeamRoutes } from "./team.ts";
import { addTourRoutes } from "./tours.ts";
import { addGuidelinesRoutes } from "./guidelines.ts";

export const brandRoutes: AddRoutes[] = [addBrandRoutes, addTeamRoutes, addTourRoutes, addGuidelinesRoutes];
