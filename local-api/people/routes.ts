import type { AddRoutes } from "../api.ts";
import { addCrewRoutes } from "./crew.ts";
import { addRiskRoutes } from "./risks.ts";
import { addVolunteerRoutes } from "./volunteers.ts";

export const peopleRoutes: AddRoutes[] = [addCrewRoutes, addVolunteerRoutes, addRiskRoutes];
