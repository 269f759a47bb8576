/*
 * Gathers the home's route adders in one list, for the server to run.
 */
import type { AddRoutes } from "../api.ts";
import { addMyInvitationRoutes } from "./invitations.ts";
import { addWelcomeBackRoutes } from "./welcome-back.ts";
import { addWelcomeRoutes } from "./welcome.ts";

export const homeRoutes: AddRoutes[] = [addMyInvitationRoutes, addWelcomeBackRoutes, addWelcomeRoutes];
