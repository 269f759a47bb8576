/*
 * Gathers the functions that register the sign-in, sign-up and invitation routes into one list,
 * each taking the same API object.
 */
import type { AddRoutes } from "../api.ts";
import { addDesktopHandoffRoutes } from "./desktop-handoff.ts";
import { addGuestDraftRoutes } from "./guest-drafts.ts";
import { addJoinInvitationRoutes } from "./join-invitations.ts";
import { addOrganiserSetupRoutes } from "./organiser-setup.ts";
import { addOutsideProviders } from "./outside-providers.ts";
import { addPasskeyRoutes } from "./passkeys.ts";
import { addPasswordResetRoutes } from "./password-reset.ts";
import { addProviderRoutes } from "./providers.ts";
import { addSessionRoutes } from "./session.ts";
import { addSignUpRoutes } from "./sign-up.ts";
import { addTeamInvitationRoutes } from "./team-invitations.ts";
import { addTwoFactorRoutes } from "./two-factor.ts";

/**
 * Hono tries matching handlers in the order of their registration, so order matters once two paths
 * overlap. Calling an entry can do more than add routes: addTeamInvitationRoutes also creates two
 * invitations.
 */
export const authRoutes: AddRoutes[] = [
  addSessionRoutes,
  addPasswordResetRoutes,
  addTwoFactorRoutes,
  addProviderRoutes,
  addPasskeyRoutes,
  addDesktopHandoffRoutes,
  addSignUpRoutes,
  addTeamInvitationRoutes,
  addJoinInvitationRoutes,
  addOrganiserSetupRoutes,
  addGuestDraftRoutes,
  addOutsideProviders,
];
