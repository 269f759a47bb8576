import type { Api } from "../api.ts";
import { addDesktopHandoffRoutes } from "./desktop-handoff.ts";
import { addGuestDraftRoutes } from "./guest-drafts.ts";
import { addJoinInvitationRoutes } from "./join-invitations.ts";
import { addMailbox } from "./mailbox.ts";
import { addOrganiserSetupRoutes } from "./organiser-setup.ts";
import { addOutsideProviders } from "./outside-providers.ts";
import { addPasskeyRoutes } from "./passkeys.ts";
import { addPasswordResetRoutes } from "./password-reset.ts";
import { addPayoutRoutes } from "./payouts.ts";
import { addProviderRoutes } from "./providers.ts";
import { addSignUpRoutes } from "./sign-up.ts";
import { addTeamInvitationRoutes } from "./team-invitations.ts";
import { addTwoFactorRoutes } from "./two-factor.ts";

export function addAuthRoutes(api: Api): void {
  addPasswordResetRoutes(api);
  addTwoFactorRoutes(api);
  addProviderRoutes(api);
  addPasskeyRoutes(api);
  addDesktopHandoffRoutes(api);
  addSignUpRoutes(api);
  addPayoutRoutes(api);
  addTeamInvitationRoutes(api);
  addJoinInvitationRoutes(api);
  addOrganiserSetupRoutes(api);
  addGuestDraftRoutes(api);
  addOutsideProviders(api);
  addMailbox(api);
}
