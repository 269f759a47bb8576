/*
 * Collects the functions that add the routes for people, from crew and passes to the rota and
 * risks, into one list that other code can import. It adds no route itself. Two of the imports
 * bring in no name: those modules are loaded only for what they do while loading, so without these
 * lines that would no longer happen from here.
 */
import type { AddRoutes } from "../api.ts";
import { addCrewRoutes } from "./crew.ts";
import { addDepartmentRoutes } from "./departments.ts";
import { addHoursRoutes } from "./hours/routes.ts";
import { addTeamHoursRoutes } from "./hours/team-lead.ts";
import { addIncidentRoutes } from "./incidents.ts";
import { addMessageRoutes } from "./messages/routes.ts";
import { addOrganisationRoutes } from "./organisations/routes.ts";
import "./organisations/same-company.ts";
import { addCredentialRoutes } from "./passes/credentials.ts";
import { addPassPhotoLink } from "./passes/photo-link.ts";
import { addPassRoutes } from "./passes/routes.ts";
import { addRiskRoutes } from "./risks.ts";
import { addRotaRoutes } from "./rota/routes.ts";
import { addShiftRoutes } from "./shifts.ts";
import { showDayRoutes } from "./show-day/routes.ts";
import "./team-names.ts";
import { addVolunteerRoutes } from "./volunteers/roster.ts";
import { addVolunteerForm } from "./volunteers/apply.ts";
import { addVolunteerPage } from "./volunteers/own-page.ts";
import { addVolunteeringRoutes } from "./volunteers/routes.ts";
import { addWorkloadRoutes } from "./workload.ts";

/**
 * Importing a function above is not enough: its routes are passed on only if it is listed here.
 * The show day's are a list already, hence the spread.
 */
export const peopleRoutes: AddRoutes[] = [
  addCrewRoutes,
  addVolunteerRoutes,
  addVolunteeringRoutes,
  addVolunteerForm,
  addVolunteerPage,
  addDepartmentRoutes,
  addRotaRoutes,
  addShiftRoutes,
  addHoursRoutes,
  addTeamHoursRoutes,
  addWorkloadRoutes,
  addOrganisationRoutes,
  addMessageRoutes,
  addPassRoutes,
  addPassPhotoLink,
  addCredentialRoutes,
  addIncidentRoutes,
  addRiskRoutes,
  ...showDayRoutes,
];
