/*
 * Gathers what adds the desks' routes into one list, so that a caller needs only deskRoutes.
 */
import type { AddRoutes } from "../api.ts";
import { addCheckInRoutes } from "./check-in.ts";
import { addDeskLinkRoutes } from "./desk-links.ts";
import { addDeskLinks } from "./desks.ts";
import { addGate } from "./gate.ts";
import { addLeadScanner } from "./lead-scanner.ts";
import { addMealDesk } from "./meal-desk.ts";
import { addPassDesk } from "./pass-desk.ts";
import { addCalendarFeed } from "./calendar-feed.ts";
import { addKiosk } from "./kiosk.ts";
import { addRegistrationSetup } from "./registration-setup.ts";
import { addRegistration } from "./registration.ts";

/**
 * Holds the functions themselves and calls none of them. Importing a desk's function above isn't
 * enough: its routes are in this list only once it is entered here.
 */
export const deskRoutes: AddRoutes[] = [
  addCheckInRoutes,
  addDeskLinks,
  addDeskLinkRoutes,
  addPassDesk,
  addMealDesk,
  addGate,
  addRegistration,
  addRegistrationSetup,
  addKiosk,
  addLeadScanner,
  addCalendarFeed,
];
